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
import { depositCounts, type SignedReservation } from '../../rules/entry'
import { feeLikeness } from '@/areas/billPlan/rules/fees'
import { formerOptions, normalizeOptions, resolveSchemeId, type Discount } from '../../rules/leaseDiscount'
import { applyFloor, DynamicPricing, floorOf, pricesOf } from '../../rules/rent'
import type { Payment } from '@/areas/billPlan/rules/payment'
import { agreedBeneath, listedPrice, reservedDiscount, schemeOf, type RentChoice } from '../../rules/rentChoice'
import type { FormState } from './state'
import { useFramework } from './useFramework'
import { useOffers } from './useOffers'

/** What people settle about rent and deposit. The amounts follow in `rentOf`. */
export function useRent(state: FormState) {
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

  const discounts = computed(() => {
    const offered = normalizeOptions(answers.discounts)
    const { reservation } = form
    const agreed = reservation && { ...reservation, discount: reservedDiscount(reservation) }
    return [...offered, ...formerOptions(offered, [agreed ?? sources.value.stored ?? {}, form])]
  })

  function choose(rentBy: RentChoice | undefined) {
    form.rentBy = rentBy
    // A price that is still under way was asked for by an earlier choice.
    latest.drop('price')
  }

  /** The contract that the form began with had its rent by the price rules. */
  const wasDynamic = () => sources.value.stored?.isDynamicPricing === DynamicPricing.on

  /** What settles the rent once price rules or a framework contract no longer do. */
  function beneath(): RentChoice | undefined {
    const { rentBy } = form
    if (rentBy) return rentBy.by === 'dynamic' || rentBy.by === 'framework' ? rentBy.over : rentBy
    return sources.value.stored?.frameworkId || wasDynamic() ? { by: 'listed' } : undefined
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
    choose({ by: 'typed', price, periodMonth: form.periodMonth })
    if (notice) tellCorrection(notice)
  }

  const pickDiscount = (discount: Discount) =>
    choose({
      by: 'discount',
      discount,
      schemeId: resolveSchemeId(discount, discounts.value),
      agreed: agreedBeneath(form, sources.value.stored),
    })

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
    if (!isWanted) return choose({ by: 'listed' })
    return latest.run('price', askPreferentialPrice(), answer => {
      if (!answer) return
      const { originalPrice, preferentialPrice: price } = answer
      if (price === undefined) toast('该房源未设置优惠价')
      else choose({ by: 'preferential', price, originalPrice })
    })
  }

  /** What the company's price rules go by, for each house. */
  const dynamicQueries = () =>
    form.houses.map(({ houseId, deptId }) => ({
      houseId,
      deptId: house.value ? form.deptId : deptId,
      beginDate: form.beginTime,
      endDate: form.endTime,
      ...pick(form, ['signType', 'contractPid', 'periodMonth']),
    }))

  /** Undefined when the answer didn't come; without a price where none fits. */
  async function askDynamicPrice(): Promise<{ price?: Fen } | undefined> {
    const queries = dynamicQueries()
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

  function followRules() {
    // Another rent may have been settled in the same moment.
    if (!isDynamic.value || !form.endTime || !form.houses.length) return
    if (isAsSigned()) return choose(undefined)
    return latest.run('price', askDynamicPrice(), answer => {
      const price = answer?.price
      if (price !== undefined) return choose({ by: 'dynamic', price, over: beneath() })
      const { rentBy, periodMonth } = form
      const hadPrice = rentBy?.by !== 'dynamic' || rentBy.price !== undefined
      // Several houses stay at the rent that the rules had set until then.
      choose(!house.value && hadPrice ? { by: 'typed', price: form.price, periodMonth } : beneath())
      toast(answer ? '暂无符合条件的动态定价' : '未取得动态定价，已恢复原租金，请稍后再试', 3000)
    })
  }
  watch(
    () => state.isReady.value && isDynamic.value && JSON.stringify(dynamicQueries()),
    // Once for all that changes together.
    now => now && void latest.run('rules', Promise.resolve(), followRules),
    { flush: 'sync' },
  )

  const chooseDynamic = (isWanted: boolean) => choose(isWanted ? { by: 'dynamic', over: beneath() } : beneath())

  function pickPayment({ depositMonth, periodMonth }: Payment) {
    const { price, otherExpenses, periodMonth: before } = form
    const paydayText = () => `${form.payPattern}/${form.payPatternValue}`
    const payday = paydayText()
    update(form, { depositMonth, periodMonth })
    if (periodMonth === before) return
    const keepsPayday = variant.keepsPayday && (form.payPattern !== PayPattern.monthBefore || periodMonth === 1)
    if (isChosen('payPattern') && !keepsPayday)
      update<Payday>(form, paydayForPeriod(form, fields.value.payPattern.payPatternList, periodMonth))
    const hasDropped = otherExpenses.some(fee => !form.otherExpenses.some(line => feeLikeness.isKin(line, fee)))
    const changed = [form.price !== price && '月租金', paydayText() !== payday && '收租日', hasDropped && '其他费用']
      .filter(Boolean)
      .join('、')
    if (changed) toast(`${changed}已随付款方式更新，请核对`)
  }

  /** What was settled beforehand, with the payment that it was settled for. */
  function takeReservation(reservation: SignedReservation) {
    const { agreeDeposit, agreePeriodMonth } = reservation
    form.reservation = reservation
    form.bookId = depositCounts(reservation) ? reservation.id : undefined
    form.isRevertSign = form.bookId && reservation.isRevertSign === 1 ? 1 : undefined
    if (agreePeriodMonth) release('periodMonth')
    if (agreeDeposit) release('deposit')
    choose({ by: 'reservation' })
  }

  /** The terms stay as the reservation had them, and are the contract's own from now on. */
  function leaveReservation() {
    const { price, deposit, depositMonth, periodMonth, discount, leaseDiscountSchemeId: schemeId, rentBy } = form
    update(form, { reservation: undefined, bookId: undefined, isRevertSign: undefined, depositMonth, periodMonth })
    if (rentBy?.by === 'reservation')
      // Under a framework contract the discount only says how the rent departs from the listed one.
      choose(
        discount && !form.frameworkId ? { by: 'discount', discount, schemeId } : { by: 'typed', price, periodMonth },
      )
    form.deposit = deposit
  }

  /** Another department grants discounts of its own, and may hold staff to the houses' prices. */
  function followDepartment() {
    const by = form.rentBy?.by
    const isLost = (by === 'discount' && !variant.follows) || (by === 'typed' && state.isPriceFixed())
    if (isLost && !variant.goesOn) choose(undefined)
  }

  /** Other houses are taken. Those of several join and leave under the discount that was chosen. */
  function restart(houses: readonly ContractHouse[]) {
    const { rentBy, discount, leaseDiscountSchemeId: schemeId } = form
    const isJoining = form.modelType === ContractModel.severalHouses && form.houses.length && houses.length
    typing.value = undefined
    if (rentBy?.by === 'dynamic' || rentBy?.by === 'framework') choose({ by: rentBy.by })
    else choose(isJoining && rentBy ? { by: 'discount', discount, schemeId } : undefined)
    update(form, { reservation: undefined, bookId: undefined, isRevertSign: undefined })
  }

  return reactive({
    scheme,
    housePrice,
    floor,
    isDynamic,
    discounts,
    type,
    finishTyping,
    takeReservation,
    leaveReservation,
    pickDiscount,
    choosePreferential,
    chooseDynamic,
    pickPayment,
    followDepartment,
    restart,
    ...useFramework(state, { beneath, choose }),
    ...useOffers(state),
  })
}
