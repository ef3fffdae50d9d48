import type { ConfirmedPlan, PlanBill, PlanGroup } from '../api'
import { billsOf, isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from './plan'

/** A plan as somebody has gone through it, beside the bills as they had been planned then. */
export interface GoneThrough extends Pick<ConfirmedPlan, 'billInfos' | 'paymentMethod' | 'followPeriodsNum'> {
  planned: readonly PlanGroup[]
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

/** Gives each bill that comes to the same as one before the amounts and the tick that this had. */
export function asGoneThrough(
  groups: readonly ShownGroup[],
  { billInfos, planned }: GoneThrough,
  { editable, settles }: PlanRights,
): ShownGroup[] {
  const decided = billsOf(billInfos)
  const former = billsOf(planned).map(gistOf)
  return groups.map(group => ({
    ...group,
    bills: group.bills.map(bill => {
      const place = former.indexOf(gistOf(bill))
      const before = decided[place]
      if (!before) return bill
      // Of two that are alike, each has its own.
      former[place] = ''
      const shown = editable ? edited(bill, before) : bill
      return { ...shown, checked: !!settles && isStillPaid(shown, before) }
    }),
  }))
}

/** Something that was decided on the bills before isn't in these, because their terms are others now. */
export function lacksDecisions(groups: readonly ShownGroup[], { billInfos, planned }: GoneThrough): boolean {
  const former = billsOf(planned).map(gistOf)
  return billsOf(billInfos).some((before, index) => {
    const gist = gistOf(before)
    const wasTicked = !!before.isDealWith && !isCovered(before)
    const isThere = (bill: ShownBill) => gistOf(bill) === gist && (bill.checked || !wasTicked)
    return (wasTicked || gist !== former[index]) && !billsOf(groups).some(isThere)
  })
}
