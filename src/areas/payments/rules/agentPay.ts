/*
 * Decides which operations a payment offers and what several payments come to. Small tests on
 * status, holding and platform feed menu entries that both desks share; `menus` sets their order
 * and adds conditions, and `agentPayOperations` picks a list and gives it to `buildMenu` with the
 * user's marks. The totals are worked out apart from this, from amounts and fees alone.
 */
import { isFree } from '@/areas/approvals/rules/audit'
import { sumOf } from '@/areas/bills/rules/amounts'
import { Platform } from '@/areas/wallet/codes'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import type { Fen } from '@/core/money'
import type { AgentPayRecord } from '../api/agentPay'
import { AgentPayStatus, FeePayer, PaymentMode, PaymentScene } from '../codes'

/** The two sets of screens over the same payments: "代付管理" and "线上代付". */
export type AgentPayDesk = 'managing' | 'online'

/**
 * Only the status is required. A field that is missing equals none of the values compared below,
 * so the payment counts as not held, not deleted and not open to rebinding.
 */
export type AgentPay = Pick<AgentPayRecord, 'status'> & Partial<AgentPayRecord>

const { unconfirmed, pending, inPayment, failed, invalid } = AgentPayStatus

const isHeld = ({ sceneStatus }: AgentPay) => sceneStatus === PaymentScene.held
const isPayeesChoice = ({ paymentMode }: AgentPay) => paymentMode === PaymentMode.confirmedByPayee

/** No money has left for it, or that has come back. */
export const isUnpaid = ({ status }: AgentPay) => isOneOf(status, unconfirmed, pending, failed)

/** 易宝支付 pays without waiting for the payee's confirmation. */
export const isDue = ({ status, walletPlatform }: AgentPay) =>
  isOneOf(status, pending, failed) || (status === unconfirmed && walletPlatform === Platform.yeepay)

/**
 * Narrower than `isDue`: an unconfirmed payment never fits, whatever its platform, and neither
 * does one that is held or not free.
 */
export const fitsBatch = (payment: AgentPay) =>
  isOneOf(payment.status, pending, failed) && !isHeld(payment) && isFree(payment)

/** "工商银行 尾号1234", as far as it is known. */
export const accountText = ({ bankCardNo = '' }: AgentPay, owner = ''): string =>
  [owner, bankCardNo && `尾号${bankCardNo.slice(-4)}`].filter(Boolean).join(' ')

export type AgentPayOperation = 'pay' | 'cancel' | 'unlock' | 'delete' | 'invite' | 'rebind'
/**
 * `sort` is left out because it comes from the entry's place in a desk's list.
 */
type Entry = Omit<MenuEntry<AgentPay, AgentPayOperation>, 'sort'>

/**
 * Has no `when` of its own, as the desks differ in when they offer payment; each adds its
 * condition in `menus`.
 */
const pay: Entry = {
  type: 'pay',
  name: ({ status }) => (status === failed ? '重新付款' : '付款'),
  icon: 'banknote',
  marks: ['mk_finance_payee_manage_pay'],
}
const cancel: Entry = {
  type: 'cancel',
  name: '取消付款',
  icon: 'ban',
  marks: ['mk_finance_payee_manage_repay'],
  when: isUnpaid,
}
const invite: Entry = {
  type: 'invite',
  name: '邀请客户确认收款信息',
  icon: 'send',
  marks: ['mk_finance_payee_manage_yqqr'],
}
const remove: Entry = {
  type: 'delete',
  name: '删除',
  icon: 'trash-2',
  marks: ['mk_finance_payee_manage_delete'],
  when: ({ status }) => status === invalid,
}
const rebind: Entry = {
  type: 'rebind',
  name: '重新绑卡',
  icon: 'credit-card',
  marks: ['mk_finance_payee_manage_change_card'],
  // Needs all three: the payment is under way, the flag is exactly 1, and the payee confirms the
  // payment mode.
  when: one => one.status === inPayment && one.isAllowRebindBankCard === 1 && isPayeesChoice(one),
}

/**
 * The order within each list is the order of the menu. Online, payment and unlocking exclude each
 * other through `isHeld`; unlocking is copied from `pay` and so asks for the same mark.
 */
const menus: Record<AgentPayDesk, Entry[]> = {
  managing: [
    { ...invite, when: one => one.status === unconfirmed && isPayeesChoice(one) },
    // Whoever began to pay and left may begin again; the back end refuses everybody else meanwhile.
    { ...pay, when: ({ status }) => isOneOf(status, pending, failed) },
    rebind,
    cancel,
    remove,
  ],
  online: [
    { ...pay, when: one => isDue(one) && !isHeld(one) && one.isGetWalletPayAuth === 1 },
    cancel,
    { ...pay, type: 'unlock', name: '解锁', icon: 'lock-open', when: one => isHeld(one) && one.status !== invalid },
    remove,
    { ...invite, when: one => one.status === unconfirmed },
  ],
}

export function agentPayOperations(payment: AgentPay, marks: HeldMarks, desk: AgentPayDesk) {
  if (payment.isDelete === 1) return []
  // While a payment isn't free, the managing desk keeps only deletion, which still requires the
  // status `invalid`, and the online desk offers nothing.
  const entries = isFree(payment) ? menus[desk] : desk === 'managing' ? [remove] : []
  return buildMenu(
    entries.map((entry, sort) => ({ ...entry, sort })),
    payment,
    marks,
  )
}

type Amounts = Pick<
  AgentPayRecord,
  'amount' | 'handlingFee' | 'handlingFeeBearer' | 'payeeHandlingFee' | 'payeeServiceFee'
>

/** What payments come to together; `actual` is what leaves the wallet. */
export function agentPayTotals(
  payments: readonly Amounts[],
): Record<'amount' | 'fee' | 'ownFee' | 'deducted' | 'actual', Fen> {
  // With an amount of 10000, a fee of 200 borne by the company, and 100 and 50 taken from the
  // payee, `ownFee` is 200, `deducted` is 150 and `actual` is 10000 - 150 + 200 = 10050.
  const amount = sumOf(payments, one => one.amount)
  const fee = sumOf(payments, one => one.handlingFee)
  // Counts a fee only where the company bears it, while `fee` adds up all of them.
  const ownFee = sumOf(payments, one => (one.handlingFeeBearer === FeePayer.company ? one.handlingFee : 0))
  const deducted = sumOf(payments, one => (one.payeeServiceFee ?? 0) + (one.payeeHandlingFee ?? 0))
  return { amount, fee, ownFee, deducted, actual: amount - deducted + fee }
}

/**
 * Each tab pairs a status with the name of the field that holds its count. Unconfirmed payments
 * have no tab here.
 */
export const agentPayTabs = [
  { status: pending, count: 'pendingQuantity' },
  { status: inPayment, count: 'inPaymentQuantity' },
  { status: AgentPayStatus.paid, count: 'paidQuantity' },
  { status: failed, count: 'failQuantity' },
  { status: invalid, count: 'invalidQuantity' },
] as const
