import {
  applyBillPayment,
  exemptBill,
  handleBill,
  preHandleBill,
  type BillHandling,
  type BillPaymentApplication,
  type HandlingResult,
  type SettleLine,
} from '@/areas/bills/api/settlement'
import { FeeDirection, PaymentType, Rest } from '@/areas/bills/codes'
import { payMethodTag, systemMethods } from '@/areas/fees/rules/payment'
import { parseDate } from '@/core/date'
import type { Mark } from '@/core/marks'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { isIncomeShared } from '../coupons/actions'
import { applyForPayment, type NewApplication } from '../payments/applications'
import { feeTermsOf } from '../payments/state'
import { companyWallet } from '../wallet/access'
import { bookByHand } from './approvals'
import { methodByTag, openBill, type Settling } from './bills'
import { holdCoupons, withCoupons } from './coupons'
import { billToChange } from './changing'
import { findBill, requireMethod, requirePaidTime, tagOfMethod } from './guards'
import type { Bill } from './model'
import { beginTerminalPayment, terminalWallet } from './online'
import { walletOfShop } from './payment'
import { keepersOf, payerOf, stateOf } from './state'
import { isDepositLine } from './totals'
import { toBill } from './views'

const WAIVING: Mark = 'mk_finance_bill_msf'
const handlingMarks: Mark[] = ['mk_finance_bill_sk', 'mk_finance_bill_fk', 'mk_finance_bill_sqfk', WAIVING]

/** What the form's lines mean; a rest is waived only by those who may waive. */
function toSettlings(context: Context, bill: Bill, sent: SettleLine[] = []): Settling[] {
  const { lines } = openBill(context.store, bill.id).state
  return sent.map(({ billDetailId, money, solution }) => {
    const { open } = lines.find(({ line }) => line.id === billDetailId) ?? fail('费用明细不存在，请刷新后重试')
    const amount = requireAmount(money, '本次金额', { min: 0, max: open })
    const exempt = solution === Rest.waive ? open - amount : 0
    if (exempt) requireRight(context, WAIVING, '当前无【免收/免付】权限')
    return { billId: bill.id, lineId: billDetailId, money: amount, exempt }
  })
}

function takeRemarks(bill: Bill, comment: string | undefined, remindAt: number | null | undefined): void {
  Object.assign(bill, { comment: comment ?? bill.comment, remindAt: remindAt ?? undefined })
}

const paymentOf = (store: Store, { practicalTime, paymentNote, txSerialNo, payVoucherIdList }: BillHandling) => ({
  time: requirePaidTime(store, practicalTime),
  note: paymentNote,
  serialNo: txSerialNo,
  voucherIds: payVoucherIdList,
})

function handle(query: BillHandling, context: Context): HandlingResult {
  const { store, me } = context
  const isPayable = stateOf(store, findBill(context, query.billId)).outstanding < 0
  const bill = billToChange(context, query.billId, 'handle', isPayable ? { by: 'mk_finance_bill_fk' } : {})
  const settlings = toSettlings(context, bill, query.billDetailList)
  takeRemarks(bill, query.comment, query.remindDate)

  if (query.paymentType === PaymentType.wallet) {
    const toWalletId = query.recvWalletAccountId
    if (companyWallet(context, toWalletId) === walletOfShop(store, bill)) fail('收款钱包不能与付款钱包相同')
    const { payerName: name, payerPhone: phone } = payerOf(store, bill)
    const proof = { remarks: query.paymentNote, fileIds: query.payVoucherIdList }
    applyForPayment(store, me.employee, { bill, settlings, payee: { name, phone }, toWalletId, ...proof })
    return {}
  }
  const methodId = requireMethod(
    query.paymentMethod,
    systemMethods.filter(tag => tag !== payMethodTag.terminal),
  )
  const payment = { ...paymentOf(store, query), methodId, couponIds: query.couponInfo?.couponReceiveIdList }
  const reduced = withCoupons(store, bill, settlings, query.couponInfo)
  if (tagOfMethod(methodId) === payMethodTag.terminal)
    return beginTerminalPayment(store, bill, reduced, { ...payment, empId: me.employee.empId })
  holdCoupons(store, bill, payment.couponIds)
  bookByHand(store, me.employee, reduced, payment)
  return {}
}

function waive(query: BillHandling, context: Context): HandlingResult {
  const { store, me } = context
  const bill = billToChange(context, query.billId, 'waive')
  const isPayable = stateOf(store, bill).outstanding < 0
  const settlings = toSettlings(context, bill, query.billDetailList).map(({ money = 0, exempt = 0, ...line }) => ({
    ...line,
    exempt: money + exempt,
  }))
  takeRemarks(bill, query.comment, query.remindDate)
  const methodId = methodByTag(isPayable ? payMethodTag.waivedPayment : payMethodTag.waivedReceipt)
  if (query.paymentMethod !== methodId) fail('请选择支付途径')
  const { parts } = bookByHand(store, me.employee, settlings, { ...paymentOf(store, query), methodId })
  const deposits = bill.lines.filter(line => isDepositLine(line) && line.direction === FeeDirection.receive)
  return { showRefundDepositExemptNotice: parts.some(({ lineId }) => deposits.some(({ id }) => id === lineId)) }
}

/** What the form asks to have paid, and to whom. */
export function applicationFrom(context: Context, bill: Bill, query: BillPaymentApplication): NewApplication {
  const { payeeInfo: payee, annexList = [], applyRemarks: remarks } = query
  if (!payee.bankCardNo) fail('请输入收款账号')
  const settlings = toSettlings(context, bill, query.billDetailList)
  return { bill, settlings, payee, remarks, fileIds: annexList.map(({ id }) => id) }
}

export const settlementHandlers = [
  answer(preHandleBill, ({ id }, context) => {
    const { store } = context
    requireRight(context, handlingMarks)
    const bill = findBill(context, id)
    const entry = toBill(context, { bill, state: stateOf(store, bill) })
    const wallet = walletOfShop(store, bill)
    const agentPay = wallet && feeTermsOf(wallet)
    const { enterpriseName, ...payer } = payerOf(store, bill)
    return {
      ...payer,
      id,
      billName: entry.billName,
      payerName: enterpriseName ?? payer.payerName,
      // A payee's number goes into the application.
      payerPhone: entry.notOccurredMoney < 0 ? payer.payerPhone : entry.payerPhone,
      bizType: entry.bizType,
      bizId: entry.bizId,
      houseId: entry.jumpHouseId ?? '',
      fullAddress: entry.fullAddress,
      deptId: keepersOf(store, bill).deptId,
      comment: bill.comment,
      storeWalletAccountId: wallet?.id,
      detailList: entry.feeInfoList,
      extensionAttr: {
        storeWalletPlatform: wallet?.platform,
        personalAgentPayHandlingFee: agentPay && agentPay.fee - agentPay.payeeFee,
        hasSmartTerminal: flag(terminalWallet(store, bill)),
        isAllowRelateWalletFlow: flag(wallet),
        isOfflineReceiveAllocation: flag(isIncomeShared(store, bill.roomIds[0])),
      },
    }
  }),
  answer(handleBill, handle),
  answer(exemptBill, waive),
  answer(applyBillPayment, (query, context) => {
    const bill = billToChange(context, query.billId, 'handle', { by: 'mk_finance_bill_sqfk' })
    const application = applicationFrom(context, bill, query)
    takeRemarks(bill, query.billComment, parseDate(query.billRemindDate)?.getTime())
    const { auditFlag } = applyForPayment(context.store, context.me.employee, application)
    return { auditFlag }
  }),
]
