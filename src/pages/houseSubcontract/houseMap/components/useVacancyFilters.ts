/*
 * Holds what decides which vacant rooms are listed, and in which order, for a plain layout and one
 * by area. The filter bar and the chips keep separate state, and `query` merges both into one
 * request. Synchronous watchers carry changes of the bar over to the house type chips, so code
 * that sets both has to set the filters first and the chips last. The sort order is read from the
 * user's preferences at the start and written back when it changes.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { houseKeywords } from '@/areas/houses/codes'
import type { VacancyQuery } from '@/areas/maps/api'
import { VacancyLayout } from '@/areas/maps/codes'
import { CITY_CLOSED, CITY_UNKNOWN, cityAt, LOCATION_REFUSED } from '@/areas/maps/flows/locateCity'
import { vacancyWarnings } from '@/areas/maps/rules/decisions'
import { firstHouseTypes, toggled, toggleHouseType, type WarningLevel } from '@/areas/maps/rules/vacancyFilters'
import { useDecision } from '@/components/configured/useDecision'
import { choosePlace } from '@/components/filter/records'
import { cityTownTab } from '@/components/filter/tabs'
import { useFilters } from '@/components/filter/useFilters'
import { valuesIn } from '@/components/filter/values'
import { getUserPreferenceConfig, saveUserPreferenceConfig } from '@/core/api/configuration'
import { toast, withLoading } from '@/core/feedback'
import { rememberCity } from '@/core/rememberedCity'
import { okReply } from '@/core/request'
import { locate } from '@/platform/location'
import { vacancyFilters, vacancySorts, vacancySortTab, vacancyTypeTab } from './filters'

const SORT_MARK = 'VACANT_HOUSE_LIST_SORT'
export const OWN_BATHROOM = '独卫'

/** All that narrows the vacant rooms: the filter bar, and the chips under it that must agree with it. */
export function useVacancyFilters() {
  const layout = ref<VacancyLayout>(VacancyLayout.list)
  const filters = useFilters(() => vacancyFilters[layout.value], { fuzzyQueryType: houseKeywords.indexOf('房源地址') })
  const houseTypes = shallowRef<readonly number[]>(firstHouseTypes(layout.value))
  const levels = useDecision(vacancyWarnings)
  const chosenLevels = shallowRef<WarningLevel[]>([])
  const tags = computed(() => valuesIn(filters.query.tagList))
  const isByArea = () => layout.value === VacancyLayout.byArea

  const query = computed((): VacancyQuery => {
    const forewarningVacantDay = chosenLevels.value.map(({ vacantDayMax, vacantDayMin }) => ({
      vacantDayMax,
      vacantDayMin,
    }))
    // The same chips go out under a name that depends on the layout. They are spread after
    // `filters.query`, so by area they replace a `houseTypeList` that came from the bar.
    const types = { [isByArea() ? 'houseTypeList' : 'externalHouseTypeList']: houseTypes.value }
    return { ...filters.query, ...types, forewarningVacantDay }
  })

  function switchLayout(): void {
    layout.value = isByArea() ? VacancyLayout.list : VacancyLayout.byArea
    houseTypes.value = firstHouseTypes(layout.value)
    // If a type was chosen in the bar, clearing it runs the watcher below, which reads `layout`.
    // The layout therefore has to be switched before this line.
    filters.set({ houseType: [] })
  }

  function tapHouseType(type: number): void {
    // Worked out before the filters are cleared and assigned after it: clearing can run the
    // watchers below at once, and they overwrite `houseTypes`.
    const next = toggleHouseType(houseTypes.value, type, layout.value)
    // The last choice counts: types chosen in a panel before would leave nothing in the list.
    filters.set({ houseType: [], houseTypeList: [], roomLevelList: [] })
    houseTypes.value = next
  }

  // The choice is watched as text, so an equal array with a new identity changes nothing. By area,
  // [1, 2] becomes "1,2" and then the chips 1 and 2; an empty choice, or the plain layout, brings
  // back the first types.
  watch(
    () => valuesIn(filters.query.houseType).join(),
    chosen => (houseTypes.value = isByArea() && chosen ? chosen.split(',').map(Number) : firstHouseTypes(layout.value)),
    { flush: 'sync' },
  )
  // Whoever chooses "不限" there means the chips too, though the tab's own criteria stay empty.
  watch(
    () => filters.choiceOf(vacancyTypeTab),
    () => isByArea() || (houseTypes.value = []),
    { flush: 'sync' },
  )

  /** Narrows the list to the city where the device is. */
  async function locateCity(): Promise<void> {
    // Each step that fails shows its own message and leaves the filters and the remembered city as
    // they were.
    const position = await withLoading(locate(), '定位中')
    if (!position.ok) return toast(LOCATION_REFUSED)
    const city = await withLoading(cityAt(position.value), '定位中')
    if (!city) return toast(CITY_UNKNOWN)
    if (!city.isTenantAuth) return toast(CITY_CLOSED)
    rememberCity(city)
    filters.choose([[cityTownTab, choosePlace([city])]])
  }

  const isReady = ref(false)
  // The position in `vacancySorts` is what gets saved, so moving its entries changes the meaning
  // of stored preferences. It is -1 while the query matches none of them.
  const sortIndex = () =>
    vacancySorts.findIndex(({ value: [sort, order] }) => sort === filters.query.sort && order === filters.query.order)
  let savedSort = 0
  void okReply(getUserPreferenceConfig({ mark: SORT_MARK }, { silent: true })).then(reply => {
    // Set before the filters, so that the watcher below finds the index already saved and doesn't
    // send back what was just read. No reply or no value counts as 0, and a position outside
    // `vacancySorts` gives empty sort criteria.
    savedSort = Number(reply?.data?.value ?? 0)
    const [sort, order] = vacancySorts[savedSort]?.value ?? ['', '']
    filters.choose([[vacancySortTab, { criteria: { sort, order } }]])
    isReady.value = true
  })
  watch(sortIndex, index => {
    if (index < 0 || index === savedSort) return
    savedSort = index
    void okReply(saveUserPreferenceConfig({ mark: SORT_MARK, value: String(index) }, { silent: true }))
  })

  return reactive({
    filters,
    layout,
    query,
    /** False until the user's order of the rows is known. */
    isReady,
    houseTypes,
    levels,
    chosenLevels,
    hasOwnBathroom: computed(() => tags.value.includes(OWN_BATHROOM)),
    switchLayout,
    tapHouseType,
    tapLevel: (level: WarningLevel) => void (chosenLevels.value = toggled(chosenLevels.value, level)),
    tapOwnBathroom: () => filters.set({ tagList: toggled(tags.value, OWN_BATHROOM) }),
    locateCity,
  })
}

export type VacancyFilters = ReturnType<typeof useVacancyFilters>
