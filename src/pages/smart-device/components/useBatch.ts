import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { listMainMeters, listUnboundHouses, type BindableHouse } from '@/areas/binding/api/binding'
import { DeviceType, type DeviceKind } from '@/areas/binding/codes'
import {
  blankFilling,
  blankTerms,
  isFilled,
  isFree,
  isPlain,
  type Filling,
  type Terms,
} from '@/areas/binding/rules/requests'
import { accountQuery, plainAccount, vendorOf, type Source } from '@/areas/binding/rules/vendors'
import type { AuthorisedBrand } from '@/areas/devices/rules/brands'
import type { DeviceSearch } from '@/areas/devices/rules/search'
import { AllocationMode, MeterRole, PriceMode, type WaterKind } from '@/areas/meters/codes'
import { written } from '@/components/form/putBack'
import { turnTo } from '@/components/form/turnTo'
import { usePagedList } from '@/components/list/usePagedList'
import { copyOf, update } from '@/core/copy'
import type { PageQuery } from '@/core/endpoint'
import { okReply } from '@/core/request'

/** What has been chosen for the houses of a batch. It is kept by house, so it outlives pages, searches and filters. */
export function useBatch(kind: DeviceKind, meterType: WaterKind | undefined, criteria: () => DeviceSearch) {
  const account = shallowRef(plainAccount(kind))
  const role = ref<MeterRole>(MeterRole.main)
  const priceMode = ref<number>(PriceMode.flat)
  /** Where sub meters and outdoor units come from. */
  const subAccount = shallowRef<AuthorisedBrand>()
  /** What every row begins with. */
  const terms = shallowRef(blankTerms())
  const allocation = ref<AllocationMode>(AllocationMode.separately)
  const fillings = reactive(new Map<string, Filling>())
  /** The list is narrowed to the houses that failed, or to those that are filled in. */
  const failedIds = shallowRef<string[]>()
  const showsFilled = ref(false)

  const main = computed((): Source => ({ kind, account: account.value, meterType }))
  /** Of the devices that are being bound; undefined until the account of sub meters is chosen. */
  const source = computed(() =>
    role.value === MeterRole.main ? main.value : subAccount.value && { kind, account: subAccount.value },
  )
  const filled = computed(() => [...fillings.values()].filter(one => source.value && isFilled(source.value, one)))

  const termsFor = (house: BindableHouse): Terms => ({
    ...copyOf(terms.value),
    ...(isFree(main.value, house) && { unitPrice: 0 }),
  })

  const begin = (house: BindableHouse): Filling => ({
    ...blankFilling(house, termsFor(house)),
    remark: (kind === 'lock' && isPlain(main.value) && house.remark) || '',
  })

  /** What another kind of device would begin anew: not only the rows with a device. A lock on its door isn't lost. */
  const entered = computed(() =>
    [...fillings.values()].filter(
      one => !one.lockId && (filled.value.includes(one) || written(one) !== written(begin(one.house))),
    ),
  )

  function adopt(houses: readonly BindableHouse[]) {
    for (const house of houses) {
      const known = fillings.get(house.houseId)
      if (known) known.house = house
      else fillings.set(house.houseId, begin(house))
    }
  }

  const ofMain = computed(() => ({
    ...{ deviceType: DeviceType[kind], meterType, waterMeterType: meterType },
    ...{ brand: account.value.brand, ...accountQuery(main.value) },
  }))
  const query = computed(() => ({ ...criteria(), ...ofMain.value, houseIdList: failedIds.value }))
  const isSub = computed(() => role.value === MeterRole.sub)

  async function fetch(page: PageQuery) {
    const records = filled.value.map(({ house }) => house)
    if (showsFilled.value) return { code: 200, data: { records, total: records.length, pages: 1 } }
    return (isSub.value ? listMainMeters : listUnboundHouses)({ ...query.value, ...page })
  }
  const list = usePagedList<BindableHouse>({
    fetch,
    idField: 'houseId',
    restartOn: () => [query.value, isSub.value, showsFilled.value],
  })
  // Not as a reply comes: it may be that of a list which the user has left.
  watch(() => list.rows, adopt, { flush: 'sync' })

  /** A save without a reply may have bound some of them: only those that can still be bound wait for it. */
  async function dropBound() {
    const houseIdList = filled.value.map(({ house }) => house.houseId)
    if (!houseIdList.length || isSub.value) return
    const asked = { ...ofMain.value, houseIdList, current: 1, size: houseIdList.length }
    const open = (await okReply(listUnboundHouses(asked, { silent: true })))?.data?.records
    const isOpen = (id: string) => open?.some(({ houseId }) => houseId === id)
    for (const id of open ? houseIdList : []) if (!isOpen(id)) fillings.delete(id)
  }

  watch(account, () => {
    role.value = MeterRole.main
    priceMode.value = PriceMode.flat
    allocation.value = AllocationMode.separately
    subAccount.value = undefined
  })
  watch([account, role, subAccount], () => {
    // Water costs the same whoever made the meter.
    terms.value = kind === 'water' ? { ...terms.value, extraFeeSettingList: [] } : blankTerms()
    failedIds.value = undefined
    showsFilled.value = false
    fillings.clear()
    adopt(list.rows)
  })

  /** Each way to charge has prices of its own, which wait; the chosen meters stay with their houses. */
  watch(priceMode, (mode, before) => {
    const { id } = account.value
    turnTo(terms, `${id}/${before}`, `${id}/${mode}`, { value: blankTerms() })
    for (const filling of fillings.values()) turnTo(filling, before, mode, { terms: termsFor(filling.house) })
  })

  /** A house that a search has hidden takes the price only if something is chosen for it, and no price of its own. */
  function priceAll(next: Terms) {
    const priceOf = ({ unitPrice, multiRatePrice }: Terms) => JSON.stringify([unitPrice, multiRatePrice])
    const before = priceOf(terms.value)
    terms.value = next
    for (const [houseId, filling] of fillings) {
      const isShown = list.rows.some(house => house.houseId === houseId)
      const isChosen = !!filling.device || !!filling.meterSubType
      if (isShown || (isChosen && priceOf(filling.terms) === before)) filling.terms = termsFor(filling.house)
      else if (!filling.remark && !isChosen && !filled.value.includes(filling)) fillings.delete(houseId)
    }
  }

  /** What was typed for them stays. Devices of a list are chosen anew, for some may be taken by now, and so is every lock. */
  async function showFailed(houseIds: string[]) {
    const isChosenAnew = kind === 'lock' || !!vendorOf(source.value ?? main.value).picker
    for (const [houseId, filling] of fillings)
      if (!houseIds.includes(houseId)) fillings.delete(houseId)
      else if (isChosenAnew) update(filling, { device: undefined, units: undefined, lockId: undefined })
    showsFilled.value = false
    failedIds.value = houseIds
    await list.reload()
  }

  /** The devices that the other houses have got. */
  const takenBeside = (own: Filling): string[] =>
    filled.value
      .filter(one => one !== own)
      .flatMap(({ device, units = [] }) => [...units, ...(device ? [device] : [])].map(({ key }) => key))

  const state = reactive({
    account,
    role,
    priceMode,
    subAccount,
    terms,
    allocation,
    failedIds,
    showsFilled,
    main,
    source,
    filled,
    entered,
  })
  return { state, list, fillings, priceAll, showFailed, takenBeside, dropBound }
}
