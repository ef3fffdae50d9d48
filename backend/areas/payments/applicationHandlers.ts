/*
 * Carries out what users do with payment applications: recording an offline payment, paying
 * online, cancelling, deleting, changing the payee, and applying again for one already paid. A
 * request passes a check of rights, then `findApplication`, then a guard such as `requirePayable`,
 * before anything about the application changes. The changes themselves are mostly left to
 * `settleApplication`, `addAgentPayment`, `endApplication` and `applyForPayment`. Online payments
 * that aren't merged and cancellations go through `eachByItself`, so one refusal doesn't stop the
 * rest. The previews write nothing and only fill the forms for a new application.
 */
import type { PayeeInfo } from '@/areas/bills/api/settlement'
import { FlowStatus, Rest } from '@/areas/bills/codes'
import { systemMethods } from '@/areas/fees/rules/payment'
import {
  applyForAgentPay,
  batchApplyForAgentPay,
  batchCancelPaymentApply,
  batchPayOffline,
  deleteApplication,
  getCollectionAccount,
  getOnlinePayBankRemark,
  payAgain,
  payOffline,
  previewPayingAgain,
  previewRestart,
  type AgentPayTerms,
  type OfflinePayment,
} from '@/areas/payments/api/applications'
import { payeeEdit } from '@/areas/payments/api/payee'
import { NoticeType, NoticeWho } from '@/areas/payments/codes'
import { parseDate } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight, withRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, Refusal, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import { addBill, logBill, openBill, spreadOver, stateOf } from '../bills/bills'
import { nameAfter, toLine } from '../bills/entering'
import { requireDay, requireMethod, requirePaidTime, requireReason } from '../bills/guards'
import { keepersOf } from '../bills/state'
import { toFee } from '../bills/views'
import { staffOf } from '../houses/staff'
import { notify } from '../messages/messages'
import { collectingWallet } from '../wallet/state'
import { addAgentPayment } from './agentPayments'
import { findApplication } from './applicationLists'
import { applyForPayment, endApplication, requireApproved, requirePayable, settleApplication } from './applications'
import { chosen } from './filters'
import type { PaymentApplication } from './model'
import { billOf, feeTermsOf, payingWallet } from './state'
import { toPayee } from './views'

const CANCELLED_MESSAGE = 30

/**
 * Only the card number is demanded here. `payeeEdit` relies on that when it takes the last four
 * digits for its log entry.
 */
function requirePayee(payee: PayeeInfo): PayeeInfo {
  return payee.bankCardNo ? payee : fail('请输入收款账号')
}

/**
 * Serves the single and the batch request alike. Method, time, serial number, note and vouchers
 * are given once and recorded on every chosen application. A refusal isn't collected here but ends
 * the request.
 */
function recordOffline(idList: string[], query: OfflinePayment, context: Context): void {
  const { store, me } = context
  requireRight(context, 'mk_payment_apply_xxyf')
  for (const application of chosen(idList, id => findApplication(context, id))) {
    // An application that is already paid, ended or held by an online payment must not be booked a
    // second time.
    requirePayable(store, application)
    settleApplication(store, application, {
      empId: me.employee.empId,
      methodId: requireMethod(query.paymentMethod, systemMethods),
      time: requirePaidTime(store, query.practicalTime),
      serialNo: query.txSerialNo,
      note: query.paymentRemarks,
      voucherIds: query.paymentAnnexIdList,
      status: FlowStatus.toEnter,
    })
  }
}

function payOnline({ store, me }: Context, applications: PaymentApplication[], terms: AgentPayTerms): void {
  // The Set leaves one entry for each distinct wallet, and undefined counts as one too. If no
  // application has a wallet, the check below passes and `addAgentPayment` refuses; a mix of some
  // with and some without is refused here as different wallets.
  const [wallet, ...others] = new Set(applications.map(one => payingWallet(store, one)))
  if (others.length) fail('付款钱包不同的申请不可合并付款')
  // All are checked before the payment is made, so a single one that can't be paid stops a merged
  // payment as a whole.
  for (const application of applications) requirePayable(store, application)
  const { bankRemark, isInviteConfirm } = terms
  // Only the value 1 asks for an invitation; a missing value means none.
  addAgentPayment(store, applications, { empId: me.employee.empId, wallet, bankRemark, invites: isInviteConfirm === 1 })
}

/** One that is refused holds up no other; where none is left, it says why. */
function eachByItself(applications: PaymentApplication[], handle: (application: PaymentApplication) => void): void {
  // Nothing is undone for an application that is refused, so `handle` has to make its checks
  // before its first write.
  const refusals: Refusal[] = []
  for (const application of applications) {
    try {
      handle(application)
    } catch (error) {
      // Only a `Refusal` is an answer about this one application. Another error breaks off the
      // loop and goes up unchanged.
      if (!(error instanceof Refusal)) throw error
      refusals.push(error)
    }
  }
  // With one refused out of three, the request succeeds and the refusal isn't reported. With three
  // out of three, the first refusal is thrown.
  if (refusals.length === applications.length) throw refusals[0]!
}

