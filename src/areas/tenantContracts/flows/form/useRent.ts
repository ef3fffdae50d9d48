import { computed, reactive, watch } from 'vue'
import { PayPattern } from '@/areas/billPlan/codes'
import { paydayForPeriod, type Payday } from '@/areas/billPlan/rules/payday'
import { useDecision } from '@/components/configured/useDecision'
import { tellCorrection } from '@/components/form/tellCorrection'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { pick, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'
import { getContractPreferentialPrice, getDynamicPrice, getMultiHouseDynamicPrice } from '../../api/drafting'
import { sumChosenHouses } from '../../api/houses'
import type { ContractHouse } from '../../api/record'
import { ContractModel } from '../../codes'
import { priceFloor } from '../../rules/decisions'
import { agreedIn, type SignedReservation } from '../../rules/entry'
import { feeLikeness } from '@/areas/billPlan/rules/fees'
import { paymentPresets } from '../../rules/fields'
import {
  formerOptions,
  normalizeOptions,
  resolveSchemeId,
  type ChosenDiscount,
  type Discount,
} from '../../rules/leaseDiscount'
import { applyFloor, DynamicPricing, floorOf, mergePresets, pricesOf } from '../../rules/rent'
import { paymentText, withAgreed, type Payment } from '@/areas/billPlan/rules/payment'
import { proposedPayment } from '../../rules/proposedTerms'
import {
  agreedBeneath,
  listedPrice,
  reservedDiscount,
  schemeOf,
  settledBefore,
  type RentChoice,
} from '../../rules/rentChoice'
import type { FormState } from './state'
import { useFramework } from './useFramework'
import { useOffers } from './useOffers'
import type { Periods } from './usePeriods'

/** What people settle about rent and deposit. The amounts follow in `rentOf`. */
export function useRent(state: FormState, periods: Periods) {
  const { form, fields, latest, variant, house, origin, answers, sources, typing, isChosen, release } = state
  const priceType = useDecision(priceFloor, state.deptId)

  const scheme = computed(() => schemeOf(sources.value, form.periodMonth))
  const housePrice = computed(() => listedPrice(sources.value, form.periodMonth))
  const floor = computed(() =>
    house.value
      ? floorOf(priceType.value, {
          housePrice: housePrice.value,
          basePrice: scheme.value?.basePrice ?? house.value.basePrice,
        })
      : 0,
  )
  const isDynamic = computed(() => form.isDynamicPricing === DynamicPricing.on)
  /** Undefined where any pair may be chosen. */
  const payments = computed(() => {
    const { offered } = paymentPresets(fields.value)
    const pairs = offered && mergePresets(answers.schemes, offered)
    if (!pairs?.length) return undefined
    const { agreeDepositMonth: depositMonth, agreePeriodMonth: periodMonth } = form.reservation ?? {}
    const reserved = depositMonth && periodMonth ? { depositMonth, periodMonth } : undefined
    return mergePresets([], withAgreed(pairs, reserved ?? proposedPayment(form, state.terms.value)))
  })

  /** A contract that follows on another has no part in that one's scheme, and about other houses none in its discount. */
  function agreedDiscount(): Partial<ChosenDiscount> {
    if (form.reservation) return { ...form.reservation, discount: reservedDiscount(form.reservation) }
    if (variant.goesOn) return origin.view?.renterContractViewDTO ?? {}
    return { discount: sources.value.stored?.discount, leaseDiscountSchemeId: null }
  }
  const discounts = computed(() => {
    const offered = normalizeOptions(answers.discounts)
    return [...offered, ...formerOptions(offered, [agreedDiscount(), form])]
  })

  /** What is kept of the rent elsewhere follows it. `before`: the rent as it stood, and for other houses its period. */
  function follow(before: Fen | undefined, periodBefore = form.periodMonth) {
    if (form.price !== before || form.periodMonth !== periodBefore) void periods.refresh()
  }

  /** `before` is told where the rent has changed already. */
  function choose(rentBy: RentChoice | undefined, before = form.price) {
    form.rentBy = rentBy && { deptId: form.deptId, ...rentBy }
    // A price that is still under way was asked for by an earlier choice.
    latest.drop('price')
    follow(before)
  }

  const agreed = () => agreedBeneath(form, sources.value.stored)
  const chooseListed = (before?: Fen) => choose({ by: 'discount', discount: undefined }, before)
  /** A reservation that was given up settles nothing any more. */
  const stillSettled = (choice: RentChoice | undefined) =>
    choice?.by === 'reservation' && !form.reservation ? undefined : choice
  /** What the rent goes back to once others no longer rule it. Of a discount off an agreed rent, that rent stays. */
  function former(): RentChoice | undefined {
    const { rentBy } = form
    const beneath = variant.discountsAgreed && rentBy?.by === 'discount' && rentBy.agreed
    return beneath ? { by: 'typed', ...beneath } : stillSettled(settledBefore(rentBy))
  }

  /** The contract that the form began with had its rent by the price rules. */
  const wasDynamic = () => sources.value.stored?.isDynamicPricing === DynamicPricing.on

  /** Nobody else rules the rent any more: it is what was agreed before, else what the houses are offered for. */
  function giveBack(price?: Fen) {
    const settled = former()
    const { stored } = sources.value
    const beneath = agreed()
    if (settled) choose(settled, price)
    else if (stored && !stored.frameworkId && !wasDynamic()) choose(undefined, price)
    // Houses without a price are let for what was agreed.
    else if (housePrice.value === undefined && beneath) choose({ by: 'typed', ...beneath }, price)
    else chooseListed(price)
  }

  function type(price: Fen | null | undefined) {
    if ((price ?? undefined) === form.price) return
    typing.value = { price: price ?? undefined }
  }

  // The phone's own key steps back while the field is still being typed into.
  useLeaveQuestion(() => !!typing.value)

  /** Once the user has left the field. */
  function finishTyping() {
    const typed = typing.value
    typing.value = undefined
    if (!typed || typed.price === form.price) return
    const { price, notice } = applyFloor(typed.price, isDynamic.value ? 0 : floor.value)
    const { rentBy, periodMonth } = form
    const over = stillSettled(rentBy?.by === 'typed' ? rentBy.over : rentBy)
    // Whoever types the former rent again takes it as it was settled, with its discount.
    choose(price === state.rentBy(over).price ? over : { by: 'typed', price, periodMonth, over })
    if (notice) tellCorrection(notice)
  }

  const pickDiscount = (discount: Discount) =>
    choose({ by: 'discount', discount, schemeId: resolveSchemeId(discount, discounts.value), agreed: agreed() })

  async function askPreferentialPrice() {
    const { stored } = sources.value
    const id = stored && !variant.changesHouses && origin.view?.renterContractViewDTO.id
    if (!id && (stored || !house.value)) {
      // The list from which several are chosen tells no preferential prices.
      const reply = await okReply(sumChosenHouses({ houseIdList: form.houses.map(({ houseId }) => houseId) }))
      const { totalActualPrice: originalPrice, totalPreferentialPrice: preferentialPrice } = reply?.data ?? {}
      return reply && { originalPrice, preferentialPrice }
    }
    const reply = id ? await okReply(getContractPreferentialPrice({ id })) : {}
    const { regular: originalPrice, preferential: preferentialPrice } = pricesOf(form.houses)
    return reply && (reply.data ?? { originalPrice, preferentialPrice })
  }

  function choosePreferential(isWanted: boolean) {
    if (!isWanted) return chooseListed()
    return latest.run('price', askPreferentialPrice(), answer => {
      if (!answer) return
      const { originalPrice, preferentialPrice: price } = answer
      if (price === undefined) toast('该房源未设置优惠价')
      else choose({ by: 'preferential', price, originalPrice })
    })
  }

  /** Undefined when the answer didn't come; without a price where none fits. */
  async function askDynamicPrice(): Promise<{ price?: Fen } | undefined> {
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
    if (house.value) {
      const reply = await okReply(getDynamicPrice(queries[0]!))
      return reply && { price: reply.data ?? undefined }
    }
    const reply = await okReply(getMultiHouseDynamicPrice(queries))
    return reply && { price: reply.data?.isHasDynaminxConfig ? reply.data.dynaminxPrice : undefined }
  }

  /** Made anew on the terms that it was signed with, a contract keeps its rent, whatever the rules say by now. */
  function isAsSigned() {
    const { stored } = sources.value
    const terms = ['beginTime', 'endTime', 'signType', 'periodMonth'] as const
    return variant.isMadeAnew && wasDynamic() && terms.every(term => form[term] === stored![term])
  }

  /** `tried`: what had settled the rent until the rules were tried just now. */
  async function refreshDynamic(tried?: { rentBy?: RentChoice }) {
    if (!isDynamic.value || !form.endTime || !form.houses.length) return
    if (isAsSigned()) return choose(undefined)
    await latest.run('price', askDynamicPrice(), answer => {
      const price = answer?.price
      if (price !== undefined) return choose({ by: 'dynamic', price, agreed: agreed(), before: former() })
      const kept = house.value ? wasDynamic() && agreed() : { price: form.price, periodMonth: form.periodMonth }
      if (tried && !house.value) choose(stillSettled(tried.rentBy))
      else if (kept) choose({ by: 'typed', ...kept })
      else giveBack()
      toast(answer ? '暂无符合条件的动态定价' : '未取得动态定价，已恢复原租金，请稍后再试', 3000)
    })
  }

  // Whether staff pick it or another department fixes it: the price rules go by it.
  watch(
    () => state.isBegun.value && form.signType,
    (_, before) => before && void refreshDynamic(),
  )

  function chooseDynamic(isWanted: boolean) {
    if (!isWanted) return giveBack()
    const { rentBy } = form
    choose({ by: 'dynamic', agreed: agreed(), before: former() })
    return refreshDynamic({ rentBy })
  }

  const paydayText = () => `${form.payPattern}/${form.payPatternValue}`

  function pickPayment({ depositMonth, periodMonth }: Payment, { tells = true } = {}) {
    const before = pick(form, ['periodMonth', 'price'])
    const [paydayBefore, feesBefore] = [paydayText(), form.otherExpenses]
    const hasAgreedPayday = isChosen('payPattern') || variant.keepsPayment || Boolean(form.granted)
    update(form, { depositMonth, periodMonth })
    if (periodMonth === before.periodMonth) return
    const keepsPayday = variant.keepsPayday && (form.payPattern !== PayPattern.monthBefore || periodMonth === 1)
    if (isChosen('payPattern') && !keepsPayday)
      update<Payday>(form, paydayForPeriod(form, fields.value.payPattern.payPatternList, periodMonth))
    const hasDropped = feesBefore.some(fee => !form.otherExpenses.some(line => feeLikeness.isKin(line, fee)))
    const changed = [
      form.price !== before.price && '月租金',
      // Nobody misses a day that was only proposed.
      hasAgreedPayday && paydayText() !== paydayBefore && '收租日',
      hasDropped && '其他费用',
    ]
      .filter(Boolean)
      .join('、')
    if (changed && tells) toast(`${changed}已随付款方式更新，请核对`)
    void periods.refresh(tells && !changed)
    void refreshDynamic()
  }

  /** The payment as it stood before a reservation was taken up. */
  let unreserved: Payment | undefined

  /** What was settled beforehand, with the payment that it was settled for. */
  function takeReservation(reservation: SignedReservation) {
    const agreement = agreedIn(reservation)
    const { agreeDepositMonth, agreePeriodMonth } = form.reservation ?? {}
    const present = pick(form, ['depositMonth', 'periodMonth'])
    // What the reservation before had agreed goes with that.
    const isFormer = agreeDepositMonth === present.depositMonth && agreePeriodMonth === present.periodMonth
    unreserved = (isFormer && unreserved) || present
    const { depositMonth = unreserved.depositMonth, periodMonth = unreserved.periodMonth } = agreement
    if (agreement.depositMonth || agreement.periodMonth || paymentText(unreserved) !== paymentText(present))
      pickPayment({ depositMonth, periodMonth }, { tells: false })
    form.reservation = { ...reservation, agreeDepositMonth: depositMonth, agreePeriodMonth: periodMonth }
    if (agreement.deposit) release('deposit')
    if (agreement.price || (reservedDiscount(reservation) && !form.frameworkId)) choose({ by: 'reservation' })
    // What the one before had settled.
    else if (form.rentBy?.by === 'reservation') choose(undefined)
  }

  /** The rent stays as the reservation had it, and is the contract's own from now on. */
  function keepReserved() {
    const { price, deposit, periodMonth, discount, leaseDiscountSchemeId: schemeId, deptId } = form
    if (form.rentBy?.by === 'reservation')
      // Under a framework contract the discount only says how the rent departs from the listed one.
      form.rentBy =
        discount && !form.frameworkId
          ? { by: 'discount', discount, schemeId, deptId }
          : { by: 'typed', price, periodMonth, deptId }
    form.reservation = undefined
    if (form.deposit !== deposit) form.deposit = deposit
  }

  /**
   * Another department or house may hold staff to payments of its own. `before`: the rent under the former one, and for other
   * houses its period. True when the payment is another.
   */
  function followOffers(before: Fen | undefined, periodBefore?: number): boolean {
    const isOffered = payments.value?.some(payment => paymentText(payment) === paymentText(form))
    const terms = state.terms.value
    // What was agreed in a reservation or with a contract before stands.
    const isLost = isOffered === false && isChosen('periodMonth') && !form.reservation && !variant.keepsPayment
    if (isLost) {
      pickPayment(proposedPayment(form, terms), { tells: false })
      release('periodMonth')
    }
    follow(before, periodBefore)
    return isLost
  }

  /** Other houses are taken. Those of several join and leave under the discount that was chosen. */
  function restart(houses: readonly ContractHouse[]) {
    const { rentBy, discount, leaseDiscountSchemeId: schemeId, deptId } = form
    const isJoining = form.modelType === ContractModel.severalHouses && form.houses.length && houses.length
    typing.value = undefined
    // A price that is still under way is that of the houses before.
    latest.drop('price')
    if (rentBy?.by === 'dynamic' || rentBy?.by === 'framework') form.rentBy = { by: rentBy.by }
    else if (isJoining && rentBy) form.rentBy = { by: 'discount', discount, schemeId, deptId }
    else form.rentBy = undefined
  }

  return reactive({
    scheme,
    housePrice,
    floor,
    isDynamic,
    discounts,
    payments,
    type,
    finishTyping,
    takeReservation,
    keepReserved,
    pickDiscount,
    choosePreferential,
    chooseDynamic,
    refreshDynamic,
    pickPayment,
    ...useFramework(state, periods, { agreed, former, choose, giveBack }),
    ...useOffers(state, follow),
    followOffers,
    restart,
  })
}
