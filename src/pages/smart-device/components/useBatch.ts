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
import { turnTo } from '@/components/form/turnTo'
import { usePagedList } from '@/components/list/usePagedList'
import { copyOf, pick, update } from '@/core/copy'
import type { PageQuery } from '@/core/endpoint'
import { okReply } from '@/core/request'

/** What has been entered for one kind of device, by house. */
interface Entered {
  rows: Map<string, Filling>
  terms: Terms
  mode: number
  allocation: AllocationMode
}

/** What has been chosen for the houses of a batch. It is kept by house, so it outlives pages, searches and filters. */
export function useBatch(kind: DeviceKind, meterType: WaterKind | undefined, criteria: () => DeviceSearch) {
  const account = shallowRef(plainAccount(kind))
  const role = ref<MeterRole>(MeterRole.main)
  const chosenMode = ref<number>(PriceMode.flat)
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

  function adopt(houses: readonly BindableHouse[]) {
    for (const house of houses) {
      const known = fillings.get(house.houseId)
      if (known) known.house = house
      else fillings.set(house.houseId, begin(house))
    }
  }

  const ofDevices = () => ({
    ...{ deviceType: DeviceType[kind], meterType, waterMeterType: meterType },
    ...{ brand: account.value.brand, ...accountQuery(main.value) },
  })
  const query = computed(() => ({ ...criteria(), ...ofDevices(), houseIdList: failedIds.value }))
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

  /** What was entered for other devices: choosing them by mistake loses nothing. */
  const setAside = new Map<string, Entered>()

  /** For a house that has got its device. */
  function forget(houseId: string) {
    fillings.delete(houseId)
    for (const { rows } of setAside.values()) rows.delete(houseId)
  }

  /** After a lost reply: a house that waits for a device no more has got it. */
  async function forgetBound(): Promise<void> {
    const houseIdList = filled.value.map(({ house }) => house.houseId)
    const page = { current: 1, size: houseIdList.length }
    const left = isSub.value ? undefined : await okReply(listUnboundHouses({ ...ofDevices(), houseIdList, ...page }))
    if (!left?.data || left.data.pages > 1) return
    const { records } = left.data
    for (const id of houseIdList) if (!records.some(({ houseId }) => houseId === id)) forget(id)
  }

  watch(account, () => {
    role.value = MeterRole.main
    subAccount.value = undefined
  })
  watch([account, role, subAccount], (now, before) => {
    const keyOf = ([main, devices, sub]: typeof now) => [main.id, devices, sub?.id].join('/')
    const isSameAccount = now[0] === before[0]
    const rows = new Map(fillings)
    for (const [houseId, { lockId }] of rows) if (lockId) forget(houseId)
    setAside.set(keyOf(before), { rows, terms: terms.value, mode: chosenMode.value, allocation: allocation.value })

    const known = setAside.get(keyOf(now))
    if (known || !isSameAccount) {
      chosenMode.value = known?.mode ?? PriceMode.flat
      allocation.value = known?.allocation ?? AllocationMode.separately
    }
    // Water costs the same whoever made the meter.
    const price = kind === 'water' && pick(terms.value, ['unitPrice', 'billingMethod'])
    terms.value = { ...(known?.terms ?? blankTerms()), ...price }
    failedIds.value = undefined
    showsFilled.value = false
    fillings.clear()
    for (const [houseId, filling] of known?.rows ?? []) {
      const { device, remark, terms: own } = filling
      if (price && own.unitPrice === known?.terms.unitPrice) {
        // Where nothing was entered, a house begins anew once the list shows it.
        if (!own.unitPrice && !device && !remark) continue
        update(own, price)
      }
      fillings.set(houseId, filling)
    }
    // What is noted about a house holds for whatever is bound there, of the same account.
    for (const [houseId, { house, remark }] of isSameAccount ? rows : [])
      if (remark || fillings.has(houseId)) fillings.set(houseId, { ...(fillings.get(houseId) ?? begin(house)), remark })
    // Main meters and houses without a meter are two lists, and the rows of the former one may still stand there.
    if ((before[1] === MeterRole.sub) === isSub.value) adopt(list.rows)
  })

  /** Each way to charge has prices of its own; the chosen meters stay with their houses. */
  const priceMode = computed({
    get: () => chosenMode.value,
    set(mode) {
      const before = chosenMode.value
      const { id } = account.value
      chosenMode.value = mode
      turnTo(terms, `${id}/${before}`, `${id}/${mode}`, { value: blankTerms() })
      for (const filling of fillings.values()) turnTo(filling, before, mode, { terms: termsFor(filling.house) })
    },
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

  /**
   * What was entered for the houses that failed stays. A device of a list is chosen anew, for it may be taken by now. So is
   * every lock: one that is on its door after all would be sent again from a row that nobody sees.
   */
  async function showFailed(houseIds: string[]) {
    const sent = filled.value
    const isChosenAnew = kind === 'lock' || !!vendorOf(source.value ?? main.value).picker
    fillings.clear()
    setAside.clear()
    for (const { house, device, remark, meterSubType, terms: prices } of sent) {
      if (!houseIds.includes(house.houseId)) continue
      const kept = { remark, meterSubType, device: isChosenAnew ? undefined : device }
      fillings.set(house.houseId, { ...blankFilling(house, prices), ...kept })
    }
    showsFilled.value = false
    // Where nobody says which houses failed, the list still tells those that lack their device.
    failedIds.value = houseIds.length ? houseIds : sent.map(({ house }) => house.houseId)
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
  })
  return { state, list, fillings, forget, forgetBound, priceAll, showFailed, takenBeside }
}
