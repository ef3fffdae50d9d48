import type { ConfirmedPlan, PlanBill, PlanGroup } from '@/areas/billPlan/api'
import { billsOf, isOfLessee, totalOf } from '@/areas/billPlan/rules/plan'
import { FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { requireAmount, requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { dropBill, settleIfEven, addBill, collectBill, stateOf, type NewBill } from '../bills/bills'
import type { Bill, BillLine } from '../bills/model'
import { redeemCoupons } from '../coupons/actions'
import { isEarnestCredit } from './generator'

export type PlanOwner = Pick<NewBill, 'tenantId' | 'source' | 'sourceId' | 'roomIds' | 'customerId' | 'payer'> & {
  /** Who pays the groups that aren't the customer's. */
  lesseeId?: string
}

const timeOf = (day: string) => parseDate(day)?.getTime() ?? fail('账单日期不正确')

function linesOf({ billDetails }: PlanBill): NewBill['lines'] {
  return billDetails.map(({ feeSubjectId, feeSubjectName, feeDirection, amount, ...own }) => {
    return {
      subjectId: feeSubjectId,
      subjectName: feeSubjectName,
      direction: feeDirection === FeeDirection.pay ? FeeDirection.pay : FeeDirection.receive,
      money: requireAmount(amount, `${feeSubjectName}金额`, { min: 0, max: Number.MAX_SAFE_INTEGER }),
      begin: timeOf(own.beginDate),
      end: timeOf(own.endDate),
    }
  })
}

/** Makes the bills of a plan, with their coupons; those that are marked as paid are settled at once. */
export function addPlannedBills(
  store: Store,
  { lesseeId, ...owner }: PlanOwner,
  { billInfos, paymentMethod }: ConfirmedPlan,
  empId: string,
): Bill[] {
  return billInfos.flatMap(({ name, bills, feeBearer }) =>
    bills.map((planned, index) => {
      const bill = addBill(store, {
        ...owner,
        customerId: (isOfLessee({ feeBearer }) && lesseeId) || owner.customerId,
        name: bills.length > 1 ? `第${index + 1}期${name}` : name,
        begin: timeOf(planned.beginDate),
        end: timeOf(planned.endDate),
        due: timeOf(planned.billDate),
        lines: linesOf(planned),
      })
      if (planned.couponInfo) redeemCoupons(store, bill, planned.couponInfo.couponReceiveIdList)
      settleIfEven(store, bill, empId)
      if (planned.isDealWith && stateOf(store, bill).outstanding !== 0)
        collectBill(store, { billId: bill.id, methodId: paymentMethod || undefined, empId })
      return bill
    }),
  )
}

/** What was paid on these bills for the terms that made them; negative where it was paid out. */
export const paidLinesOf = (store: Store, billIds: readonly string[]): { line: BillLine; paid: Fen }[] =>
  store.bills
    .among(billIds)
    .flatMap(bill => stateOf(store, bill).lines)
    .flatMap(({ line, occurred }) => (line.isAdded ? [] : { line, paid: signed(line.direction, occurred) }))

export const paidOn = (store: Store, billIds: readonly string[]): Fen =>
  sumOf(paidLinesOf(store, billIds), ({ paid }) => paid)

/** Of a reservation's deposit, what these bills have used up by being paid. */
export const earnestUsedBy = (store: Store, billIds: readonly string[]): Fen =>
  sumOf(paidLinesOf(store, billIds), ({ line, paid }) => (isEarnestCredit(line) ? -paid : 0))

/** The bills of former terms give way. What had been added to them is still owed, on a bill of its own. */
export function replacePlannedBills(store: Store, billIds: readonly string[]): void {
  for (const bill of store.bills.among(billIds)) {
    const { lines, isUnderWay } = stateOf(store, bill)
    if (isUnderWay) fail('存在处理中的收付款，请先处理')
    const added = bill.closed ? [] : lines.filter(({ line, open }) => line.isAdded && open)
    dropBill(store, bill)
    bill.isReplaced = true
    // The new bills credit money alone, so a coupon can be used again, unless it has paid what was added.
    if (!lines.some(({ line, coupon }) => line.isAdded && coupon))
      for (const coupon of store.heldCoupons.all()) if (coupon.billId === bill.id) coupon.billId = undefined
    if (!added.length) continue
    const { tenantId, source, sourceId, roomIds, customerId, payer, begin, end, due } = bill
    addBill(store, {
      ...{ tenantId, source, sourceId, roomIds, customerId, payer, begin, end, due },
      name: added[0]!.line.subjectName,
      lines: added.map(({ line, open }) => ({ ...line, money: open, exempt: 0, coupon: 0 })),
    })
  }
}

/** Who marks a bill of the plan as paid needs the right to collect it, or to pay it out. */
export function requireRightToTick(
  context: Context,
  billInfos: readonly { bills: Pick<PlanBill, 'isDealWith'>[] }[],
  direction: FeeDirection = FeeDirection.receive,
): void {
  if (!billsOf(billInfos).some(bill => bill.isDealWith)) return
  if (direction === FeeDirection.receive)
    requireRight(context, 'mk_finance_bill_sk', '您无权限收款，请取消勾选已收付的账单')
  else requireRight(context, 'mk_finance_bill_fk', '您无权限付款，请取消勾选已收付的账单')
}

/** Nobody can change what was paid earlier and counts towards these bills: refuses a plan from before it was paid. */
export function requireCredits(confirmed: PlanGroup[], planned: PlanGroup[]): void {
  const credits = (groups: PlanGroup[]) =>
    billsOf(groups)
      .flatMap(bill => bill.billDetails)
      .flatMap(line => (line.unchangeable && !line.isCarryOver ? [line.amount] : []))
      .join()
  if (credits(confirmed) !== credits(planned)) fail('账单预览后又有收付款，请重新预览账单')
}

/** For those who may not change amounts: refuses a plan that departs from what the terms give. */
export function requireUnchanged(confirmed: PlanGroup[], planned: PlanGroup[]): void {
  const amounts = (groups: PlanGroup[]) =>
    billsOf(groups)
      .map(bill => totalOf(bill.billDetails))
      .join()
  if (amounts(confirmed) !== amounts(planned)) fail('账单金额与合同条款不一致，请重新预览账单')
}
