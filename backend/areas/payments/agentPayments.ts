// An agent payment from its making to the bank's answer.
import { sumOf } from '@/areas/bills/rules/amounts'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { BANK_REMARK_LENGTH, PaymentMode } from '@/areas/payments/codes'
import { onlineRefusal } from '@/areas/payments/rules/applications'
import { AccountKind } from '@/areas/people/codes'
import { BelongType } from '@/areas/wallet/codes'
import { formatYuan } from '@/core/money'
import { maskNumber } from '@/core/text'
import { fail } from '../../context'
import { nameOfBank } from '../../core/lookups'
import type { Store } from '../../store'
import { methodByTag } from '../bills/bills'
import { outsidePage } from '../outside/pages'
import { book } from '../wallet/ledger'
import type { Wallet } from '../wallet/model'
import { paymentPurpose, type Payment } from '../wallet/payments'
import { callOff, endApplication, settleApplication } from './applications'
import type { AgentPayment, PaymentApplication } from './model'
import { applicationsOf, billOf, feeTermsOf, paymentModeOf } from './state'

/**
 * Card number and name must both agree. The test for a card number keeps two applications without
 * one from counting as the same account, since undefined equals undefined.
 */
export const isSameAccount = ({ payee: one }: PaymentApplication, { payee: other }: PaymentApplication) =>
  !!one.bankCardNo && one.bankCardNo === other.bankCardNo && one.name === other.name

const confirmationPage = outsidePage('payeeConfirmation', (store, { id }: { id: string }) => {
  const payment = store.agentPayments.get(id)!
  // The page shows what arrives, not what was applied for: an amount of 10000 with a payee's fee
  // of 30 is shown as 9970.
  const { name = '', bankName = '', bankCardNo } = payment.payee
  return {
    title: '确认收款信息',
    amount: payment.amount - payment.payeeFee,
    facts: [
      ['收款人', name],
      ['收款账号', `${bankName} ${maskNumber(bankCardNo, 1)}`],
    ],
    closed: payment.outcome || payment.invitation !== 'open' ? '无需再确认' : undefined,
    actions: {
      confirm: {
        label: '确认无误',
        run() {
          // This moves no money. It ends the `open` state, so the page shows itself as closed from
          // then on.
          payment.invitation = 'accepted'
          return '已确认，请等待付款'
        },
      },
    },
  }
})

export function invite(store: Store, { id, payee, amount }: AgentPayment): void {
  // `addAgentPayment` invites only where there is a phone, so this refusal concerns other callers.
  const to = payee.phone || fail('收款人没有手机号，无法邀请确认')
  store.send({
    to,
    text: `您有一笔${formatYuan(amount)}的款项待收取，请确认收款信息：${confirmationPage.link(store, { id })}`,
  })
}

/**
 * `wallet` may be undefined so that callers can pass on what they looked up; `addAgentPayment`
 * turns a missing one into a refusal. `isDirect` ties the application to the payment: cancelling
 * the payment then ends the application too.
 */
export interface AgentPayOrder {
  empId: string
  wallet: Wallet | undefined
  bankRemark?: string
  invites?: boolean
  isDirect?: boolean
}

/** One payment for the applications together. It writes nothing before all is checked. */
export function addAgentPayment(store: Store, applications: PaymentApplication[], order: AgentPayOrder): AgentPayment {
  const { empId, bankRemark = '', isDirect } = order
  // The default is evaluated only when the list is empty, which makes it the check for an empty
  // choice.
  const [first = fail('请选择付款申请'), ...others] = applications
  const wallet = order.wallet ?? fail('该部门未开通线上付款')
  const { payee } = first
  if (first.toWalletId || !payee.bankCardNo) fail('该申请没有收款账号，不支持线上代付')
  // Comparing each with the first is enough, because equality of card and name carries over from
  // one to the next. A single application passes, as `others` is empty.
  if (!others.every(other => isSameAccount(first, other))) fail('收款账号不同的申请不可合并付款')
  const refusal = onlineRefusal({ ...payee, receiverAccountPlatform: wallet.platform })
  if (refusal) fail(refusal)
  const amount = sumOf(applications, ({ money }) => money)
  const { fee, payeeFee } = feeTermsOf(wallet)
  // The payee's fee comes out of the amount, and something must be left: with a fee of 50, an
  // amount of 50 is refused and 51 passes.
  if (amount <= payeeFee) fail('付款金额不足以抵扣手续费')

  // The payee is copied and the fees are stored as they stand now, so the payment doesn't follow
  // later changes to the application's payee or the wallet's terms.
  const payment = store.agentPayments.add({
    id: store.newId(),
    tenantId: first.tenantId,
    walletId: wallet.id,
    applicationIds: applications.map(({ id }) => id),
    isDirect,
    payee: { ...payee },
    amount,
    fee,
    payeeFee,
    bankRemark: bankRemark.slice(0, BANK_REMARK_LENGTH),
    empId,
    createTime: store.now(),
    // Without a phone nobody could confirm it.
    invitation: order.invites && payee.phone ? 'open' : undefined,
  })
  // `endApplication` follows this link to find the payment it must call off, and `callOff` clears
  // it again.
  for (const application of applications) application.agentPayId = payment.id
  if (payment.invitation) invite(store, payment)
  return payment
}

