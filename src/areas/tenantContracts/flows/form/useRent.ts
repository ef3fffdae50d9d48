import { computed, reactive, shallowRef } from 'vue'
import { PayPattern } from '@/areas/billPlan/codes'
import { defaultPayday, paydayForPeriod } from '@/areas/billPlan/rules/payday'
import { DiscountType } from '@/areas/fees/codes'
import { listPayPeriodOtherFee, type RentScheme } from '@/areas/houses/api/houses'
import { useDecision } from '@/components/configured/useDecision'
import { copyOf, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isShown } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'
import {
  getContractPreferentialPrice,
  getDynamicPrice,
  getMultiHouseDynamicPrice,
  listLeaseDiscountOptions,
} from '../../api/drafting'
import { listHousesByIds } from '../../api/houses'
import { getTenantContractView, type FrameworkEntry } from '../../api/record'
import { AMOUNT_OF_ITS_OWN } from '../../codes'
import { priceFloor } from '../../rules/decisions'
import { schemeFor } from '../../rules/fees'
import { paymentPresets } from '../../rules/fields'
import {
  departureText,
  frameworkDeposit,
  frameworkLines,
  frameworkRent,
  frameworkText,
  noFramework,
} from '../../rules/framework'
import {
  formerOptions,
  normalizeOptions,
  resolveSchemeId,
  type ChosenDiscount,
  type Discount,
  type DiscountScheme,
} from '../../rules/leaseDiscount'
import { detailsIn } from '../../rules/record'
import {
  applyFloor,
  depositFor,
  discounted,
  DynamicPricing,
  floorOf,
  mergePresets,
  noDiscount,
  payable,
  pricesOf,
  rentFrom,
  type Payment,
  type Rent,
  type RentSource,
} from '../../rules/rent'
import type { FormState } from './state'
import type { Fees } from './useFees'
import type { Periods } from './usePeriods'

