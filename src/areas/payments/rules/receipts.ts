import { AuditStatus } from '@/areas/approvals/codes'
import { isFree, leadingApprovalEntries, isRefused, type ApprovalOperation } from '@/areas/approvals/rules/audit'
import type { ReceiptLine } from '@/areas/bills/api/receipts'
import { ReceiptStatus, ReceiptType, receiptTypeNames } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import type { FormRule } from '@/components/form/useForm'
import type { StateLooks } from '@/core/codes'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import type { Fen } from '@/core/money'
import { isGoodPhone } from '@/core/phone'
import type { ReceiptItem, ReceiptNotice, ReceiptRecord } from '../api/receipts'

const { pending, issued, refused } = ReceiptStatus

/** A bill's line, with what can be receipted of it. */
export type ChosenLine = Pick<ReceiptLine, 'billDetailId' | 'availableAmount'>

/** A bill's own list of receipts has shorter words for them. */
export const receiptLooks: StateLooks<ReceiptStatus> = {
  [pending]: { text: '待处理', tone: 'due' },
  [issued]: { text: '已开收据', tone: 'let' },
  [refused]: { text: '已拒绝', tone: 'overdue' },
  [ReceiptStatus.void]: { text: '已作废', tone: 'off' },
}

/** How its approval stands, in the words of whoever decides on it. */
export const receiptAuditNames: Record<AuditStatus, string> = {
  [AuditStatus.none]: '未发起',
  [AuditStatus.running]: '待审批',
  [AuditStatus.rejected]: '已驳回',
  [AuditStatus.withdrawn]: '已撤销',
  [AuditStatus.passed]: '已通过',
}

/** What a line puts on the receipt. */
export const issuedAmount = ({ issueMoney, availableAmount }: ReceiptItem): Fen => (issueMoney ?? availableAmount) || 0
/**
 * What a receipt is proposed over: what has come in and isn't on one yet, of a single payment no more than that. In
 * advance, over everything, only where that is nothing for all lines.
 */
export function proposedAmount(items: readonly ReceiptItem[], chosen: readonly ChosenLine[] = []) {
  const isInAdvance = !items.some(item => item.defaultAmount)
  return ({ id, defaultAmount = 0, availableAmount }: ReceiptItem): Fen => {
    const money = isInAdvance ? availableAmount : defaultAmount
    const most = chosen.find(line => line.billDetailId === id)?.availableAmount ?? money
    return Math.abs(most) < Math.abs(money) ? most : money
  }
}

/** Lists may tell it without the lines, and approvals may tell lines without it. */
export function receiptTotal({
  totalMoney,
  receiptDetailList: lines,
}: Pick<ReceiptRecord, 'totalMoney' | 'receiptDetailList'>): Fen | undefined {
  const isTold = lines.some(line => 'issueMoney' in line || 'availableAmount' in line)
  return isTold ? sumOf(lines, issuedAmount) : totalMoney
}

/** Whether it has ever been handed out. */
export const isIssued = ({ status }: Pick<ReceiptRecord, 'status'>) => isOneOf(status, issued, ReceiptStatus.void)

export type Receipt = Pick<ReceiptRecord, 'status' | 'auditStatus'> & Partial<ReceiptRecord>
export type ReceiptOperation = 'goIssue' | 'goDisagreeIssue' | 'preViewBill' | 'goInvalidReceipt' | 'deleteIssue'

export const awaitsIssue = (receipt: Receipt) => receipt.status === pending && isFree(receipt)
export const isRemovable = (receipt: Receipt) =>
  isOneOf(receipt.status, refused, ReceiptStatus.void) || isRefused(receipt)

