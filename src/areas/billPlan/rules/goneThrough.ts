import type { ConfirmedPlan, PlanBill, PlanGroup } from '../api'
import { isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from './plan'

/** A plan as somebody has gone through it, beside the bills as they had been planned then. */
export interface GoneThrough extends Pick<ConfirmedPlan, 'billInfos' | 'paymentMethod' | 'followPeriodsNum'> {
  planned?: readonly PlanGroup[]
}

interface PlanRights {
  editable?: boolean
  settles?: boolean
}

const gistOf = ({ billDetails }: PlanBill) =>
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

/** Coupons are chosen for the terms of their bill, and chosen anew with it. */
const isStillPaid = (bill: ShownBill, before: PlanBill): boolean =>
  !!before.isDealWith && !before.couponInfo && !isCovered(bill) && toPay(before) === toPay(bill)

/** The bills of the same group in another plan. Several groups may have the same name. */
function billsLike<Bill>(
  other: readonly (PlanGroup & { bills: Bill[] })[] | undefined,
  groups: readonly PlanGroup[],
  group: PlanGroup,
): Bill[] {
  const isAlike = ({ name, feeDirection }: PlanGroup) => name === group.name && feeDirection === group.feeDirection
  return other?.filter(isAlike)[groups.filter(isAlike).indexOf(group)]?.bills ?? []
}

/** Gives each bill the amounts and the tick that it had before, unless its terms are others now. */
export const asGoneThrough = (
  groups: readonly ShownGroup[],
  { billInfos, planned }: GoneThrough,
  { editable, settles }: PlanRights,
): ShownGroup[] =>
  groups.map(group => {
    const [decided, formerBills] = [billsLike(billInfos, groups, group), billsLike(planned, groups, group)]
    return {
      ...group,
      bills: group.bills.map((bill, index) => {
        const [before, former] = [decided[index], formerBills[index]]
        if (!before || !former) return bill
        const shown = editable && gistOf(former) === gistOf(bill) ? edited(bill, before) : bill
        const isPaid = settles && before.beginDate === shown.beginDate && isStillPaid(shown, before)
        return isPaid ? { ...shown, checked: true } : shown
      }),
    }
  })

/** Something that was decided on the bills before isn't in these, because their terms are others now. */
export const lacksDecisions = (groups: readonly ShownGroup[], { billInfos, planned }: GoneThrough): boolean =>
  billInfos.some(group => {
    const formerBills = billsLike(planned, billInfos, group)
    const presentBills = billsLike(groups, billInfos, group)
    return group.bills.some((before, index) => {
      const [former, now] = [formerBills[index], presentBills[index]]
      const wasTicked = before.isDealWith && !isCovered(before)
      const wasEdited = former && gistOf(former) !== gistOf(before)
      return (wasTicked && !now?.checked) || (wasEdited && (!now || gistOf(now) !== gistOf(before)))
    })
  })
