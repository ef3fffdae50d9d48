import type { CouponHolder } from '@/areas/coupons/api'
import type { ConfirmedPlan, PlanBill, PlanGroup } from '../api'
import { billsOf, isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from './plan'

/** A plan as somebody has gone through it, beside the bills as they had been planned then. */
export interface GoneThrough extends Pick<ConfirmedPlan, 'billInfos' | 'paymentMethod' | 'followPeriodsNum'> {
  planned: readonly PlanGroup[]
  /** On whose terms the coupons were chosen. */
  couponHolder?: CouponHolder
}

interface PlanRights {
  editable?: boolean
  settles?: boolean
  couponHolder?: CouponHolder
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

const isStillPaid = (bill: ShownBill, before: PlanBill): boolean =>
  !!before.isDealWith && !isCovered(bill) && toPay(before) === toPay(bill)

const couponsOn = ({ couponInfo }: PlanBill): ShownBill['coupons'] =>
  couponInfo && { couponIdList: couponInfo.couponReceiveIdList, couponAmount: couponInfo.deductionAmount }

/** Gives each bill that comes to the same as one before the amounts and the tick that this had. */
export function asGoneThrough(
  groups: readonly ShownGroup[],
  { billInfos, planned, ...left }: GoneThrough,
  { editable, settles, couponHolder }: PlanRights,
): ShownGroup[] {
  // Coupons are chosen for somebody's terms, and chosen anew with these.
  const haveCoupons = !!couponHolder && JSON.stringify(couponHolder) === JSON.stringify(left.couponHolder)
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
      const checked = !!settles && (haveCoupons || !before.couponInfo) && isStillPaid(shown, before)
      return { ...shown, checked, coupons: checked ? couponsOn(before) : undefined }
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