export function cancelAgentPayment(store: Store, payment: AgentPayment, empId: string, reason: string): void {
  // `callOff` has to run first. It clears the link from the application, so `endApplication` finds
  // no payment to call off a second time. An application that isn't direct stays open for another
  // payment.
  callOff(store, payment, reason)
  if (payment.isDirect) endApplication(store, applicationsOf(store, payment)[0]!, empId, reason)
}

/** The banks of this back end refuse the cards that they don't know, and those that end in 0000 as closed. */
export function bankRefusal(cardNo = ''): string | undefined {
  // Undefined means that the card is accepted, and `transfer` then delivers.
  if (!nameOfBank(cardNo)) return '收款账号不存在'
  return cardNo.endsWith('0000') ? '收款账户已销户' : undefined
}

/** The money has reached the payee. */
export function deliver(store: Store, payment: AgentPayment): void {
  // The payment must already belong to a batch. The id of the batch's transaction becomes the
  // serial number on each application's bill.
  const transaction = store.wallet.transactions.get(payment.batch!.transactionId)!
  const paid = { methodId: methodByTag(payMethodTag.platform), empId: transaction.request?.empId ?? payment.empId }
  for (const application of applicationsOf(store, payment)) {
    // `settleApplication` reads the account from the application, so the payee that was really
    // paid is written back before it runs.
    application.payee = { ...payment.payee }
    settleApplication(store, application, { ...paid, serialNo: transaction.id, note: payment.bankRemark })
  }
  // An outcome takes the payment off the pending tab and closes the page on which the payee
  // confirms.
  payment.outcome = { how: 'paid', time: store.now() }
}

/** The money has left the wallet, and the bank answers at once. */
export function transfer(store: Store, payment: AgentPayment): void {
  const { tenantId, walletId, payee, amount, fee, payeeFee } = payment
  // Only bank cards are put to the bank's test; an account of another kind counts as paid at once.
  const reason = payee.paymentAccountType === AccountKind.bankCard ? bankRefusal(payee.bankCardNo) : undefined
  if (!reason) return deliver(store, payment)
  // Where the payee confirms, a refused payment is `stranded` and nothing is booked back. In the
  // other modes it is `failed` and the money returns to the wallet.
  const isKept = paymentModeOf(store, payment) === PaymentMode.confirmedByPayee
  payment.outcome = { how: isKept ? 'stranded' : 'failed', time: store.now(), reason }
  if (isKept) return
  // This gives back what `entryFor` asked of the wallet for this payment. With an amount of 10000,
  // a payee's fee of 30 and a fee of 20, it asked for 9970 plus 20, so 9990 returns.
  const returned = { amount: amount - payeeFee + fee, party: payee.name, summary: '代付退回', detail: reason }
  book(store, { ...returned, tenantId, type: BelongType.refund, payeeId: walletId })
}

const ofBatch = paymentPurpose('agentPay', (store, ids) => {
  // The ids arrive as the comma-joined text that `entryFor` made. Each payment gets its own
  // answer, so a refused card doesn't stop the others of the batch.
  for (const id of ids.split(',')) transfer(store, store.agentPayments.get(id)!)
})

/** What the wallet is asked to pay for a batch: one line of its statement. */
export function entryFor(store: Store, payments: AgentPayment[]): Payment {
  // The cast checks nothing: callers must pass at least one payment, and all from one wallet, as
  // the first one's wallet pays for the batch.
  const [first, ...others] = payments as [AgentPayment, ...AgentPayment[]]
  const bills = payments.flatMap(payment => applicationsOf(store, payment)).map(one => billOf(store, one))
  // Three payments, the first to A, have the party `A等3笔`. The bill's name serves as summary only
  // for a single application; two applications on the same bill already count as a batch.
  return {
    walletId: first.walletId,
    type: BelongType.agentPayment,
    amount: sumOf(payments, ({ amount, payeeFee }) => amount - payeeFee),
    fee: sumOf(payments, ({ fee }) => fee),
    party: `${first.payee.name}${others.length ? `等${payments.length}笔` : ''}`,
    summary: bills.length === 1 ? bills[0]!.name : '批量代付',
    detail: payments.map(({ payee, amount }) => `${payee.name} ${formatYuan(amount)}`).join('\n'),
    billId: bills[0]!.id,
    purpose: ofBatch(payments.map(({ id }) => id).join()),
  }
}
