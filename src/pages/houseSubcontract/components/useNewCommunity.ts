import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { matchDistrict, streetOf } from '@/areas/maps/rules/cities'
import { centreOf } from '@/areas/maps/rules/geo'
import { STREET_ZOOM, type Viewport } from '@/areas/maps/rules/layers'
import { useLookup } from '@/components/form/useLookup'
import { useRecord } from '@/components/frame/useRecord'
import { getAreaListByCityId, getCityList, getTownListByAreaId, type City } from '@/core/api/regions'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { reverseGeocode, suggestPlaces, type SuggestedPlace } from '@/platform/map'

const MAP_FAILED = '地图搜索失败，请重试'

/** A community that is being placed: the map's suggestions, and what the chosen one tells of its address. */
export function useNewCommunity(cityId: string, firstName = '') {
  const form = reactive({ name: '', address: '', areaId: '', townId: '' })
  /** The middle of the map is the position that is saved. */
  const view = shallowRef<Viewport>()
  /** Undefined until the map has answered. */
  const suggestions = shallowRef<readonly SuggestedPlace[]>()
  const isPlaced = ref(false)
  const listed = useLookup(
    () => form.areaId,
    (areaId, options) => (areaId ? getTownListByAreaId({ areaId }, options) : undefined),
  )
  const towns = computed(() => listed.value?.data ?? [])
  /** The business area that the map gives; the user may choose another. */
  let townName: string | undefined
  watch(towns, list => (form.townId = list.findLast(({ name }) => name === townName)?.id ?? ''))

  const region = useRecord(async () => {
    const [cities, { data: districts = [], ...reply }] = await Promise.all([
      getCityList(),
      getAreaListByCityId({ cityId }),
    ])
    const city: City | undefined = cities.data?.find(({ id }) => id === cityId)
    return city
      ? { ...reply, data: { city, districts } }
      : { code: 404, msg: cities.data ? '请先选择城市' : cities.msg }
  })
  watch(
    () => region.data?.city,
    city => {
      if (!city || view.value) return
      view.value = { centre: centreOf(city), zoom: STREET_ZOOM }
      void search(firstName)
    },
  )

  /** Grows with every step of the user's; the map's answers to an earlier one are dropped. */
  let step = 0

  async function search(name: string): Promise<void> {
    const mine = ++step
    form.name = name
    isPlaced.value = false
    if (!name.trim()) return void (suggestions.value = undefined)
    const found = await suggestPlaces(name, { city: region.data?.city.name, near: view.value?.centre })
    if (mine !== step) return
    if (!found.ok) toast(MAP_FAILED)
    // A slip of the finger doesn't take away what was found before it.
    else if (found.value.length || !suggestions.value) suggestions.value = found.value
  }

  const setDistrict = (areaId: string) => void update(form, { areaId, townId: '' })

  async function choose({ name, address, lat, lng }: SuggestedPlace): Promise<void> {
    const mine = ++step
    const { districts } = region.data!
    update(form, { name, address: streetOf(address, districts), areaId: '', townId: '' })
    view.value = { centre: { lat, lng }, zoom: STREET_ZOOM }
    const found = await reverseGeocode({ lat, lng })
    if (mine !== step) return
    // Without an answer of the map the user names the district.
    isPlaced.value = true
    townName = found.ok ? found.value.businessArea : undefined
    if (!found.ok) return
    const district = matchDistrict(districts, found.value.district)
    if (district) setDistrict(district.id)
  }

  return { region, form, view, suggestions, towns, isPlaced, search, choose, setDistrict }
}
