import type { CouponHolder } from '@/areas/coupons/api'
import type { ConfirmedPlan, PlanBill, PlanGroup } from '../api'
import { isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from './plan'

/** A plan as somebody has gone through it, beside the bills as they had been planned then. */
export interface GoneThrough extends Pick<ConfirmedPlan, 'billInfos' | 'paymentMethod' | 'followPeriodsNum'> {
  planned?: readonly PlanGroup[]
  /** Whose coupons lie on them, and on which terms. A refused move that is submitted again doesn't tell. */
  couponHolder?: CouponHolder
}

interface PlanRights extends Pick<GoneThrough, 'couponHolder'> {
  editable?: boolean
  settles?: boolean
}

export const gistOf = ({ billDetails }: PlanBill) =>
  billDetails.map(line => [line.feeSubjectId, line.amount, line.beginDate, line.endDate]).join()

function edited(bill: ShownBill, { beginDate, endDate, billDetails }: PlanBill): ShownBill {
  const lines = bill.billDetails.map((line, index) => {
    const { amount, comment, beginDate, endDate } = billDetails[index] ?? line
    return { ...line, beginDate, endDate, ...(!isFixed(line) && { amount, comment }) }
  })
  return { ...bill, beginDate, endDate, billDetails: lines, totalAmount: totalOf(lines) }
}

// The total of some bills travels with the other sign.
const toPay = (bill: PlanBill) => Math.abs(payableOf([bill]))

function ticked(bill: ShownBill, before: PlanBill, keepsCoupons: boolean): ShownBill {
  if (!before.isDealWith || isCovered(bill) || toPay(before) !== toPay(bill)) return bill
  const { couponInfo } = before
  if (!keepsCoupons || !couponInfo) return { ...bill, checked: true }
  const { couponReceiveIdList: couponIdList, deductionAmount: couponAmount } = couponInfo
  return { ...bill, checked: true, coupons: { couponIdList, couponAmount } }
}

/** The bills of the same group in another plan. Several groups may have the same name. */
function billsLike<Bill>(
  other: readonly (PlanGroup & { bills: Bill[] })[] | undefined,
  groups: readonly PlanGroup[],
  group: PlanGroup,
): Bill[] {
  const isAlike = ({ name, feeDirection }: PlanGroup) => name === group.name && feeDirection === group.feeDirection
  return other?.filter(isAlike)[groups.filter(isAlike).indexOf(group)]?.bills ?? []
}

/** Gives each bill the amounts, the tick and the coupons that it had before, unless its terms are others now. */
export const asGoneThrough = (
  groups: readonly ShownGroup[],
  { billInfos, planned, couponHolder }: GoneThrough,
  { editable, settles, couponHolder: present }: PlanRights,
): ShownGroup[] => {
  // Coupons are somebody's own, and good for the terms that they were chosen for.
  const keepsCoupons = !couponHolder || JSON.stringify(couponHolder) === JSON.stringify(present)
  return groups.map(group => {
    const [decided, formerBills] = [billsLike(billInfos, groups, group), billsLike(planned, groups, group)]
    return {
      ...group,
      bills: group.bills.map((bill, index) => {
        const [before, former] = [decided[index], formerBills[index]]
        if (!before || !former) return bill
        const shown = editable && gistOf(former) === gistOf(bill) ? edited(bill, before) : bill
        return settles && before.beginDate === shown.beginDate ? ticked(shown, before, keepsCoupons) : shown
      }),
    }
  })
}

/** Something that was decided on the bills before isn't in these, because their terms are others now. */
export const lacksDecisions = (groups: readonly ShownGroup[], { billInfos, planned }: GoneThrough): boolean =>
  billInfos.some(group => {
    const formerBills = billsLike(planned, billInfos, group)
    const presentBills = billsLike(groups, billInfos, group)
    return group.bills.some((before, index) => {
      const [former, now] = [formerBills[index], presentBills[index]]
      const wasTicked = before.isDealWith && !isCovered(before)
      const wasEdited = former && gistOf(former) !== gistOf(before)
      const hasLostCoupons = before.couponInfo && !now?.coupons
      return (wasTicked && !now?.checked) || hasLostCoupons || (wasEdited && (!now || gistOf(now) !== gistOf(before)))
    })
  })
