import { AuditStatus } from '@/areas/approvals/codes'
import { listMergeableBills } from '@/areas/bills/api/merging'
import { BillStatus } from '@/areas/bills/codes'
import { today } from '../../clock'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { auditStatusOf } from '../approvals/state'
import { lineOn, stateOf, touch, type NewBill } from './bills'
import { isRefusedEntry } from './guards'
import type { Bill } from './model'
import { isDepositLine } from './totals'

export function isMergeable(store: Store, bill: Bill): boolean {
  const { status, isUnderWay } = stateOf(store, bill)
  const isUnapproved = auditStatusOf(store, bill.id) === AuditStatus.running || isRefusedEntry(store, bill)
  return status === BillStatus.unsettled && !isUnderWay && !bill.isLocked && !isUnapproved
}

/**
 * The next bill of this payer, as long as nothing has happened to it. A meter's own takes no further lines: it is voided
 * with its cause, or a recharge waits for it. Nor does a deposit's, which is named after that alone.
 */
export const nextBillOf = (store: Store, { sourceId, customerId }: Pick<Bill, 'sourceId' | 'customerId'>) =>
  store.bills
    .by('source', sourceId)
    .filter(bill => bill.customerId === customerId && bill.cause?.kind !== 'meter' && !bill.lines.every(isDepositLine))
    .filter(bill => bill.due >= today(store) && isMergeable(store, bill) && !stateOf(store, bill).occurred)
    .toSorted((one, other) => one.due - other.due)[0]

/** Adds lines to an open bill of the record. */
export function mergeLines(store: Store, sourceId: string, billId: string | undefined, lines: NewBill['lines']): Bill {
  const bill = store.bills.by('source', sourceId).find(({ id }) => id === billId) ?? fail('请选择合并账单')
  if (!isMergeable(store, bill)) fail('该账单已结算、已锁定或正在支付，不可合并')
  bill.lines.push(...lines.map(line => lineOn(bill, store.newId(), { ...line, isAdded: true })))
  touch(store, bill)
  return bill
}

export const mergingHandlers = [
  answer(listMergeableBills, ({ bizId }, { store, me }) =>
    store.bills
      .by('source', bizId)
      .filter(bill => bill.tenantId === me.enterprise.tenantId && isMergeable(store, bill))
      .map(({ id, name, begin, end, due, comment }) => ({
        id,
        billName: name,
        beginTime: begin,
        endTime: end,
        predictTime: due,
        comment,
      })),
  ),
]
