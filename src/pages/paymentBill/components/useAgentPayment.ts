/*
 * Makes the plan by which payments of one wallet are confirmed, sent, released and reported. The
 * employee's rights are loaded first and feed the plan's getters, so payer, scan and provider
 * change once they arrive. `apply` learns the batch number, which later attempts on the online
 * desk, `release` and `onEnd` share. After the end each payment is read again, because success at
 * the wallet doesn't prove that the money arrived.
 */
import {
  applyAgentPayToPay,
  registerAgentPayScan,
  viewAgentPay,
  type AgentPayRecord,
} from '@/areas/payments/api/agentPay'
import { AgentPayStatus } from '@/areas/payments/codes'
import { keepHeld, releaseBatch, releasePayments } from '@/areas/payments/flows/releases'
import { agentPayTotals, type AgentPayDesk } from '@/areas/payments/rules/agentPay'
import { getWalletOperationAuth, type WalletAuthInfo } from '@/areas/wallet/api/accounts'
import { Platform, scanPrefixes } from '@/areas/wallet/codes'
import type { PaymentPlan } from '@/areas/wallet/flows/payment'
import { offerTradePassword } from '@/areas/wallet/flows/provider'
import { useRecord } from '@/components/frame/useRecord'
import { confirm, notice } from '@/components/overlay/dialogs'
import { inBackground } from '@/core/background'
import { toast, withLoading } from '@/core/feedback'
import { formatYuan } from '@/core/money'
import { open, useScreen } from '@/core/navigation'
import { answerOf, isOk, okReply, type Envelope } from '@/core/request'
import { session } from '@/core/session'

/**
 * Opens the confirming screen only for a trace id that contains a known scan prefix. A failed
 * registration, an unknown id or a screen left without a result all count as not confirmed.
 */
async function confirmByScan(transactionFlowId: string): Promise<boolean> {
  const traceId = (await withLoading(okReply(registerAgentPayScan({ transactionFlowId }))))?.data
  const isKnown = !!traceId && Object.values(scanPrefixes).some(prefix => traceId.includes(prefix))
  return isKnown && !!(await open('pages/mine/confirmPayment', {}, { traceId }))
}

/** The wallet has paid, but a payee's bank may have refused the money. */
async function tellOutcome(payments: readonly AgentPayRecord[]): Promise<void> {
  // A payment whose reply is missing isn't listed as refused, but it turns the plain success
  // message into the one that advises to look later.
  const replies = await Promise.all(payments.map(({ id }) => inBackground(viewAgentPay({ id }, { silent: true }))))
  const list = replies.flatMap(reply => {
    const { status, isAllowRebindBankCard, reason, payeeName } = reply?.data ?? {}
    // A card that may be bound again counts as a refusal only together with a reason; the failed
    // status counts without one.
    const isRefused = status === AgentPayStatus.failed || (isAllowRebindBankCard === 1 && reason)
    return isRefused ? `${payeeName}：${reason ?? '付款失败'}` : []
  })
  if (list.length) await notice({ title: `有${list.length}笔未能到账`, icon: 'warning', list })
  else toast(replies.every(Boolean) ? '付款操作成功' : '付款操作成功，是否到账请稍后查看')
}

/** Who is refused their rights on the wallet can still pay: the gateway then decides how that is confirmed. */
async function askRights(id: string): Promise<Envelope<Partial<WalletAuthInfo>>> {
  // Only a reply that isn't ok becomes an empty success. The payer then falls back on `isOwner` 0
  // and the platform named by the payment. A missing reply is passed on as an empty envelope.
  const reply = await answerOf(getWalletOperationAuth({ id }))
  return !reply || isOk(reply) ? (reply ?? {}) : { code: 200, data: {} }
}

/** How payments of one wallet are paid together. The plan holds once the employee's `rights` have come. */
export function useAgentPayment(payments: readonly AgentPayRecord[], desk: AgentPayDesk) {
  const { finish } = useScreen<'pages/paymentBill/payConfirm'>()
  // The wallet is read from the first payment, so the caller must pass at least one, and all of
  // the same wallet.
  const {
    walletAccountId: id = '',
    walletAccountAlias: alias = '',
    walletOwnerPhone: ownerPhone = '',
    walletPlatform,
    payeeName,
  } = payments[0]!
  const rights = useRecord(() => askRights(id))
  const label = `向${payeeName}${payments.length > 1 ? `等${payments.length}笔` : ''}付款${formatYuan(agentPayTotals(payments).actual)}`
  // Several payments at the managing desk need a code of at least six characters; otherwise one
  // character is enough.
  const shortestCode = desk === 'managing' && payments.length > 1 ? 6 : 1
  const owner = session.owner()
  let submitBatchNo: string | undefined

  const plan: PaymentPlan = {
    label,
    source: 1,
    appliesAnew: true,
    // A getter, because the rights come later. They override the two defaults before them, but not
    // the id, alias and phone after them.
    get payer() {
      return { isOwner: 0, platform: walletPlatform, ...rights.data, id, alias, ownerPhone }
    },
    // `void toast(…)` yields undefined, so a step is refused and explained in one expression.
    // Steps other than `confirm` pass unchecked.
    allows(step, { isStarted, code }) {
      if (step !== 'confirm') return true
      if (!isStarted || !code) return void toast('请先获取验证码')
      return code.length >= shortestCode || void toast(`请输入${shortestCode}位验证码`)
    },
    async apply(authority, options) {
      const agentPayIdList = payments.map(payment => payment.id)
      // A further attempt at the online desk names the batch of the earlier one; the managing desk
      // sends no number.
      const held = desk === 'online' ? submitBatchNo : undefined
      const reply = await applyAgentPayToPay({ ...authority, agentPayIdList, submitBatchNo: held }, options)
      // A reply without a number keeps the earlier one, so that the batch can still be released.
      submitBatchNo = reply.data?.submitBatchNo ?? submitBatchNo
      return reply
    },
    // Asks the loaded rights alone, so no scan is offered before they arrive or where they were
    // refused.
    get scan() {
      return desk === 'online' && rights.data?.scanPay === 1 && rights.data.platform === Platform.yeepay
        ? confirmByScan
        : undefined
    },
    // Unlike the scan, this falls back on the payment's own platform while the rights tell none.
    get leadToProvider() {
      return (rights.data?.platform ?? walletPlatform) === Platform.alipayTransfer
        ? () => confirm({ title: '确定前往支付宝付款吗？', tips: `${label}，请在支付宝页面完成验证` })
        : undefined
    },
    // With a known number the whole batch is released, late or not. Without one the payments are
    // released by id, unless it is late.
    release(isLate) {
      if (submitBatchNo) return releaseBatch(submitBatchNo, owner)
      // The reply with the batch's number was lost.
      const ids = payments.map(payment => payment.id)
      return isLate ? undefined : releasePayments(ids, owner)
    },
    onNoPassword: () => offerTradePassword(plan.payer).then(rights.reload),
    // A payment still running isn't read again, as its outcome is open. The screen finishes last,
    // after the outcome has been told.
    async onEnd(how) {
      if (submitBatchNo) keepHeld(submitBatchNo)
      if (how === 'running') toast('付款处理中，请稍后查看结果')
      else await tellOutcome(payments)
      finish(true)
    },
  }
  return { rights, plan }
}
