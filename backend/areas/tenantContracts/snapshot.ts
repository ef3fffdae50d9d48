/*
 * Turns stored bills into the plain record that is kept of them. Bills and flows are two lists in
 * the same order, so `flows[index]` belongs to the bill at hand, and only the first valid flow of
 * a bill is looked at.
 */
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { BillSnapshot, SnapshotBill } from '@/areas/tenantContracts/api/afterQuit'
import { formatDate } from '@/core/date'
import type { Store } from '../../store'
import { validFlows } from '../bills/state'

/** A copy of bills that have just been made, which later changes and payments leave alone. */
export function snapshotOf(store: Store, billIds: readonly string[]): BillSnapshot['actualContractBill'] {
  const planned = store.bills.among(billIds)
  const flows = planned.map(bill => validFlows(store, bill)[0])
  const bills = planned.map(({ name, begin, end, due, lines }, index): SnapshotBill => {
    const days = { beginDate: formatDate(begin), endDate: formatDate(end) }
    // Lines that net to -3000 keep the minus here and give a `feeDirection` of 2; a net of zero
    // counts as 1.
    const totalAmount = sumOf(lines, line => signed(line.direction, line.money))
    return {
      ...{ ...days, totalAmount, num: index + 1, anotherName: name, billDate: formatDate(due) },
      feeDirection: totalAmount < 0 ? 2 : 1,
      isDealWith: flows[index] ? 1 : 0,
      couponInfo: { deductionAmount: sumOf(lines, line => line.coupon) },
      billDetails: lines.map(line => ({
        ...{ ...days, payDate: formatDate(due) },
        ...{ feeSubjectName: line.subjectName, feeDirection: line.direction, amount: line.money },
        occurredMoney: flows[index]?.parts.find(({ lineId }) => lineId === line.id)?.money,
      })),
    }
  })
  // Without bills the list stays empty, with no group in it. The payment method is that of the
  // first bill that has a flow.
  return {
    addBillInfoList: bills.length ? [{ name: '合同账单', bills }] : [],
    paymentMethod: flows.find(Boolean)?.methodId,
  }
}
