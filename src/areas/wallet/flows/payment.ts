import { onScopeDispose, shallowReactive } from 'vue'
import { notice } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { okReply, outcomeOf, type CallOptions, type Envelope } from '@/core/request'
import { session } from '@/core/session'
import { confirmTransaction, resendPaySmsCode, type Authority, type StartedTransaction } from '../api/transactions'
import { TransactionStatus, VerifyMode } from '../codes'
import type { Payer } from '../rules/payment'
import { pause, visitProvider } from './provider'
import {
  askStatus,
  forgetUnsettled,
  isUnanswered,
  noteUnsettled,
  openStatement,
  tellPaid,
  whileNoted,
  type Trace,
} from './unsettled'

export interface PaymentPlan {
  /** Read whenever it is needed, so it may be reactive. */
  payer: Payer
  /** What is paid, as the subject of a sentence: "「城西门店」提现300元". */
  label: string
  /** Pass both arguments on to the endpoint. */
  apply(authority: Authority, options: CallOptions): Promise<Envelope<StartedTransaction>>
  /** Nothing confirms it: the application pays. */
  isFree?: boolean
  /** Where the code is sent beforehand and travels with the application, which then pays. */
  sendCode?(): Promise<Envelope>
  /** Each code takes an application of its own; otherwise the one before has its code sent again. */
  appliesAnew?: boolean
  /** 1 for a payment made for others. */
  source?: 1 | 2
  /** Asked before each step that the user takes; it tells them why not. */
  allows?(step: 'code' | 'confirm' | 'password', now: { isStarted: boolean; code: string }): boolean | undefined
  /** Has the transaction confirmed with the safe password instead of a code. Answers whether it was, or may have been. */
  scan?(transactionFlowId: string): Promise<boolean>
  /** Where the provider's page alone confirms: asks whether the user wants to go there. */
  leadToProvider?(): Promise<boolean>
  /**
   * The user has left a transaction that nobody can confirm any more: not one at the provider, nor one in doubt.
   * `isLate`: they left during a step, and may have begun anew since.
   */
  release?(isLate: boolean): unknown
  /** In place of the reminder that the wallet has no trade password. */
  onNoPassword?(): unknown
  /** Called once: "paid" here, or on the provider's page, where it may also still be "running". */
  onEnd(how: PaymentEnd): void
}

export type PaymentEnd = 'paid' | 'paidAtProvider' | 'running'

interface PaymentState {
  /** The transaction that waits for its code. */
  flowId?: string
  /** The transaction that waits on the provider's page. */
  page?: { id: string; url: string }
  /** A request that may have paid got no answer. Nothing else is sent until it is known how that ended. */
  doubt?: { trace: Trace; step: Step }
  /** What the user must know of the last try. */
  note?: string
  isOver: boolean
}

/** `pay` is an application that pays at once; the other two applications move no money yet. */
type Step = 'applyForCode' | 'applyForPage' | 'pay' | 'confirm' | 'visit'

const notes = {
  unanswered: '网络异常，未收到结果，资金未转出，请重试。',
  unknown: '网络异常，暂时无法确认交易结果。请先查询结果，不要重复发起。',
  untraceable: '网络异常，暂时无法确认交易结果。请先在交易流水中核对，不要重复发起。',
  looked: '上次提交未收到结果。仅当交易流水中没有这笔交易时，才可重新发起。',
  unfinished: '交易尚未完成，可再次确认，不会重复扣款。',
  failed: '交易未成功，资金未转出，可重新发起。',
}

