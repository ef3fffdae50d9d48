// What is done with applications for payment, also by other areas.
import { AuditScene } from '@/areas/approvals/codes'
import { AgentPayStatus, applicationStates, ApplicationStatus } from '@/areas/payments/codes'
import { filledOf } from '@/core/copy'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { cancelApproval, submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { isApproved } from '../approvals/state'
import { summaryOf } from '../bills/approvals'
import { checkedParts, holdBill, logBill, releaseBill, settleLines, type Payment, type Settling } from '../bills/bills'
import type { Bill } from '../bills/model'
import { amountsOf } from '../bills/state'
import { abandon } from '../wallet/ledger'
import type { AgentPayment, PaymentApplication } from './model'
import { agentPayStatus, applicationsOf, applicationStatus, billOf, holderOf } from './state'

/** A refused application is over, so that its bill can be applied for anew. */
const applicationScene = defineScene(AuditScene.paymentApply, {
  // Every way of refusing other than `rejected` is recorded as withdrawn, and the log names the
  // submitter in both cases, not the approver.
  refused: (store, { bizId, submitterId }, how) =>
    endApplication(
      store,
      store.paymentApplications.get(bizId)!,
      submitterId,
      how === 'rejected' ? '审批驳回' : '审批撤销',
    ),
  facts: (store, { bizId }) => ({ status: applicationStatus(store.paymentApplications.get(bizId)!) }),
})

export type NewApplication = { bill: Bill; settlings: Settling[] } & Pick<
  PaymentApplication,
  'payee' | 'toWalletId' | 'remarks' | 'fileIds'
>

export function applyForPayment(store: Store, by: Employee, { bill, settlings, ...request }: NewApplication) {
  // The parts are checked before anything is stored, and the checked ones go into the record.
  const parts = checkedParts(store, settlings)
  const { money: net, exempt } = amountsOf({ parts })
  // Money that goes out counts as negative: parts that come to -500 make an application for 500.
  // Zero or a positive sum would leave nothing to pay out.
  if (net >= 0) fail('申请付款金额须大于0')
  const { id } = store.paymentApplications.add({
    ...request,
    id: store.newId(),
    tenantId: bill.tenantId,
    billId: bill.id,
    parts,
    money: -net,
    empId: by.empId,
    createTime: store.now(),
  })
  // The bill is held under the application's id, and `endApplication` must name the same pair to
  // release it.
  holdBill(store, bill.id, id)
  logBill(store, bill, by.empId, '申请付款', `收款人：${request.payee.name}`)
  const lines = summaryOf(store, bill, net, { party: request.payee.name, exempt })
  // Submitting comes last, because the scene finds the application in the store by `bizId` and
  // takes for granted that it is there.
  return { id, ...submitForApproval(store, applicationScene, { by, bizId: id, alsoAbout: [bill.id], lines }) }
}

export function requireApproved(store: Store, { id }: PaymentApplication): void {
  if (!isApproved(store, id)) fail('付款申请尚未审批通过')
}

/** It is approved, and nobody else is paying it. */
export function requirePayable(store: Store, application: PaymentApplication): void {
  // The status is tested before the approval, so that an application already paid or ended is
  // refused with its actual state.
  const status = applicationStatus(application)
  if (status !== ApplicationStatus.pending) fail(`付款申请已是「${applicationStates[status].text}」状态，请勿重复处理`)
  requireApproved(store, application)
}

/** Books the money on its bill. */
export function settleApplication(store: Store, application: PaymentApplication, payment: Payment): void {
  // The flow on the bill knows its other side as the payer, so the payee's name and account are
  // entered in those fields although the money goes to them.
  const { name, phone, idNo, bankCardNo, paymentAccountType, bankAccountType, bankName, branchBankName } =
    application.payee
  const payer = filledOf({
    ...{ payerName: name, payerPhone: phone, payerIdNo: idNo, paymentAccount: bankCardNo },
    ...{ paymentAccountType, bankAccountType, bankName, branchBankName },
  })
  const party = { customerId: billOf(store, application).customerId, payer }
  // From here on the application counts as paid: `endApplication` refuses it, and only now can it
  // be paid again. The party and the id are spread last and win over what the caller passed.
  application.flowId = settleLines(store, application.parts, { ...payment, party, paymentId: application.id }).id
}

/** Its applications wait for another way to be paid. A transaction that holds it is given up, with its whole batch. */
export function callOff(store: Store, payment: AgentPayment, reason: string): void {
  const status = agentPayStatus(payment)
  if (status === AgentPayStatus.invalid) fail('该代付已取消')
  // Nothing has been written up to this point, so a refusal leaves payment and applications as
  // they were.
  if (status === AgentPayStatus.paid || status === AgentPayStatus.inPayment) fail('款项已付出，不可取消')
  const holder = holderOf(store, payment)
  if (holder) abandon(holder)
  payment.outcome = { how: 'cancelled', time: store.now(), reason }
  // Only the applications lose the link. The payment keeps its `applicationIds` and still tells
  // what it was made for.
  for (const application of applicationsOf(store, payment)) application.agentPayId = undefined
}

/** Gives it up, which frees its bill. */
export function endApplication(store: Store, application: PaymentApplication, empId: string, reason: string): void {
  // An application ends at most once, and never after its money is booked.
  if (application.flowId || application.ended) fail('付款申请已付款或已无效，不可取消')
  const payment = store.agentPayments.get(application.agentPayId)
  // This comes before the other writes because `callOff` refuses when the money has gone, and
  // application and bill then stay untouched. Ending one of three merged applications cancels
  // their common payment; the other two remain open without one.
  if (payment) callOff(store, payment, reason)
  cancelApproval(store, application.id)
  application.ended = { time: store.now(), reason }
  releaseBill(store, application.billId, application.id)
  logBill(store, billOf(store, application), empId, '取消付款申请', reason)
}
