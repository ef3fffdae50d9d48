/*
 * Puts what was confirmed in a refused move back onto newly planned bills, pairing groups by name
 * and bills by position. Edits come first and ticks second, because a tick is kept only if the
 * resulting bill still has the same amount payable.
 */
import type { PlanBill, PlanGroup } from '@/areas/billPlan/api'
import { isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from '@/areas/billPlan/rules/plan'
import type { RefusedChange } from '../api'

const gistOf = ({ billDetails }: PlanBill) =>
  billDetails.map(line => [line.feeSubjectId, line.amount, line.beginDate, line.endDate]).join()

function edited(bill: ShownBill, { beginDate, endDate, billDetails }: PlanBill): ShownBill {
  const lines = bill.billDetails.map((line, index) => {
    const { amount, comment, beginDate, endDate } = billDetails[index] ?? line
    // A fixed line takes over the dates but keeps its planned amount, so the total is summed anew.
    return { ...line, beginDate, endDate, ...(!isFixed(line) && { amount, comment }) }
  })
  return { ...bill, beginDate, endDate, billDetails: lines, totalAmount: totalOf(lines) }
}

function ticked(bill: ShownBill, before: PlanBill): ShownBill {
  // A bill ticked at 300 stays unticked if 250 is payable now.
  if (!before.isDealWith || isCovered(bill) || payableOf([before]) !== payableOf([bill])) return bill
  const { couponInfo } = before
  const coupons = couponInfo && {
    couponIdList: couponInfo.couponReceiveIdList,
    couponAmount: couponInfo.deductionAmount,
  }
  return { ...bill, checked: true, coupons }
}

/** Gives each bill the amounts, the tick and the coupons that it had in the refused move, unless its terms are others now. */
export function asConfirmedBefore(
  groups: readonly ShownGroup[],
  { billInfos, originalContractBill }: Pick<RefusedChange, 'billInfos' | 'originalContractBill'>,
  { editable, settles }: { editable?: boolean; settles?: boolean },
): ShownGroup[] {
  return groups.map(group => {
    const billsIn = (plan: PlanGroup[] = []) => plan.find(({ name }) => name === group.name)?.bills ?? []
    const bills = group.bills.map((bill, index) => {
      const [before, planned] = [billsIn(billInfos)[index], billsIn(originalContractBill?.addBillInfoList)[index]]
      if (!before || !planned) return bill
      // Compares the old plan with the new one, not with the confirmed bill, so the user's own
      // edits don't count as changed terms.
      const shown = editable && gistOf(planned) === gistOf(bill) ? edited(bill, before) : bill
      return settles && before.beginDate === shown.beginDate ? ticked(shown, before) : shown
    })
    return { ...group, bills }
  })
}
