import type { CouponHolder } from '@/areas/coupons/api'
import { sumOf } from '@/areas/bills/rules/amounts'
import type { Fen } from '@/core/money'
import type { ConfirmedPlan, PlanBill, PlanGroup, PlanLine } from '../api'
import { billsOf, isCovered, isFixed, payableOf, totalOf, type ShownBill, type ShownGroup } from './plan'

/** A plan as somebody has gone through it, beside the bills as they had been planned then. */
export interface GoneThrough extends Pick<ConfirmedPlan, 'billInfos' | 'paymentMethod' | 'followPeriodsNum'> {
  planned: readonly PlanGroup[]
  /** On whose terms the coupons were chosen. */
  couponHolder?: CouponHolder
  /** They were sent to be saved since. The reply may have been lost, and what was ticked may be booked. */
  wasSent?: boolean
}

interface PlanRights {
  editable?: boolean
  settles?: boolean
  couponHolder?: CouponHolder
}

const gistOf = ({ feeSubjectId, feeDirection, amount, beginDate, endDate }: PlanLine) =>
  [feeSubjectId, feeDirection, amount, beginDate, endDate].join()

/** What is billed to whom for which days: two answers to one question may name and order it otherwise. */
export const gistOfPlan = (groups: readonly PlanGroup[]): string =>
  groups
    .flatMap(({ feeBearer, bills }) =>
      bills.map(({ totalAmount, billDetails }) => {
        const lines = billDetails.map(line => `${gistOf(line)},${line.occurredMoney || 0}`)
        return [feeBearer, totalAmount, ...lines.sort()].join()
      }),
    )
    .sort()
    .join('/')

/** What was paid earlier and counts towards these bills. */
const creditsOf = (groups: readonly PlanGroup[]): Fen =>
  sumOf(
    billsOf(groups).flatMap(({ billDetails }) => billDetails.filter(isFixed)),
    ({ amount }) => amount,
  )

/** The lines that are as they were `planned` take what was decided on them. */
function edited(bill: ShownBill, planned: PlanBill, decided: PlanBill): ShownBill {
  const left = planned.billDetails.map(gistOf)
  const lines = bill.billDetails.map(line => {
    const place = left.indexOf(gistOf(line))
    const before = decided.billDetails[place]
    if (!before) return line
    left[place] = ''
    const { amount, comment, beginDate, endDate } = before
    return { ...line, beginDate, endDate, ...(!isFixed(line) && { amount, comment }) }
  })
  const hasSameDays = bill.beginDate === planned.beginDate && bill.endDate === planned.endDate
  const { beginDate, endDate } = hasSameDays ? decided : bill
  const isAsPlanned = lines.every(({ amount }, index) => amount === bill.billDetails[index]!.amount)
  return {
    ...{ ...bill, beginDate, endDate, billDetails: lines },
    totalAmount: isAsPlanned ? bill.totalAmount : totalOf(lines),
  }
}

// The total of some bills travels with the other sign.
const toPay = (bill: PlanBill) => Math.abs(payableOf([bill]))

const isStillPaid = (bill: ShownBill, before: PlanBill): boolean =>
  !!before.isDealWith && !isCovered(bill) && toPay(before) === toPay(bill)

const couponsOn = ({ couponInfo }: PlanBill): ShownBill['coupons'] =>
  couponInfo && { couponIdList: couponInfo.couponReceiveIdList, couponAmount: couponInfo.deductionAmount }

/**
 * Gives each bill what was decided on the one before that had lines of it: their amounts, and the tick where it comes to
 * the same. Money that was paid since adds a line to a bill, and makes no other one of it.
 */
export function asGoneThrough(
  groups: readonly ShownGroup[],
  { billInfos, planned, ...left }: GoneThrough,
  { editable, settles, couponHolder }: PlanRights,
): ShownGroup[] {
  // Coupons are chosen for somebody's terms, and chosen anew with these.
  const haveCoupons = !!couponHolder && JSON.stringify(couponHolder) === JSON.stringify(left.couponHolder)
  // Credits that have changed since a save was sent may be its own ticks, which would be booked twice.
  const keepsTicks = !!settles && !(left.wasSent && creditsOf(groups) !== creditsOf(planned))
  const decided = billsOf(billInfos)
  const former = billsOf(planned).map((bill, index) => ({ bill, before: decided[index], isTaken: false }))
  return groups.map(group => ({
    ...group,
    bills: group.bills.map(bill => {
      const gists = bill.billDetails.map(gistOf)
      const one = former.find(one => !one.isTaken && one.bill.billDetails.some(line => gists.includes(gistOf(line))))
      if (!one?.before) return bill
      // Of two that are alike, each has its own.
      one.isTaken = true
      const shown = editable ? edited(bill, one.bill, one.before) : bill
      const checked = keepsTicks && (haveCoupons || !one.before.couponInfo) && isStillPaid(shown, one.before)
      return { ...shown, checked, coupons: checked ? couponsOn(one.before) : undefined }
    }),
  }))
}

/** Something that was decided on the bills before isn't in these, because their terms are others now. */
export function lacksDecisions(groups: readonly ShownGroup[], { billInfos, planned }: GoneThrough): boolean {
  const [shown, decided, former] = [billsOf(groups), billsOf(billInfos), billsOf(planned)]
  const present = shown.flatMap(({ billDetails }) => billDetails.map(gistOf))
  const changed = decided.flatMap(({ billDetails }, index) => {
    const before = former[index]?.billDetails.map(gistOf)
    return billDetails.map(gistOf).filter((gist, place) => gist !== before?.[place])
  })
  const wereTicked = decided.filter(bill => bill.isDealWith && !isCovered(bill))
  return wereTicked.length > shown.filter(bill => bill.checked).length || changed.some(gist => !present.includes(gist))
}
