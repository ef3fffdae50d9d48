import type { BillFee } from '@/areas/bills/api/bills'
import { FeeDirection } from '@/areas/bills/codes'
import { signed } from '@/areas/bills/rules/amounts'
import type { CouponChoice } from '@/areas/coupons/rules/choice'
import { FeeBearer } from '@/areas/fees/codes'
import { copyOf, update } from '@/core/copy'
import { formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import type { ConfirmedPlan, PlanBill, PlanGroup, PlanLine } from '../api'
import { GroupName } from '../codes'

// A plan while the user goes through it.

export interface ShownBill extends PlanBill {
  /** It has been paid already. */
  checked: boolean
  /** Its total travels with the other sign. */
  isTurned?: boolean
  coupons?: Pick<CouponChoice, 'couponIdList' | 'couponAmount'>
}
export type ShownGroup = Omit<PlanGroup, 'bills'> & { bills: ShownBill[] }

export const totalOf = (lines: readonly Pick<PlanLine, 'feeDirection' | 'amount'>[]): Fen =>
  lines.reduce((sum, { feeDirection, amount }) => sum + (feeDirection === FeeDirection.receive ? amount : -amount), 0)

export const billsOf = <Bill>(groups: readonly { bills: Bill[] }[]): Bill[] => groups.flatMap(({ bills }) => bills)

/** The lessee pays these, not the one whose plan it is. */
export const isOfLessee = ({ feeBearer }: Pick<PlanGroup, 'feeBearer'>): boolean => feeBearer === FeeBearer.tenant

export const ownBillsOf = <Bill>(groups: readonly { bills: Bill[]; feeBearer?: FeeBearer }[]): Bill[] =>
  billsOf(groups.filter(group => !isOfLessee(group)))

/** What the refund of the record before pays of the bill. */
export const carriedOf = ({ billDetails }: PlanBill): Fen =>
  totalOf(
    billDetails.map(({ feeDirection, isCarryOver, occurredMoney = 0 }) => ({
      feeDirection,
      amount: isCarryOver ? occurredMoney : 0,
    })),
  )

export const isCovered = (bill: PlanBill): boolean => bill.totalAmount > 0 && carriedOf(bill) === bill.totalAmount

export const isFixed = ({ unchangeable, isCarryOver }: PlanLine): boolean => Boolean(unchangeable || isCarryOver)

/** What is left to pay of these bills together, after their coupons and what is carried over. */
export const payableOf = (bills: readonly (PlanBill & Pick<ShownBill, 'coupons'>)[]): Fen =>
  bills.reduce((sum, bill) => sum + bill.totalAmount - carriedOf(bill) - (bill.coupons?.couponAmount ?? 0), 0)

/** Where a bill names no direction, its lines tell a refund. */
const directionOf = ({ feeDirection, billDetails }: PlanBill): FeeDirection | undefined =>
  feeDirection ??
  (billDetails.some(line => line.feeDirection === FeeDirection.pay) && totalOf(billDetails) < 0
    ? FeeDirection.pay
    : undefined)

function toShown(bill: PlanBill): ShownBill {
  const { totalAmount: sent } = bill
  const feeDirection = directionOf(bill)
  const totalAmount = feeDirection ? signed(feeDirection, Math.abs(sent)) : sent
  return { ...copyOf(bill), totalAmount, isTurned: totalAmount !== sent, checked: false }
}

export const planToScreen = (groups: readonly PlanGroup[]): ShownGroup[] =>
  groups.map(group => ({ ...group, bills: group.bills.map(toShown) }))

/** Where a bill names no direction, its lines tell the sign of what is sent. */
const sentTotal = ({ isTurned, feeDirection, totalAmount }: ShownBill): Fen =>
  !isTurned ? totalAmount : feeDirection ? -totalAmount : Math.abs(totalAmount)

export const planToWire = (groups: readonly ShownGroup[]): PlanGroup[] =>
  groups.map(group => ({
    ...group,
    bills: group.bills.map(({ checked, coupons, isTurned, ...bill }) => ({
      ...copyOf(bill),
      totalAmount: sentTotal({ checked, isTurned, ...bill }),
      isDealWith: checked || isCovered(bill) ? 1 : 0,
      ...(coupons?.couponIdList.length && {
        couponInfo: { couponReceiveIdList: [...coupons.couponIdList], deductionAmount: coupons.couponAmount },
      }),
    })),
  }))

/** For a contract's document, which tells of its bills: coupons are laid on them by the save alone. */
export const withoutCoupons = ({ billInfos, ...more }: ConfirmedPlan): ConfirmedPlan => ({
  ...more,
  billInfos: billInfos.map(group => ({
    ...group,
    bills: group.bills.map(bill => ({ ...bill, couponInfo: undefined })),
  })),
})

/** The coupons that lie on any other bill. */
export const couponsElsewhere = (groups: readonly ShownGroup[], bill: ShownBill): string[] =>
  billsOf(groups).flatMap(other => (other === bill ? [] : (other.coupons?.couponIdList ?? [])))

const linesOf = (groups: readonly ShownGroup[]): PlanLine[] => billsOf(groups).flatMap(({ billDetails }) => billDetails)

/** The lines of the same fee that come after this one. Refunds, and what another side pays, have amounts of their own. */
export function laterLines(groups: readonly ShownGroup[], line: PlanLine): PlanLine[] {
  const isLessees = linesOf(groups.filter(isOfLessee)).includes(line)
  const lines = linesOf(groups.filter(group => isOfLessee(group) === isLessees))
  const { feeSubjectId, feeDirection } = line
  return lines
    .slice(lines.indexOf(line) + 1)
    .filter(other => other.feeSubjectId === feeSubjectId && other.feeDirection === feeDirection && !isFixed(other))
}

/** Gives the lines another amount. Their bills lose their coupons, which were worked out for the amount before. */
export function setAmount(groups: readonly ShownGroup[], lines: readonly PlanLine[], amount: Fen): void {
  for (const line of lines) update(line, { amount, comment: undefined })
  for (const bill of billsOf(groups).filter(({ billDetails }) => billDetails.some(line => lines.includes(line))))
    update(bill, { totalAmount: totalOf(bill.billDetails), coupons: undefined })
}

/** Gives the bill another period, and with it the lines that had the bill's. */
export function setPeriod(bill: PlanBill, period: Pick<PlanBill, 'beginDate' | 'endDate'>): void {
  const alike = bill.billDetails.filter(line => line.beginDate === bill.beginDate && line.endDate === bill.endDate)
  for (const one of [bill, ...alike]) update(one, period)
}

/** The lines that had another amount before, for the same fee from the same day on. Nobody tells whether it was agreed. */
export const formerAmounts = ({ billDetails }: PlanBill, former: readonly BillFee[] = []): BillFee[] =>
  former.filter(before =>
    billDetails.some(
      ({ feeSubjectId, feeDirection, beginDate, amount }) =>
        before.feeSubjectId === feeSubjectId &&
        before.feeDirection === feeDirection &&
        formatDate(before.beginTime) === beginDate &&
        before.originalMoney !== amount,
    ),
  )

/** The periods whose pay day the later bills can follow. */
export function paymentPeriods(groups: readonly PlanGroup[]): { label: string; value: number }[] {
  const periodic = groups.find(({ name }) => name !== GroupName.deposit && name !== GroupName.refund)
  return (periodic?.bills ?? []).slice(1).map((_, index) => ({ label: `第${index + 2}期`, value: index + 2 }))
}