function tellOfCancellation(store: Store, application: PaymentApplication, whom: number[], ways: number[]): void {
  // Must run after `endApplication`, because the text quotes the reason stored in `ended`.
  const { id, empId, payee, money, ended } = application
  const people = {
    [NoticeWho.applicant]: empId,
    [NoticeWho.maintainer]: keepersOf(store, billOf(store, application)).maintainerId,
  }
  // An applicant who also maintains the bill is told once. A code that stands for nobody here, or
  // a bill without a maintainer, gives undefined and is filtered out.
  const empIds = [...new Set(whom.map(who => people[who as keyof typeof people]))].filter(Boolean)
  const content = `付给${payee.name}的${formatYuan(money)}付款申请已取消：${ended!.reason}`
  if (ways.includes(NoticeType.message))
    notify(store, empIds, { type: 'bill', subType: CANCELLED_MESSAGE, title: '付款申请已取消', content, about: { id } })
  // The ways don't exclude each other: whoever chose both sends a message and a text to each
  // person.
  if (ways.includes(NoticeType.sms))
    for (const one of empIds) store.send({ to: staffOf(store, one).phone, text: content })
}

/**
 * The part that both previews have in common; each adds its own payee, files and lines.
 */
function toPreview(store: Store, application: PaymentApplication) {
  const bill = billOf(store, application)
  return {
    billId: bill.id,
    deptId: keepersOf(store, bill).deptId,
    billComment: bill.comment,
    billRemindDate: bill.remindAt,
    applyRemarks: application.remarks,
  }
}

function paidApplication(context: Context, id: string): PaymentApplication {
  // The right is checked in here, so the preview and `payAgain` itself both depend on calling this
  // before they do anything else.
  requireRight(context, 'mk_finance_bill_sqfk')
  const application = findApplication(context, id)
  // `settleApplication` sets `flowId` when it books the money, so its presence means paid.
  return application.flowId ? application : fail('只有已付款的申请可以再次付款')
}

/**
 * A single offline payment is a batch of one and so passes the same checks.
 */
