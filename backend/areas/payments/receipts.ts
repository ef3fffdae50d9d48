// What is done with receipts.
import { AuditScene } from '@/areas/approvals/codes'
import type { ReceiptLine } from '@/areas/bills/api/receipts'
import { ReceiptStatus, ReceiptType } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import type { ReceiptForm, ReceiptItem, ReceiptNotice } from '@/areas/payments/api/receipts'
import { awaitsIssue } from '@/areas/payments/rules/receipts'
import { formatMoney, formatYuan, type Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { auditStatusOf } from '../approvals/state'
import { nameAfter } from '../bills/entering'
import { payMethods } from '../bills/guards'
import { billOfLine } from '../bills/lines'
import type { Bill } from '../bills/model'
import { receiptLines, type Receipt } from '../bills/records'
import { latestOf, validFlows } from '../bills/state'

export const receiptScene = defineScene(AuditScene.receipt)

export const totalOf = ({ lines }: Pick<Receipt, 'lines'>): Fen => sumOf(lines, line => line.money)

/** What has changed hands on a line and isn't on a receipt yet. What was paid out is negative, as all amounts of its line. */
function unreceipted({
  occurredMoney,
  issuedAmount,
  appliedAmount,
  availableAmount,
}: Pick<ReceiptLine, 'occurredMoney' | 'issuedAmount' | 'appliedAmount' | 'availableAmount'>): Fen {
  const sign = availableAmount < 0 ? -1 : 1
  return sign * Math.min(Math.max(sign * (occurredMoney - issuedAmount - appliedAmount), 0), sign * availableAmount)
}

/** A bill's line as a receipt can take it. What `own` has on it already is free for that receipt. */
export function itemOf(store: Store, bill: Bill, lineId: string, own?: Receipt): ReceiptItem | undefined {
  const line = receiptLines(store, bill, { except: own }).find(({ billDetailId }) => billDetailId === lineId)
  if (!line) return undefined
  const { billDetailId: id, issuedAmount: _issued, appliedAmount: _applied, ...figures } = line
  const flow = latestOf(
    validFlows(store, bill).filter(({ parts }) => parts.some(part => part.lineId === lineId && part.money)),
  )
  return {
    ...figures,
    id,
    defaultAmount: unreceipted(line),
    paymentMethodName: payMethods.find(method => method.id === flow?.methodId)?.name,
    practicalTime: flow?.practicalTime,
  }
}

export function billWithLine(store: Store, tenantId: string, lineId: string): Bill {
  const bill = billOfLine(store, lineId)
  if (bill?.tenantId !== tenantId) fail('费用明细不存在')
  return bill.closed === 'void' ? fail('账单已作废，不可开收据') : bill
}

type SentItem = Pick<ReceiptItem, 'id' | 'issueMoney' | 'measurementInfo'>

function contentOf(store: Store, tenantId: string, form: ReceiptForm, items: SentItem[] = [], own?: Receipt) {
  let isPreIssued = false
  const lines = items.map(({ id, issueMoney, measurementInfo }) => {
    const bill = billWithLine(store, tenantId, id)
    const { feeSubjectName: subjectName, availableAmount, defaultAmount = 0 } = itemOf(store, bill, id, own)!
    const money = requireAmount(issueMoney, `${subjectName}金额`, {
      min: Math.min(availableAmount, 0),
      max: Math.max(availableAmount, 0),
    })
    isPreIssued ||= Math.abs(money) > Math.abs(defaultAmount)
    return { billId: bill.id, lineId: id, subjectName, money, measurementInfo }
  })
  if (!totalOf({ lines })) fail('开具金额合计不能为0')
  const { customerName, customerPhone, fullAddress, comment, isSmsNotify, isEmailNotify, notifyPhone, notifyEmail } =
    form
  return {
    lines,
    isPreIssued,
    type: form.receiptType === ReceiptType.paper ? ReceiptType.paper : ReceiptType.electronic,
    customer: { customerName, customerPhone, fullAddress },
    notice: { isSmsNotify, isEmailNotify, notifyPhone, notifyEmail },
    comment,
  }
}

export function applyForReceipt(store: Store, by: Employee, form: ReceiptForm, items: SentItem[]): Receipt {
  const receipt = store.receipts.add({
    ...contentOf(store, by.tenantId, form, items),
    id: store.newId(),
    tenantId: by.tenantId,
    status: ReceiptStatus.pending,
    empId: by.empId,
    createTime: store.now(),
  })
  const lines = [
    `客户：${form.customerName}`,
    `费用：${nameAfter(receipt.lines)}`,
    `开具金额：${formatMoney(totalOf(receipt), { unit: true })}`,
  ]
  submitForApproval(store, receiptScene, { by, bizId: receipt.id, lines })
  return receipt
}

export function requireAwaitingIssue(store: Store, { id, status }: Receipt): void {
  if (!awaitsIssue({ status, auditStatus: auditStatusOf(store, id) })) fail('收据已处理或尚未审批通过')
}

function tellCustomer(store: Store, receipt: Receipt, notice: ReceiptNotice, what: string): void {
  const text = `您的收据${receipt.id}（${formatYuan(totalOf(receipt))}）${what}`
  if (notice.isSmsNotify) store.send({ to: notice.notifyPhone || fail('请输入通知：手机号码'), text })
  if (notice.isEmailNotify) store.send({ to: notice.notifyEmail || fail('请输入通知：电子邮箱'), text })
}

export function issue(store: Store, receipt: Receipt, empId: string, form: ReceiptForm, items: SentItem[]): void {
  requireAwaitingIssue(store, receipt)
  if (items.some(({ id }) => !receipt.lines.some(({ lineId }) => lineId === id))) fail('费用明细不属于该收据')
  const content = contentOf(store, receipt.tenantId, form, items, receipt)
  store.receipts.change(receipt, { ...content, status: ReceiptStatus.issued, issued: { empId, time: store.now() } })
  if (receipt.type === ReceiptType.electronic) tellCustomer(store, receipt, form, '已开具')
}

export function voidReceipt(store: Store, receipt: Receipt, reason: string, notice: ReceiptNotice): void {
  if (receipt.status !== ReceiptStatus.issued) fail('只有已开具的收据可以作废')
  Object.assign(receipt, { status: ReceiptStatus.void, reason })
  tellCustomer(store, receipt, notice, `已作废：${reason}`)
}
