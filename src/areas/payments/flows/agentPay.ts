// What is done with agent payments. The caller reads them anew afterwards.
import { askReason, confirm } from '@/components/overlay/dialogs'
import { pick } from '@/core/copy'
import { open } from '@/core/navigation'
import type { Envelope } from '@/core/request'
import {
  batchCancelAgentPay,
  cancelAgentPay,
  cancelPay,
  deleteAgentPay,
  invitePayee,
  listPendingAgentPay,
  viewAgentPay,
  type AgentPayRecord,
} from '../api/agentPay'
import { AgentPayStatus } from '../codes'
import type { AgentPayDesk, AgentPayOperation } from '../rules/agentPay'
import { sending } from './sending'

/**
 * What `viewPayment` takes from the list over the record's own values; a field left out here would
 * keep an empty text from the record.
 */
const walletFields = [
  'walletAccountId',
  'walletAccountAlias',
  'walletOwnerName',
  'walletOwnerPhone',
  'walletPlatform',
] as const

/** One payment with its wallet, which for some the list alone knows. */
export async function viewPayment(id: string): Promise<Envelope<AgentPayRecord>> {
  const reply = await viewAgentPay({ id })
  const payment = reply.data
  // Only a pending payment without a wallet id costs a second call. A reply without data ends here
  // as well, since an undefined status isn't `pending`.
  if (payment?.status !== AgentPayStatus.pending || payment.walletAccountId) return reply
  const groups = (await listPendingAgentPay({ id }, { silent: true })).data ?? []
  const listed = groups.flatMap(({ agentPayList }) => agentPayList).find(one => one.id === id)
  // Later spreads win, so the wallet comes last: with `walletAccountId` '' in the record and 'w1'
  // in the list, `...payment` leaves '' and the picked fields put 'w1' back. Where the list
  // doesn't have the payment, the record's values stand.
  return { ...reply, data: { ...listed, ...payment, ...(listed && pick(listed, walletFields)) } }
}

/** True once they are paid, or on their way. */
export function payAgentPayments(payments: AgentPayRecord[], desk: AgentPayDesk) {
  if (desk === 'online') return open('pages/onlinePayment/payment', {}, payments)
  // Outside the online desk the page depends on the count: two payments open `payListConfirm`, one
  // opens `payConfirm`.
  return open(payments.length > 1 ? 'pages/paymentBill/payListConfirm' : 'pages/paymentBill/payConfirm', {}, payments)
}

export function cancelAgentPayments(payments: readonly AgentPayRecord[]) {
  const idList = payments.map(({ id }) => id)
  // Decides both the wording and the endpoint: one payment is cancelled by its `id`, several
  // together by `idList`.
  const isOne = idList.length === 1
  return askReason({
    title: `确定取消${isOne ? '该笔' : `这${idList.length}笔`}付款吗？`,
    tips: '取消后不再从钱包付款，可另行处理',
    danger: '取消付款',
    cancelText: '暂不取消',
    recordId: idList.join(),
    input: { placeholder: '请输入取消原因' },
    submit: sending(reason =>
      isOne ? cancelAgentPay({ id: idList[0]!, reason }) : batchCancelAgentPay({ idList, reason }),
    ),
  })
}

/**
 * Keyed by the whole of `AgentPayOperation`, so an operation added there fails to compile until it
 * has an action here.
 */
export const agentPayActions: Record<
  AgentPayOperation,
  (payment: AgentPayRecord, desk: AgentPayDesk) => Promise<unknown>
> = {
  pay: (payment, desk) => payAgentPayments([payment], desk),
  cancel: payment => cancelAgentPayments([payment]),
  rebind: payment => open('pages/paymentBill/changeCard', { id: payment.id }, payment),
  unlock: ({ id }) =>
    confirm({
      title: '确定要解锁当前「付款中」的账单吗？',
      tips: '解锁后当前账单可以重新支付，请仔细核实账单数据是否正处于付款流程后再操作解锁，避免账单被重复支付',
      submit: sending(() => cancelPay({ str: id }), '解锁成功!'),
    }),
  invite: ({ id, payeeName = '收款方' }, desk) =>
    confirm({
      title: `确定要给 「${payeeName}」 发送收款确认信息吗？`,
      tips: '发送短信后，用户可在手机端直接确认收款信息',
      submit: sending(() => invitePayee({ id }), desk === 'online' ? '短信发送成功!' : '邀请成功'),
    }),
  // A missing name or phone is dropped before joining, so that no stray dash is left in the title.
  delete: ({ id, payeeName, payeePhone }, desk) =>
    confirm({
      title: `确定要删除 「${[payeeName, payeePhone].filter(Boolean).join('-')}」 的信息吗？`,
      tips: '删除后将不可恢复',
      danger: '删除',
      submit: sending(() => deleteAgentPay({ id }), desk === 'online' ? '删除成功!' : undefined),
    }),
}
