// Applications and agent payments as the replies carry them.
import type { PayeeInfo } from '@/areas/bills/api/settlement'
import { partyNames } from '@/areas/bills/codes'
import type { AgentPayRecord, PayingWallet } from '@/areas/payments/api/agentPay'
import type { ApplicationRecord, ApplicationRow, PaidLine } from '@/areas/payments/api/applications'
import type { ApplicationPayee } from '@/areas/payments/api/payee'
import { applicationStates, FeePayer, payeeParties, PaymentScene, PlatformStatus } from '@/areas/payments/codes'
import { CustomerType } from '@/areas/people/codes'
import { Grant } from '@/areas/wallet/codes'
import type { Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { auditOf } from '../approvals/state'
import { nameAfter } from '../bills/entering'
import { payMethods } from '../bills/guards'
import { amountsOf, keepersOf } from '../bills/state'
import { addressOfBill, partyOf } from '../bills/views'
import { staffOf } from '../houses/staff'
import { phoneFor } from '../people/phones'
import { authorisationOf } from '../wallet/access'
import type { Wallet } from '../wallet/model'
import type { AgentPayment, PaymentApplication } from './model'
import {
  agentPayStatus,
  applicationsOf,
  applicationStatus,
  billOf,
  holderOf,
  payeePartyOf,
  payingWallet,
  paymentModeOf,
  walletOf,
} from './state'

export const toPayee = ({ name, phone, payeeType = CustomerType.person, ...account }: PayeeInfo): ApplicationPayee => ({
  ...account,
  payeeType,
  payeeName: name,
  payeePhone: phone,
})

function paidLines(store: Store, application: PaymentApplication): PaidLine[] {
  const bill = billOf(store, application)
  return application.parts.map(({ billId, lineId, subjectName, direction, money }) => {
    const line = bill.lines.find(({ id }) => id === lineId)
    return {
      billId,
      billDetailId: lineId,
      feeSubjectName: subjectName,
      feeDirection: direction,
      payAmount: money,
      beginTime: line?.begin ?? bill.begin,
      endTime: line?.end ?? bill.end,
    }
  })
}

export function toApplicationRow({ store, me }: Context, application: PaymentApplication): ApplicationRow {
  const bill = billOf(store, application)
  const status = applicationStatus(application)
  const fullAddress = addressOfBill(store, bill)
  return {
    ...toPayee(application.payee),
    ...auditOf(store, me, application.id),
    id: application.id,
    payeePhone: phoneFor(me, 'payee', application.payee.phone ?? ''),
    status,
    statusName: applicationStates[status].text,
    sceneStatus: PaymentScene.free,
    bizTypeName: payeeParties.get(payeePartyOf(store, bill)) ?? partyNames[partyOf[bill.source]],
    amount: application.money,
    feeSummary: nameAfter(application.parts),
    predictTime: bill.due,
    applyTime: application.createTime,
    sourceAddressList: fullAddress ? [{ fullAddress }] : [],
  }
}

export function toApplication(context: Context, application: PaymentApplication): ApplicationRecord {
  const { store } = context
  const payment = store.agentPayments.get(application.agentPayId)
  const flow = store.billFlows.get(application.flowId)
  const hasLeft = payment?.outcome && payment.outcome.how !== 'failed'
  return {
    ...toApplicationRow(context, application),
    // The payee's editor sends the number back.
    payeePhone: application.payee.phone,
    auditSubmitId: application.id,
    billId: application.billId,
    deptId: keepersOf(store, billOf(store, application)).deptId,
    applyRemarks: application.remarks,
    feeList: paidLines(store, application),
    annexList: filesByIds(store, application.fileIds),
    receiverAccountPlatform: payingWallet(store, application)?.platform,
    recvWalletAlias: store.wallet.accounts.get(application.toWalletId)?.alias,
    thirdStatus: payment && (hasLeft ? PlatformStatus.accepted : PlatformStatus.waiting),
    billAgentPayId: payment?.id,
    practicalTime: flow?.practicalTime,
    paymentMethodName: payMethods.find(({ id }) => id === flow?.methodId)?.name,
    invalidTime: application.ended?.time,
    invalidReason: application.ended?.reason,
    isDelete: flag(application.isDeleted),
  }
}

export const toPayingWallet = (store: Store, wallet: Wallet): PayingWallet => ({
  walletAccountId: wallet.id,
  walletAccountAlias: wallet.alias,
  walletOwnerName: staffOf(store, wallet.ownerId).name,
  walletOwnerPhone: wallet.phone,
  walletPlatform: wallet.platform,
})

export function toAgentPay({ store, me }: Context, payment: AgentPayment): AgentPayRecord {
  const applications = applicationsOf(store, payment)
  const first = applications[0]!
  const wallet = walletOf(store, payment)
  const { outcome } = payment
  const flows = outcome?.how === 'paid' ? applications.map(({ flowId }) => store.billFlows.get(flowId)!) : []
  return {
    ...toPayee(payment.payee),
    ...toPayingWallet(store, wallet),
    ...auditOf(store, me, first.id),
    id: payment.id,
    billId: first.billId,
    status: agentPayStatus(payment),
    sceneStatus: flag(holderOf(store, payment)),
    paymentMode: paymentModeOf(store, payment),
    isAllowRebindBankCard: flag(outcome?.how === 'stranded'),
    isGetWalletPayAuth: flag(authorisationOf(wallet, me.employee.empId)?.operationList.includes(Grant.transfer)),
    isDelete: flag(payment.isDeleted),
    amount: payment.amount,
    handlingFee: payment.fee,
    handlingFeeBearer: payment.payeeFee ? FeePayer.payee : FeePayer.company,
    payeeHandlingFee: payment.payeeFee,
    payeeServiceFee: 0,
    feeSummary: nameAfter(applications.flatMap(({ parts }) => parts)),
    fullAddress: addressOfBill(store, billOf(store, first)),
    payDetailList: applications.flatMap(application => paidLines(store, application)),
    feeFlowList: flows.map(flow => ({
      id: flow.id,
      totalMoney: amountsOf(flow).money,
      practicalTime: flow.practicalTime,
      payVoucherList: filesByIds(store, flow.voucherIds),
    })),
    applyTime: payment.createTime,
    bankRemark: payment.bankRemark,
    reason: outcome?.reason,
    receiptUrl: filesByIds(store, payment.receiptFileId ? [payment.receiptFileId] : [])[0]?.origin,
  }
}
