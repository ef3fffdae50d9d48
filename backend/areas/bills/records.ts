// What is written down about a bill: notes, its log and its receipts.
import {
  addBillNote,
  listBillNotes,
  listBillOperationLog,
  removeBillNote,
  type BillNote,
} from '@/areas/bills/api/operations'
import {
  listBillReceipts,
  listReceiptLines,
  listReceiptLinesForFlag,
  type ReceiptLine,
} from '@/areas/bills/api/receipts'
import { isRefused } from '@/areas/approvals/rules/audit'
import { NoteType, ReceiptStatus, type ReceiptType } from '@/areas/bills/codes'
import { directionWord, signed, sumOf } from '@/areas/bills/rules/amounts'
import type { ReceiptForm, ReceiptNotice } from '@/areas/payments/api/receipts'
import { formatYuan, type Fen } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { page } from '../../queries'
import type { Store } from '../../store'
import { auditStatusOf } from '../approvals/state'
import { followUpsOf, removeOwnFollowUp, writeFollowUp } from '../followUps/actions'
import { staffOf } from '../houses/staff'
import { findBill, payMethods } from './guards'
import type { Bill, BillEvent, Flow } from './model'
import { amountsOf, stateOf } from './state'
import { billToRead } from './viewHandlers'

declare module '../followUps/actions' {
  interface FollowUpExtras {
    billNote: Pick<BillNote, 'type' | 'lockType' | 'lockReason'>
  }
}

/** It stands with the bills, as their lines can't be receipted twice; the payments' area issues it. */
export interface Receipt {
  id: string
  tenantId: string
  lines: { billId: string; lineId: string; subjectName: string; money: Fen; measurementInfo?: string }[]
  status: ReceiptStatus
  type: ReceiptType
  /** It is issued before the money has come. */
  isPreIssued: boolean
  customer: Pick<ReceiptForm, 'customerName' | 'customerPhone' | 'fullAddress'>
  notice: ReceiptNotice
  comment?: string
  empId: string
  createTime: number
  issued?: { empId: string; time: number }
  /** Why it was refused or voided. */
  reason?: string
  isDeleted?: boolean
}

function eventOfFlow(flow: Flow): BillEvent & { fileIds?: string[] } {
  const { money, exempt } = amountsOf(flow)
  const said = (prefix: string, amount: Fen) =>
    amount ? [`${prefix}${directionWord(amount)}${formatYuan(Math.abs(amount))}`] : []
  const method = money ? payMethods.find(({ id }) => id === flow.methodId)?.name : ''
  return {
    time: flow.createTime,
    empId: flow.empId,
    action: money || !exempt ? `${directionWord(money)}款` : `免${directionWord(exempt)}`,
    content: [...said('实', money), ...said('免', exempt), method, flow.note].filter(Boolean).join('，'),
    fileIds: flow.voucherIds,
  }
}

function logOf(store: Store, bill: Bill) {
  const made = { time: bill.createTime, empId: bill.empId ?? '', action: '创建账单', content: bill.number }
  const urges = bill.urges.map(({ time, empId }) => ({ time, empId, action: '催收', content: '' }))
  const flows = store.billFlows.by('bill', bill.id).map(eventOfFlow)
  const events: ReturnType<typeof eventOfFlow>[] = [made, ...flows, ...urges, ...bill.events]
  return events
    .sort((one, other) => one.time - other.time)
    .map((event, index) => ({ ...event, id: String(index) }))
    .reverse()
}

const receiptsOf = (store: Store, { id }: Bill) => store.receipts.by('bill', id).filter(receipt => !receipt.isDeleted)

/**
 * A line can be receipted before it is paid, but never for more than it asks. `most` caps it at what one flow brought.
 * The amounts of what is paid out are negative.
 */