/** Leads one payment out of a wallet from its application to its end: by SMS code, on the provider's page, by both or by neither. */
export function useWalletPayment(plan: PaymentPlan) {
  const state = shallowReactive<PaymentState>({ isOver: false })
  const begun = session.number()
  let isWorking = false
  /** An application has begun a transaction, or may have. */
  let hasBegun = false
  let isLeft = false

  function end(how: PaymentEnd): void {
    state.isOver = true
    if (isLeft && how === 'paid') void tellPaid(plan.label)
    plan.onEnd(how)
  }

  /** Acts on the transaction's status; without one the payment stays in doubt. */
  function settle(trace: Trace, step: Step, status: TransactionStatus | undefined): void {
    if (!status) {
      const note = typeof trace === 'string' ? notes.unknown : notes.untraceable
      return void update(state, { doubt: { trace, step }, note })
    }
    // A confirmation that is only late may still arrive after the user has left.
    if (step !== 'confirm' || status !== TransactionStatus.running) forgetUnsettled(trace)
    update(state, { doubt: undefined, note: undefined })
    if (status === TransactionStatus.succeeded) return end(step === 'visit' ? 'paidAtProvider' : 'paid')
    if (status !== TransactionStatus.running)
      return void update(state, { flowId: undefined, page: undefined, note: notes.failed })
    // Whoever comes back from the page may not have paid there. A payment for others can still go another way.
    const canGoOn = step === 'confirm' || (plan.source === 1 && !!state.page && !plan.leadToProvider)
    if (canGoOn) state.note = notes.unfinished
    else end(step === 'pay' ? 'paid' : 'running')
  }

  /** Sends a step, and answers its reply when it was done. With a `trace` it may have paid. */
  const send = <Data>(step: Step, request: (options: CallOptions) => Promise<Envelope<Data>>, trace?: Trace) =>
    trace ? whileNoted(trace, plan.label, () => sendStep(step, request, trace)) : sendStep(step, request)

  async function sendStep<Data>(step: Step, request: (options: CallOptions) => Promise<Envelope<Data>>, trace?: Trace) {
    state.note = undefined
    const wasOnline = navigator.onLine
    // The status is asked for below, so the request layer need not ask the user.
    const outcome = await outcomeOf(request({ repeatable: true }))
    const isUnknown = isUnanswered(outcome, wasOnline)
    if (!trace) {
      hasBegun ||= isUnknown
      if (isUnknown) state.note = notes.unanswered
    } else if (isUnknown) settle(trace, step, typeof trace === 'string' ? await askStatus(trace) : undefined)
    else forgetUnsettled(trace)
    if (outcome.kind === 'done') return outcome
    if (!isUnknown && wasOnline && typeof trace === 'string') await lookAfterRefusal(trace)
  }

  /** It may have been refused because it has lapsed, or because somebody has confirmed it by scanning. */
  async function lookAfterRefusal(id: string): Promise<void> {
    const status = await askStatus(id)
    if (status && status !== TransactionStatus.running) settle(id, 'confirm', status)
  }

  const apply = (step: Step, authority: Authority, trace?: Trace) =>
    send(step, options => plan.apply(authority, options), trace)

  async function visit({ id, url }: NonNullable<PaymentState['page']>): Promise<void> {
    state.page = { id, url }
    noteUnsettled(id, plan.label)
    if (!(await visitProvider(url, { isPayment: true }))) return forgetUnsettled(id)
    // It may have been paid there, and mustn't be paid by a code of its own as well.
    if (plan.payer.transactionVerifyMode !== VerifyMode.smsThenPassword) state.flowId = undefined
    await pause(500)
    settle(id, 'visit', await askStatus(id))
  }

  /** The reply to a confirmation may tell the page alone: then it is that of the transaction `confirmedId`. */
  async function handOver(started: StartedTransaction | undefined, confirmedId?: string): Promise<void> {
    const { transactionFlowId, transactionJumpUrl: url } = started ?? {}
    const id = transactionFlowId || confirmedId
    if (id && url) await visit({ id, url })
    else if (id) await lookAfterRefusal(id)
  }

  /** Asks how a payment in doubt stands; the user alone can tell it from others where it has no id. */
  async function clearUp({ trace, step }: NonNullable<PaymentState['doubt']>): Promise<void> {
    if (typeof trace === 'string') {
      settle(trace, step, await askStatus(trace))
      if (state.doubt) toast('网络错误')
      return
    }
    await openStatement(trace.accountId)
    forgetUnsettled(trace)
    update(state, { doubt: undefined, note: notes.looked })
  }

  function lacksPassword(): boolean {
    if (plan.payer.isSetPayPwd) return false
    const tips =
      Number(plan.payer.isOwner) === 1
        ? '还未设置交易密码，请前往[我的-钱包]设置'
        : '还未设置交易密码，请联系钱包负责人设置'
    if (plan.onNoPassword) plan.onNoPassword()
    else void notice({ title: '交易密码设置提醒', tips, icon: 'warning', confirmText: '知道了' })
    return true
  }

  const isBarred = (step: 'code' | 'confirm' | 'password', code = '') =>
    !!plan.allows && !plan.allows(step, { isStarted: !!state.flowId, code })

  async function sendCode(): Promise<boolean> {
    if (isBarred('code')) return false
    if (plan.sendCode) return !!(await okReply(plan.sendCode()))
    const { transactionVerifyMode: mode } = plan.payer
    // There is no code: the provider's page asks for the trade password.
    if (mode === VerifyMode.password) return payByPassword()
    const { flowId } = state
    if (flowId && !plan.appliesAnew) {
      const isSent = !!(await okReply(resendPaySmsCode({ transactionFlowId: flowId })))
      if (!isSent) await lookAfterRefusal(flowId)
      return isSent
    }
    // The provider may only have been slow to tell that it was paid on its page.
    if (state.page) await lookAfterRefusal(state.page.id)
    if (state.isOver) return false
    const started = await apply('applyForCode', { transactionVerifyMethod: mode })
    if (started) update(state, { flowId: started.data?.transactionFlowId, page: undefined })
    return !!started && state.flowId !== undefined
  }

  async function confirm(code: string): Promise<void> {
    if (isBarred('confirm', code)) return
    const { flowId, page } = state
    const { transactionVerifyMode: mode } = plan.payer
    const paysAtOnce = plan.isFree || plan.sendCode
    if (!paysAtOnce && !flowId) return toast('请获取验证码')
    if (!plan.isFree && !code) return toast('请输入验证码')
    if (paysAtOnce) {
      const authority = plan.isFree
        ? { transactionVerifyMethod: VerifyMode.password }
        : { transactionVerifyMethod: mode, verifyCode: code }
      if (await apply('pay', authority, { accountId: plan.payer.id, sentAt: Date.now() })) end('paid')
      return
    }
    const needsPage = mode === VerifyMode.smsThenPassword
    // For payments made for others the provider's page sees to the password itself.
    if (needsPage && plan.source !== 1 && lacksPassword()) return
    if (needsPage && page) return visit(page)
    // A visit that seemed to fail may have ended in a payment.
    if (page) await lookAfterRefusal(page.id)
    if (state.isOver || !state.flowId) return
    const confirmation = { transactionFlowId: flowId!, smsVerifyCode: code, source: plan.source ?? 2 }
    const confirmed = await send('confirm', options => confirmTransaction(confirmation, options), flowId)
    if (confirmed && needsPage) await handOver(confirmed.data, flowId)
    else if (confirmed) end('paid')
  }

  /** True where the provider has no page for the payment, and a code was sent instead. */
  async function payByPassword(): Promise<boolean> {
    if (isBarred('password')) return false
    if (plan.leadToProvider ? !(await plan.leadToProvider()) : lacksPassword()) return false
    if (state.page) {
      await visit(state.page)
      return false
    }
    // Where the provider's page alone confirms, no trade password is asked for.
    const method = plan.leadToProvider ? VerifyMode.sms : VerifyMode.password
    const started = await apply('applyForPage', { transactionVerifyMethod: method })
    if (!started) return false
    const { transactionFlowId: flowId, transactionJumpUrl } = started.data ?? {}
    const isByCode = plan.source === 1 && !plan.leadToProvider && !!flowId && !transactionJumpUrl
    // A code that was sent before still holds where the page can't be opened.
    if (!transactionJumpUrl) state.flowId = isByCode ? flowId : undefined
    if (!isByCode) await handOver(started.data)
    return isByCode
  }

  async function payByScan(): Promise<void> {
    const started = await apply('applyForCode', { transactionVerifyMethod: VerifyMode.scan })
    const flowId = started?.data?.transactionFlowId
    if (!flowId) return
    update(state, { flowId, page: undefined })
    // Once it may be confirmed it is no longer the user's to release, however long the provider takes.
    if (await plan.scan?.(flowId)) {
      noteUnsettled(flowId, plan.label)
      settle(flowId, 'visit', await askStatus(flowId))
    } else await lookAfterRefusal(flowId)
  }

  /** A step that is under way when the user leaves is waited for. */
  function releaseIfLeft(isLate: boolean): void {
    const { isOver, flowId, page, doubt } = state
    if (isLeft && !isWorking && !isOver && (flowId || hasBegun) && !page && !doubt) plan.release?.(isLate)
  }
  onScopeDispose(() => {
    isLeft = true
    // A step that the end of the session has turned away never returns.
    if (session.number() !== begun) isWorking = false
    releaseIfLeft(false)
  }, true)

  /** One step at a time; and while the payment is in doubt, every step only asks how it stands. */
  function guarded<Args extends unknown[], Result>(step: (...args: Args) => Promise<Result>) {
    return async (...args: Args): Promise<Result | void> => {
      if (isWorking || state.isOver) return
      isWorking = true
      try {
        const { doubt } = state
        if (!doubt) return await step(...args)
        await clearUp(doubt)
      } finally {
        isWorking = false
        releaseIfLeft(true)
      }
    }
  }

  return {
    state: state as Readonly<PaymentState>,
    sendCode: guarded(sendCode),
    confirm: guarded(confirm),
    payByPassword: guarded(payByPassword),
    payByScan: guarded(payByScan),
  }
}
