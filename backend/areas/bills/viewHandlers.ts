import { billAuditView, bizView, getBillDetail } from '@/areas/bills/api/bills'
import { getBillFlowDetail, simpleView } from '@/areas/bills/api/flows'
import { requireRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { takesPart } from '../approvals/state'
import { marksToRead, recordMarks } from './guards'
import type { Bill } from './model'
import { toBillRecord, toFlowRecord } from './views'

/** Whoever takes part in the approval of a bill or of one of its flows may read it without the right. */
export function billToRead(context: Context, id: string | undefined): Bill {
  const { store } = context
  const bill = ownRecord(context, store.bills.known(id), '账单不存在')
  const isInvolved = [bill, ...store.billFlows.by('bill', bill.id)].some(record => takesPart(context, record.id))
  if (!isInvolved) requireRight(context, marksToRead(bill.source))
  return bill
}

function viewFlow({ id }: { id: string }, context: Context) {
  const flow = ownRecord(context, context.store.billFlows.get(id), '流水不存在')
  if (!takesPart(context, id)) requireRight(context, [...recordMarks, 'mk_finance_bill_flow_ck'])
  return toFlowRecord(context, flow)
}

export const viewHandlers = [
  answer(getBillDetail, ({ id }, context) => toBillRecord(context, billToRead(context, id))),
  answer(billAuditView, ({ id }, context) => toBillRecord(context, billToRead(context, id))),
  answer(bizView, ({ id }, context) => toBillRecord(context, billToRead(context, id))),
  answer(getBillFlowDetail, viewFlow),
  answer(simpleView, viewFlow),
]