/** Rent and deposit, and the sources that propose them: the last one that was applied holds. */
export function useRent(state: FormState, periods: Periods, fees: Fees) {
  const { form, fields, latest, variant, mode, house, origin, chosen } = state
  const schemes = shallowRef<RentScheme[]>([])
  const discountScheme = shallowRef<DiscountScheme>()
  const priceType = useDecision(priceFloor, state.deptId)
  /** The rent before the user began to type; a box, since that may be no rent. */
  let beforeTyping: { price?: Fen } | undefined
  /** As the form itself has set them last. What differs was typed while the houses' prices were on their way. */
  let preset: Pick<typeof form, 'price' | 'deposit'> = {}
  /** Several houses have had their rent and discount proposed. */
  let hasProposed = false

  const scheme = computed(() => schemeFor(schemes.value, form.periodMonth))
  /** The contract that the form was filled from, as long as it is about the same houses. */
  const stored = computed(() => {
    const [before, now] = [origin.view?.renterContractViewDTOList ?? [], form.houses].map(houses =>
      houses.map(({ houseId }) => houseId).join(),
    )
    return before === now ? origin.view : undefined
  })
  const prices = computed(() => {
    const { regular, preferential } = pricesOf(form.houses)
    return { regular: stored.value?.totalActualPrice || regular, preferential }
  })
  const housePrice = computed(() => scheme.value?.actualPrice ?? prices.value.regular)
  const floor = computed(() =>
    house.value
      ? floorOf(priceType.value, {
          housePrice: housePrice.value,
          basePrice: scheme.value?.basePrice ?? house.value.basePrice,
        })
      : 0,
  )
  const isDynamic = computed(() => form.isDynamicPricing === DynamicPricing.on)
  const grantedDeposit = computed(() =>
    form.frameworkId ? frameworkDeposit(form.contractFeeBearerDetail, form.price ?? 0, form.depositMonth) : undefined,
  )
  const depositFollows = () => Number(fields.value.deposit?.default) !== 0

  /** A contract that follows on another has no part in that one's scheme. */
  function agreedDiscount(): Partial<ChosenDiscount> {
    const { reservation, view } = origin
    if (reservation) return { ...reservation, discount: reservation.leaseDiscountValue ?? reservation.discount }
    const { discount, leaseDiscountSchemeId } = view?.renterContractViewDTO ?? {}
    return { discount, leaseDiscountSchemeId: mode === 'new' ? null : leaseDiscountSchemeId }
  }
  const discounts = computed(() => {
    const offered = normalizeOptions(discountScheme.value)
    return [...offered, ...formerOptions(offered, [agreedDiscount(), form])]
  })

  function countDeposit() {
    const isOfRent = depositFollows() || variant.claim === 'changeRoom'
    form.deposit = grantedDeposit.value?.deposit ?? depositFor(form, isOfRent, housePrice.value)
    preset.deposit = form.deposit
  }

  function followRent() {
    if (depositFollows() || grantedDeposit.value) countDeposit()
    form.signer.payablePrice = payable(form.price, form.signer.subsidyPrice)
  }

  function set(source: RentSource, price: Fen | undefined, more: Rent = {}) {
    const isOther = price !== form.price
    update(form, rentFrom(source, price, form), more)
    if (source !== 'typed') preset.price = form.price
    if (!isDynamic.value) latest.drop('dynamic')
    followRent()
    if (isOther) void periods.refresh()
  }

  function type(price: Fen | null | undefined) {
    if ((price ?? undefined) === form.price) return
    beforeTyping ??= { price: form.price }
    form.price = price ?? undefined
    followRent()
  }

  /** Once the user has left the field. */
  function finishTyping() {
    const before = beforeTyping
    beforeTyping = undefined
    if (!before || before.price === form.price) return
    const { price, notice } = applyFloor(form.price, isDynamic.value ? 0 : floor.value)
    form.price = before.price
    const discount = form.frameworkId ? departureText(price ?? 0, prices.value.regular ?? 0) : undefined
    set('typed', price, { discount })
    form.discountType = discount ? DiscountType.tenths : undefined
    if (notice) toast(notice)
  }

  function pickDiscount(discount: Discount, schemeId = resolveSchemeId(discount, discounts.value)) {
    const former = form.primevalPrice ?? form.price
    const base = (variant.discountBase === 'houses' ? prices.value.regular : undefined) ?? former
    const price = base === undefined ? base : discounted(base, discount)
    set('discount', price, { discount: discount || undefined, leaseDiscountSchemeId: schemeId })
    if (!discount) form.primevalPrice = undefined
  }

  const usualDiscount = (): [Discount, (string | null)?] => {
    const { defaultDiscountValue, schemeId } = discountScheme.value ?? {}
    return [defaultDiscountValue, schemeId ?? undefined]
  }

  async function choosePreferential(isWanted: boolean) {
    const id = stored.value?.renterContractViewDTO.id
    const agreed = id ? (await okReply(getContractPreferentialPrice({ id })))?.data : undefined
    const regular = agreed?.originalPrice ?? prices.value.regular
    const { preferentialPrice: preferential } = agreed ?? { preferentialPrice: prices.value.preferential }
    if (isWanted && preferential === undefined) return toast('该房源未设置优惠价')
    set(isWanted ? 'preferential' : 'regular', isWanted ? preferential : regular)
    form.originalPrice = regular
  }

  async function askDynamicPrice(): Promise<Fen | undefined> {
    const { beginTime: beginDate, endTime: endDate, signType, contractPid, periodMonth } = form
    const queries = form.houses.map(({ houseId, deptId }) => ({
      houseId,
      deptId: house.value ? form.deptId : deptId,
      beginDate,
      endDate,
      signType,
      contractPid,
      periodMonth,
    }))
    if (house.value) return (await okReply(getDynamicPrice(queries[0]!)))?.data ?? undefined
    const found = (await okReply(getMultiHouseDynamicPrice(queries)))?.data
    return found?.isHasDynaminxConfig ? found.dynaminxPrice : undefined
  }

  async function refreshDynamic() {
    if (!isDynamic.value || !form.endTime || !form.houses.length) return
    await latest.run('dynamic', askDynamicPrice(), price => {
      set('dynamic', price ?? (house.value && form.primevalPrice) ?? form.price)
      if (price !== undefined) return
      form.isDynamicPricing = DynamicPricing.off
      toast('暂无符合条件的动态定价')
    })
  }

  function chooseDynamic(isWanted: boolean) {
    if (!isWanted) return set('regular', housePrice.value ?? form.price, { isDynamicPricing: DynamicPricing.off })
    set('dynamic', form.price)
    return refreshDynamic()
  }

  function pickPayment({ depositMonth, periodMonth }: Payment, { tells = true } = {}) {
    const before = { depositMonth: form.depositMonth, periodMonth: form.periodMonth, price: form.price }
    chosen.add('payment')
    update(form, { depositMonth, periodMonth })
    if (depositMonth !== before.depositMonth) {
      if (depositMonth === AMOUNT_OF_ITS_OWN) form.deposit = 0
      countDeposit()
    }
    if (periodMonth === before.periodMonth) return
    const keepsPayday = variant.claim === 'changeRoom' && chosen.has('payday')
    if (!keepsPayday || (form.payPattern === PayPattern.monthBefore && periodMonth !== 1))
      update(form, paydayForPeriod(form, fields.value.payPattern.payPatternList, periodMonth))
    // A rent that a discount or a rule has set isn't the scheme's to change.
    const isListed = !form.frameworkId && !form.discount && !form.isPreferential && !isDynamic.value
    if (scheme.value && isListed) {
      set('scheme', housePrice.value)
      countDeposit()
    }
    const hasDropped = !form.frameworkId && fees.rebuild(scheme.value)
    const changed = [form.price !== before.price && '月租金', hasDropped && '其他费用'].filter(Boolean).join('和')
    if (changed && tells) toast(`${changed}已随付款方式更新，请核对`)
    void periods.refresh(tells && !changed)
    void refreshDynamic()
  }

  function applyGrants() {
    const { regular } = prices.value
    const { price, discount } = frameworkRent(form.contractFeeBearerDetail, regular ?? form.price ?? 0)
    if (regular !== undefined) set('framework', price, { discount, primevalPrice: regular })
  }

  /** Takes over the framework contract's terms. A renewal under it keeps its own deposit and fees where those name none. */
  function linkFramework(framework: FrameworkEntry) {
    return latest.run('framework', okReply(getTenantContractView({ id: framework.id })), reply => {
      if (!reply?.data) return
      const isRenewed = form.frameworkId === framework.id
      const before = { depositMonth: form.depositMonth, deposit: form.deposit }
      const { feeBearer, contractFeeBearerDetail: detail } = detailsIn(copyOf(reply.data.renterContractViewDTO))
      const { depositMonth = form.depositMonth, periodMonth = form.periodMonth, payPattern, payPatternValue } = detail
      update(form, { feeBearer, depositMonth, periodMonth }, payPattern && { payPattern, payPatternValue })
      update(form, {
        frameworkId: framework.id,
        frameworkAddress: frameworkText(framework),
        contractFeeBearerDetail: detail,
      })
      if (depositMonth === AMOUNT_OF_ITS_OWN) form.deposit = 0
      const lines = frameworkLines(detail)
      if (lines.length || !isRenewed) form.otherExpenses = lines
      fees.mark()
      applyGrants()
      countDeposit()
      if (isRenewed && depositMonth === before.depositMonth && !grantedDeposit.value) form.deposit = before.deposit
      return periods.refresh(false)
    })
  }

  function unlinkFramework() {
    update(form, noFramework())
    if (!chosen.has('payday')) update(form, defaultPayday(fields.value.payPattern.payPatternList, form.periodMonth))
    fees.rebuild(scheme.value)
    set('regular', housePrice.value ?? form.price)
    countDeposit()
  }

  /** What was settled beforehand, as in a reservation. */
  function agree({ price, deposit }: Pick<typeof form, 'price' | 'deposit'>) {
    form.price = price ?? form.price
    followRent()
    if (deposit) form.deposit = deposit
  }

  /** Of a contract about several houses, a view may tell no more than which they are. */
  const askUnknown = (
    houseIdList = form.houses.flatMap(house => (house.actualPrice === undefined ? house.houseId : [])),
  ) =>
    houseIdList.length ? okReply(listHousesByIds({ houseIdList, current: 1, size: houseIdList.length })) : undefined

  /** The houses' prices and rent schemes, and the department's discounts. */
  async function loadOffers() {
    const isOffered = isShown(fields.value.discount)
    if (!isOffered && !form.frameworkId) update(form, noDiscount)
    const hasDiscounts = isOffered && form.deptId
    const questions = Promise.all([
      house.value && okReply(listPayPeriodOtherFee({ id: house.value.houseId })),
      hasDiscounts
        ? okReply(listLeaseDiscountOptions({ storeId: form.deptId, contractType: form.modelType }))
        : undefined,
      askUnknown(),
    ])
    await latest.run('offers', questions, ([ofHouse, ofDepartment, found]) => {
      for (const house of form.houses)
        update(
          house,
          found?.data?.records.find(({ houseId }) => houseId === house.houseId),
        )
      schemes.value = ofHouse?.data ?? []
      discountScheme.value = ofDepartment?.data
      // A contract that follows on another takes its discount over, but under the scheme that grants it now.
      if (ofDepartment && mode === 'new' && origin.view && form.discount && !form.frameworkId)
        form.leaseDiscountSchemeId = resolveSchemeId(form.discount, normalizeOptions(ofDepartment.data))
    })
  }

  /** Another department grants discounts of its own. A rent that was typed or agreed stays. */
  function followDepartment() {
    const isProposed = form.houses.length && form.price === preset.price && !form.isPreferential && !isDynamic.value
    if (!isProposed || form.frameworkId || origin.view || origin.reservation) return
    const before = form.price
    if (form.discount || usualDiscount()[0]) pickDiscount(...usualDiscount())
    if (form.price !== before) toast('月租金已随门店的折扣更新，请核对')
  }

  /** The prices of other houses are about to be asked for. */
  function expectProposal() {
    preset = { price: form.price, deposit: form.deposit }
  }

  /** What a contract about these houses starts with. Those of several join and leave under the discount that was chosen. */
  function propose() {
    if (form.frameworkId) {
      applyGrants()
      return countDeposit()
    }
    const { discount, leaseDiscountSchemeId } = form
    const keepsDiscount = hasProposed && !house.value
    hasProposed = form.houses.length > 0 && !house.value
    const own = schemes.value.find(({ isDefault }) => isDefault)
    const usual = own ? { depositMonth: 1, periodMonth: own.periodMonth } : paymentPresets(fields.value).usual
    if (!chosen.has('payment')) update(form, usual)
    const typedDeposit = form.deposit === preset.deposit ? undefined : form.deposit
    if (form.houses.length && form.price === preset.price) {
      set('house', housePrice.value)
      const [proposed, schemeId] = keepsDiscount ? [discount, leaseDiscountSchemeId] : usualDiscount()
      if (proposed) pickDiscount(proposed, schemeId)
    }
    countDeposit()
    // What was agreed for the house before says nothing of this one.
    const isCarriedOver = variant.claim === 'changeRoom' && form.depositMonth === AMOUNT_OF_ITS_OWN
    form.deposit = typedDeposit ?? (isCarriedOver ? form.price : form.deposit)
    fees.preset(scheme.value)
    void refreshDynamic()
  }

  return reactive({
    scheme,
    housePrice,
    floor,
    isDynamic,
    discounts,
    grantedDeposit,
    /** Undefined where any pair may be chosen. */
    payments: computed(() => {
      const { offered } = paymentPresets(fields.value)
      const pairs = offered && mergePresets(schemes.value, offered)
      return pairs?.length ? pairs : undefined
    }),
    type,
    finishTyping,
    agree,
    pickDiscount,
    choosePreferential,
    chooseDynamic,
    refreshDynamic,
    pickPayment,
    linkFramework,
    unlinkFramework,
    loadOffers,
    followDepartment,
    expectProposal,
    propose,
  })
}