export const applicationHandlers = [
  answer(payOffline, (query, context) => recordOffline([query.id], query, context)),
  answer(batchPayOffline, (query, context) => recordOffline(query.idList, query, context)),

  ...withRight('mk_payment_apply_fqxsdf', [
    answer(getCollectionAccount, ({ deptId }, { store, me }) => {
      const wallet = collectingWallet(store, me.enterprise.tenantId, deptId)
      // Without a collecting wallet for the department, `onlinePayment` carries no settings.
      return {
        onlinePayment: wallet && {
          isOpen: 1,
          walletAccountId: wallet.id,
          walletAccountAlias: wallet.alias,
          walletAccountPlatform: wallet.platform,
          payeeAgentPayHandlingFeePercent: feeTermsOf(wallet).payeeShare,
        },
      }
    }),
    answer(getOnlinePayBankRemark, ({ id }, context) => nameAfter(findApplication(context, id).parts)),
    answer(applyForAgentPay, ({ id, walletAccountId, ...terms }, context) => {
      const application = findApplication(context, id)
      // The wallet sent along is only compared, never used to choose one: `payOnline` derives the
      // paying wallet from the application again. A user whose form shows an outdated wallet is
      // stopped here.
      if (payingWallet(context.store, application)?.id !== walletAccountId) fail('请选择钱包账户')
      payOnline(context, [application], terms)
    }),
    answer(batchApplyForAgentPay, ({ idList, isMergePay, ...terms }, context) => {
      const applications = chosen(idList, id => findApplication(context, id))
      // Merged, three applications become one payment and must share account and wallet. Otherwise
      // they become up to three payments, and those refused are left out.
      if (isMergePay) payOnline(context, applications, terms)
      else eachByItself(applications, application => payOnline(context, [application], terms))
    }),
  ]),

  answer(batchCancelPaymentApply, ({ idList, reason, noticeWhoList = [], noticeTypeList = [] }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_payment_apply_zwwx')
    // Checked ahead of the loop, since a missing reason concerns the whole request and not one
    // application.
    const why = requireReason(reason, '请输入取消申请原因')
    eachByItself(
      chosen(idList, id => findApplication(context, id)),
      application => {
        // `endApplication` refuses only what is paid or already ended, so an application still
        // waiting for approval has to be stopped here.
        requireApproved(store, application)
        endApplication(store, application, me.employee.empId, why)
        tellOfCancellation(store, application, noticeWhoList, noticeTypeList)
      },
    )
  }),

  answer(deleteApplication, ({ id }, context) => {
    requireRight(context, 'mk_payment_apply_sc')
    const application = findApplication(context, id)
    if (!application.ended) fail('只有无效的付款申请可以删除')
    // The record stays in the store: `findApplication` refuses it from now on, while the views can
    // still open it.
    application.isDeleted = true
  }),

  answer(payeeEdit, (query, context) => {
    const { store, me } = context
    requireRight(context, 'mk_payment_apply_xgskrxx')
    const application = findApplication(context, query.id)
    // The payee can change only while the application is approved and still pending.
    requirePayable(store, application)
    const { payeeType, idNo, paymentAccountType, bankAccountType, bankCardNo, bankName, branchBankName } = query
    const account = { paymentAccountType, bankAccountType, bankCardNo, bankName, branchBankName }
    // The payee is built anew and replaces the old one entirely, so a field that the query leaves
    // out is lost rather than kept.
    const payee = requirePayee({ ...account, payeeType, idNo, name: query.payeeName, phone: query.payeePhone })
    // The files that stay come first, then the ones sent along, each id once: from a and b, with a
    // removed and b and c sent, b and c remain.
    const kept = (application.fileIds ?? []).filter(id => !query.rmAnnexIdList.includes(id))
    const fileIds = [...new Set([...kept, ...query.annexList.map(({ id }) => id)])]
    Object.assign(application, { payee, fileIds, remarks: query.applyRemarks })
    logBill(
      store,
      billOf(store, application),
      me.employee.empId,
      '修改收款人',
      `${payee.name} 尾号${bankCardNo!.slice(-4)}`,
    )
  }),

  answer(previewRestart, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_payment_apply_cxfq')
    const application = findApplication(context, id)
    const row = openBill(store, application.billId)
    // The lines are those of the bill as it stands now, not the parts once applied for, and the
    // payee's fields are laid over the common ones.
    return {
      ...toPreview(store, application),
      ...toPayee(application.payee),
      detailList: row.state.lines.map(line => toFee(row, line)),
      annexList: filesByIds(store, application.fileIds),
    }
  }),

  answer(previewPayingAgain, ({ id }, context) => {
    const { store } = context
    const application = paidApplication(context, id)
    const { lines } = billOf(store, application)
    // Here the lines are the parts that were paid. A part carries the name of its subject but not
    // the id, which is looked up on the bill's line and stays undefined if that line is gone.
    return {
      ...toPreview(store, application),
      predictTime: today(store),
      payeeInfo: application.payee,
      annexInfoList: filesByIds(store, application.fileIds),
      billDetailList: application.parts.map(({ lineId, subjectName, direction, money }) => ({
        billDetailId: lineId,
        feeSubjectId: lines.find(line => line.id === lineId)?.subjectId,
        feeSubjectName: subjectName,
        feeDirection: direction,
        money,
        solution: Rest.remind,
      })),
    }
  }),

  /** The old bill is settled, so the money is owed on a new one. */
  answer(payAgain, (query, context) => {
    const { store, me } = context
    // Right and state are checked before the new bill is made.
    const old = billOf(store, paidApplication(context, query.sourcePaymentApplyId))
    // Lines without money are left out: 500, 0 and 200 give two lines.
    const lines = query.billDetailList.flatMap(({ feeSubjectId = '', feeDirection, money, comment }) =>
      money ? toLine({ feeSubjectId, feeDirection: feeDirection as 1 | 2, originalMoney: money, comment }) : [],
    )
    const { tenantId, source, sourceId, roomIds, address, customerId, payer, deptId, maintainerId, begin, end } = old
    // The copied fields include lists and objects. Cloning keeps a later change to the new bill
    // from reaching the old one.
    const bill = addBill(store, {
      ...structuredClone({
        tenantId,
        source,
        sourceId,
        roomIds,
        address,
        customerId,
        payer,
        deptId,
        maintainerId,
        begin,
        end,
      }),
      // An owner's share has its contract there, and with it the payee.
      cause: old.cause?.kind === 'split' ? old.cause : undefined,
      name: `${nameAfter(lines)}(再次付款)`,
      due: requireDay(query.predictTime, '应付日期'),
      remindAt: parseDate(query.billRemindDate)?.getTime(),
      comment: query.billComment,
      empId: me.employee.empId,
      lines,
    })
    // The settlings are worked out from the state of the new bill, so it has to be added first.
    // The application then goes through approval like any other; that the old one was approved
    // doesn't count.
    applyForPayment(store, me.employee, {
      bill,
      settlings: spreadOver(stateOf(store, bill), bill.id),
      payee: requirePayee(query.payeeInfo),
      remarks: query.applyRemarks,
      fileIds: query.annexList.map(({ id }) => id),
    })
  }),
]
