/*
 * Carries payments to payees from the request on a bill through paying, unlocking, receipts,
 * cancelling and a change of card. A payment rests on one or more applications, and their approval
 * is checked when money is to go out, not when the payment is recorded. Paying ties the chosen
 * payments to one wallet transaction and one batch number, and the transaction under way acts as a
 * lock against a second payer. Most handlers first compare the payment's status with the one step
 * they allow.
 */
import { randomUUID } from 'node:crypto'
import {
  applyAgentPay,
  applyAgentPayToPay,
  batchCancelAgentPay,
  cancelAgentPay,
  cancelPay,
  deleteAgentPay,
  fetchPaymentReceipt,
  invitePayee,
  mailPaymentReceipt,
  rebindBankCard,
  registerAgentPayScan,
} from '@/areas/payments/api/agentPay'
import { AgentPayStatus, agentPayStatusNames } from '@/areas/payments/codes'
import { isDue } from '@/areas/payments/rules/agentPay'
import { formatMoment } from '@/core/date'
import { formatMoney } from '@/core/money'
import { requireRight, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { nameOfBank } from '../../core/lookups'
import type { Store } from '../../store'
import { checkedParts } from '../bills/bills'
import { billToChange } from '../bills/changing'
import { requireReason } from '../bills/guards'
import { applicationFrom } from '../bills/settlement'
import { abandon } from '../wallet/ledger'
import { registerScan, runningPayment, startPayment } from '../wallet/payments'
import { findAgentPayment, viewingMarks } from './agentPayLists'
import { addAgentPayment, bankRefusal, cancelAgentPayment, deliver, entryFor, invite } from './agentPayments'
import { applyForPayment, requireApproved } from './applications'
import { chosen } from './filters'
import type { AgentPayment } from './model'
import { pdfOf } from './pdf'
import { agentPayStatus, applicationsOf, holderOf, payingWallet, walletOf } from './state'

/**
 * Run for each payment just before money moves, since the page the user paid from may be out of
 * date.
 */
function requireDue(store: Store, payment: AgentPayment): void {
  const status = agentPayStatus(payment)
  if (!isDue({ status, walletPlatform: walletOf(store, payment).platform }))
    fail(`付给${payment.payee.name}的款项已是「${agentPayStatusNames[status].text}」状态，请返回刷新`)
  // Each application has to be approved and its parts have to pass the check again, because one
  // payment can cover several.
  for (const application of applicationsOf(store, payment)) {
    requireApproved(store, application)
    checkedParts(store, application.parts, application.id)
  }
}

/**
 * Serves single and batch cancelling alike; a single one comes as a list of one id.
 */
function cancel(idList: string[], reason: string, context: Context): void {
  const { store, me } = context
  requireRight(context, 'mk_finance_payee_manage_repay')
  for (const payment of chosen(idList, id => findAgentPayment(context, id))) {
    requireApproved(store, applicationsOf(store, payment)[0]!)
    // The reason is an argument, so it is checked before cancelAgentPayment runs, and a missing
    // one stops the work ahead of the first cancellation.
    cancelAgentPayment(store, payment, me.employee.empId, requireReason(reason, '请输入取消原因'))
  }
}

/**
 * Needs a paid payment: batch and outcome are read without a test, and fetchPaymentReceipt checks
 * the status first.
 */
function receiptOf(store: Store, payment: AgentPayment): Buffer {
  const { payee, amount, payeeFee, fee, batch, outcome, bankRemark } = payment
  return pdfOf('付款电子回单', [
    `交易单号：${batch!.transactionId}`,
    `付款方：${walletOf(store, payment).holderName}`,
    `收款方：${payee.name}`,
    `收款账号：${payee.bankName ?? ''} ${payee.bankCardNo}`,
    `金额：${formatMoney(amount - payeeFee, { unit: true })}`,
    `手续费：${formatMoney(fee, { unit: true })}`,
    `附言：${bankRemark || '-'}`,
    `交易时间：${formatMoment(outcome!.time)}`,
  ])
}

export const agentPayHandlers = [
  /** It goes by way of an application, so that the company's rules for approving payments hold for it too. */
  answer(applyAgentPay, (query, context) => {
    const { store, me } = context
    // The bill is checked before anything is created. The user's note becomes the application's
    // remark, and the bill's name becomes the remark for the bank.
    const bill = billToChange(context, query.billId, 'handle', { by: 'mk_finance_bill_fk' })
    const request = applicationFrom(context, bill, { ...query, applyRemarks: query.paymentNote, annexList: [] })
    // The payment is recorded in the same call even if the application still waits for approval;
    // requireDue keeps it from being paid until then.
    const application = store.paymentApplications.get(applyForPayment(store, me.employee, request).id)!
    const wallet = payingWallet(store, application)
    // Some banks insist on a remark, and this way has no field for one.
    addAgentPayment(store, [application], { empId: me.employee.empId, wallet, bankRemark: bill.name, isDirect: true })
  }),

  ...withRight('mk_finance_payee_manage_pay', [
    answer(applyAgentPayToPay, (query, context) => {
      const { store, me } = context
      const payments = chosen(query.agentPayIdList, id => findAgentPayment(context, id))
      // All chosen payments go out in one transaction, which draws on a single wallet.
      if (new Set(payments.map(({ walletId }) => walletId)).size > 1) fail('一次只能从一个钱包付款')
      // A number sent by the page is kept, so a new attempt can stay in its batch; a missing or
      // empty one gets a new id.
      const number = query.submitBatchNo || store.newId()
      for (const payment of payments) {
        requireDue(store, payment)
        // The holder is a transaction already begun for this payment. A colleague's blocks the
        // attempt, while the user's own is given up so that they can start again.
        const holder = holderOf(store, payment)
        if (!holder) continue
        if (holder.request!.empId !== me.employee.empId) fail(`付给${payment.payee.name}的款项正在付款中，请勿重复支付`)
        abandon(holder)
      }
      const started = startPayment(context, entryFor(store, payments), query)
      // Comes after startPayment, which supplies the transaction id. Every payment of the call
      // gets the same pair, and the receipt later prints that id.
      for (const payment of payments)
        store.agentPayments.change(payment, { batch: { number, transactionId: started.transactionFlowId } })
      return { ...started, submitBatchNo: number }
    }),

    answer(registerAgentPayScan, ({ transactionFlowId }, context) =>
      registerScan(runningPayment(context, transactionFlowId)),
    ),

    /** Its transaction is given up, so a code that is still on its way pays nothing. */
    answer(cancelPay, ({ str }, context) => {
      const { store } = context
      // The value may be a batch number or the id of a payment. One payment stands for its batch,
      // since a single transaction was started for all of it.
      const [ofBatch] = store.agentPayments.by('batch', str)
      const payment = findAgentPayment(context, ofBatch?.id ?? str)
      const holder = holderOf(store, payment)
      // Without a transaction under way only a paid payment is an error; otherwise there is
      // nothing to unlock and the call simply succeeds.
      if (holder) abandon(holder)
      else if (agentPayStatus(payment) === AgentPayStatus.paid) fail('该款项已付款，不可解锁')
    }),
  ]),

  ...withRight(viewingMarks, [
    answer(fetchPaymentReceipt, ({ id }, context) => {
      const { store } = context
      const payment = findAgentPayment(context, id)
      if (agentPayStatus(payment) !== AgentPayStatus.paid) fail('付款成功后才有回单')
      // The id is made once and kept, so fetching the receipt again replaces the file under the
      // same id instead of adding another.
      payment.receiptFileId ??= randomUUID()
      store.common.files.set(payment.receiptFileId, {
        id: payment.receiptFileId,
        tenantId: payment.tenantId,
        fileExt: 'pdf',
        fileOriginName: '付款电子回单.pdf',
        isPrivate: true,
        bytes: receiptOf(store, payment),
      })
    }),

    answer(mailPaymentReceipt, ({ id, email }, context) => {
      const { receiptFileId, payee } = findAgentPayment(context, id)
      // The id is set when the receipt is first fetched, so mailing has to come after that.
      if (!receiptFileId) fail('请先获取回单')
      context.store.send({ to: email, text: `付给${payee.name}的付款电子回单，详见附件` })
    }),
  ]),

  answer(cancelAgentPay, ({ id, reason }, context) => cancel([id], reason, context)),
  answer(batchCancelAgentPay, ({ idList, reason }, context) => cancel(idList, reason, context)),

  answer(deleteAgentPay, ({ id }, context) => {
    requireRight(context, 'mk_finance_payee_manage_delete')
    const payment = findAgentPayment(context, id)
    if (agentPayStatus(payment) !== AgentPayStatus.invalid) fail('只有无效的代付记录可以删除')
    // The record is only marked and stays in the store.
    payment.isDeleted = true
  }),

  answer(invitePayee, ({ id }, context) => {
    requireRight(context, 'mk_finance_payee_manage_yqqr')
    const payment = findAgentPayment(context, id)
    if (agentPayStatus(payment) !== AgentPayStatus.unconfirmed) fail('该款项无需确认收款信息')
    invite(context.store, payment)
  }),

  answer(rebindBankCard, ({ id, bankCardNo }, context) => {
    requireRight(context, 'mk_finance_payee_manage_change_card')
    const payment = findAgentPayment(context, id)
    // A new card makes sense only for money that went out and got stuck at the old one.
    if (payment.outcome?.how !== 'stranded') fail('该款项不可重新绑卡')
    const refusal = bankRefusal(bankCardNo)
    if (refusal) fail(`绑卡失败：${refusal}`)
    // The bank's name follows from the new card number, and the branch is cleared because it
    // belonged to the old card. This has to precede deliver, which sends the payment on its way
    // with the new payee.
    payment.payee = { ...payment.payee, bankCardNo, bankName: nameOfBank(bankCardNo), branchBankName: undefined }
    deliver(context.store, payment)
  }),
]