const entries: readonly MenuEntry<Receipt, ReceiptOperation>[] = [
  {
    type: 'goIssue',
    name: '确认开具',
    icon: 'file-check',
    sort: 11,
    marks: ['mk_finance_receipt_sjgl_qrkj'],
    when: awaitsIssue,
  },
  {
    type: 'goDisagreeIssue',
    name: '拒绝开具',
    icon: 'file-x',
    sort: 12,
    marks: ['mk_finance_receipt_sjgl_jjkj'],
    when: awaitsIssue,
  },
  {
    type: 'preViewBill',
    name: '所属账单',
    icon: 'receipt-text',
    sort: 13,
    marks: ['mk_finance_bill_czkk'],
    when: one => !!one.billInfoList?.length,
  },
  {
    type: 'goInvalidReceipt',
    name: '作废收据',
    icon: 'ban',
    sort: 14,
    marks: ['mk_finance_receipt_sjgl_zf'],
    when: one => one.status === issued,
  },
  {
    type: 'deleteIssue',
    name: '删除收据',
    icon: 'trash-2',
    sort: 15,
    marks: ['mk_finance_receipt_sjgl_sc'],
    when: isRemovable,
  },
]

export function receiptOperations(
  receipt: Receipt,
  marks: HeldMarks,
): OperationItem<ReceiptOperation | ApprovalOperation>[] {
  if (receipt.isDelete === 1) return []
  return [...buildMenu(leadingApprovalEntries, receipt, marks), ...buildMenu(entries, receipt, marks)]
}

export const RECEIPT_MODULE = 'finance.receipt'
export const receiptFieldDefaults = {
  receiptType: { default: 1, receiptValue1: { checked: 1 }, receiptValue2: { checked: 1 } },
}

/** The settings count the types the other way round: their first is the electronic one. */
export function receiptTypesOf({ receiptType: setting }: typeof receiptFieldDefaults) {
  const offered = [
    ...(setting.receiptValue2.checked === 1 ? [ReceiptType.paper] : []),
    ...(setting.receiptValue1.checked === 1 ? [ReceiptType.electronic] : []),
  ]
  return {
    options: offered.map(id => ({ id, name: receiptTypeNames[id] })),
    usual: Number(setting.default) === 1 ? ReceiptType.electronic : ReceiptType.paper,
  }
}

const EMAIL = /^[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}$/i

/** What is filled in must be right, also while its notice is off. */
export const noticeRules: FormRule<ReceiptNotice>[] = [
  { field: 'notifyPhone', message: '请输入通知：手机号码!', when: one => !!one.isSmsNotify },
  {
    field: 'notifyPhone',
    message: '通知：手机号码格式不正确!',
    test: one => !one.notifyPhone || isGoodPhone(one.notifyPhone),
  },
  { field: 'notifyEmail', message: '请输入通知：电子邮箱!', when: one => !!one.isEmailNotify },
  {
    field: 'notifyEmail',
    message: '电子邮箱格式不正确!',
    test: one => !one.notifyEmail || EMAIL.test(one.notifyEmail),
  },
]

const DIGITS = '零壹贰叁肆伍陆柒捌玖'
const places = ['', '拾', '佰', '仟']
const groupUnits = ['', '万', '亿', '兆']

function groupInCapitals(group: number): string {
  const digits = [...String(group)].map(Number)
  const text = digits.map((digit, index) => DIGITS[digit] + (digit ? places[digits.length - 1 - index]! : '')).join('')
  return text.replace(/零+/g, '零').replace(/零$/, '')
}

/** An amount in the numerals that can't be altered: 10,203.05 is "壹万零贰佰零叁元伍分". */
export function toChineseCapitalAmount(amount: Fen): string {
  const fen = Math.max(Math.round(amount) || 0, 0)
  const yuan = Math.floor(fen / 100)
  let whole = ''
  let hasGap = false
  for (let index = groupUnits.length - 1; index >= 0; index--) {
    const group = Math.floor(yuan / 10_000 ** index) % 10_000
    if (group) whole += (whole && (hasGap || group < 1000) ? '零' : '') + groupInCapitals(group) + groupUnits[index]
    hasGap = !group
  }
  const part = (digit: number, unit: string) => (digit ? DIGITS[digit] + unit : '')
  return `${whole || '零'}元${part(Math.floor(fen / 10) % 10, '角') + part(fen % 10, '分') || '整'}`
}