export function receiptLines(
  store: Store,
  bill: Bill,
  { most = Infinity, except }: { most?: Fen; except?: Receipt } = {},
): ReceiptLine[] {
  const receipts = receiptsOf(store, bill).filter(
    receipt => receipt !== except && !isRefused({ auditStatus: auditStatusOf(store, receipt.id) }),
  )
  return stateOf(store, bill).lines.map(({ line, occurred, exempt, coupon }) => {
    const [issuedAmount = 0, appliedAmount = 0] = [ReceiptStatus.issued, ReceiptStatus.pending].map(status =>
      sumOf(
        receipts.flatMap(receipt => (receipt.status === status ? receipt.lines : [])),
        ({ lineId, money }) => (lineId === line.id ? Math.abs(money) : 0),
      ),
    )
    const free = Math.max(line.money - exempt - coupon - issuedAmount - appliedAmount, 0)
    return {
      billDetailId: line.id,
      feeSubjectName: line.subjectName,
      originalMoney: signed(line.direction, line.money),
      occurredMoney: signed(line.direction, occurred),
      issuedAmount: signed(line.direction, issuedAmount),
      appliedAmount: signed(line.direction, appliedAmount),
      availableAmount: signed(line.direction, Math.min(free, most)),
      beginTime: line.begin,
      endTime: line.end,
    }
  })
}

function linesOfFlow(context: Context, id: string): ReceiptLine[] {
  const { parts } = ownRecord(context, context.store.billFlows.get(id), '流水不存在')
  return parts.flatMap(({ billId, lineId, money }) =>
    receiptLines(context.store, findBill(context, billId), { most: money }).filter(
      line => line.billDetailId === lineId,
    ),
  )
}

export const recordHandlers = [
  answer(listBillNotes, ({ billId, type, ...query }, context) => {
    const notes = followUpsOf(context.store, 'bill', billToRead(context, billId).id).map(
      ({ billNote, ...note }): BillNote => ({ ...note, type: NoteType.followUp, ...billNote }),
    )
    return page(
      notes.filter(note => !type || note.type === type),
      query,
    )
  }),
  answer(addBillNote, ({ id, content, picIdList: fileIds }, context) => {
    requireRight(context, 'mk_finance_bill_gjjl')
    writeFollowUp(context, { family: 'bill', bizId: findBill(context, id).id, content, fileIds })
  }),
  answer(removeBillNote, ({ id }, context) => removeOwnFollowUp(context, 'bill', id, () => 'mk_finance_bill_scgjjl')),

  answer(listBillOperationLog, ({ billId, ...query }, context) => {
    const { store } = context
    const entries = logOf(store, billToRead(context, billId)).map(({ id, time, empId, action, content, fileIds }) => ({
      id,
      operatorTime: time,
      operatorName: staffOf(store, empId).name || '系统',
      operatorFunctionName: action,
      content,
      picList: filesByIds(store, fileIds),
    }))
    return page(entries, query)
  }),

  answer(listBillReceipts, ({ id }, context) =>
    receiptsOf(context.store, billToRead(context, id)).map(receipt => ({
      id: receipt.id,
      feeSubjectName: [...new Set(receipt.lines.map(line => line.subjectName))].join('、'),
      isPreIssueName: receipt.isPreIssued ? '预开' : undefined,
      status: receipt.status,
      receiptType: receipt.type,
      auditStatus: auditStatusOf(context.store, receipt.id),
      applyTime: receipt.createTime,
      totalMoney: sumOf(receipt.lines, line => line.money),
    })),
  ),
  answer(listReceiptLines, ({ idList }, context) => {
    requireRight(context, 'mk_finance_bill_ksj')
    return { billDetailList: idList.flatMap(id => receiptLines(context.store, findBill(context, id))) }
  }),
  answer(listReceiptLinesForFlag, ({ idList }, context) => {
    requireRight(context, 'mk_finance_bill_flow_ksj')
    return { billDetailList: idList.flatMap(id => linesOfFlow(context, id)) }
  }),
]
