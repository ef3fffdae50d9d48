// Bills that are paid from the shop's wallet into another.
import { payMethodTag } from '@/areas/fees/rules/payment'
import { billOnlinePayStart, getBillOnlinePayInfo } from '@/areas/wallet/api/transactions'
import { BelongType } from '@/areas/wallet/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { methodByTag } from '../bills/bills'
import { staffOf } from '../houses/staff'
import { paymentPurpose, startPayment } from '../wallet/payments'
import { findApplication } from './applicationLists'
import { requirePayable, settleApplication } from './applications'
import { billOf, payingWallet } from './state'

/** Of two people who confirm it, the second is refused here, and their money stays. */
const ofApplication = paymentPurpose('billPayment', (store, id, transaction) => {
  const application = store.paymentApplications.get(id)!
  requirePayable(store, application)
  settleApplication(store, application, {
    methodId: methodByTag(payMethodTag.platform),
    empId: transaction.request!.empId,
    serialNo: transaction.id,
    note: application.remarks,
    voucherIds: application.fileIds,
  })
})

function between(context: Context, id: string) {
  const { store } = context
  const application = findApplication(context, id)
  const payee = store.wallet.accounts.get(application.toWalletId) ?? fail('收款钱包不存在')
  return { application, payee, payer: payingWallet(store, application) ?? fail('该部门未开通线上付款') }
}

export const walletPaymentHandlers = withRight('mk_finance_bill_fk', [
  answer(getBillOnlinePayInfo, ({ id }, context) => {
    const { store } = context
    const { application, payer, payee } = between(context, id)
    return {
      totalMoney: -application.money,
      payWalletAccountId: payer.id,
      payWalletAccountAlias: payer.alias,
      payWalletAccountOwnerName: staffOf(store, payer.ownerId).name,
      payWalletAccountOwnerPhone: payer.phone,
      payWalletIsBindPhone: flag(payer.isPhoneBound),
      recvWalletAccountAlias: payee.alias,
      recvWalletAccountOwnerName: staffOf(store, payee.ownerId).name,
      recvWalletAccountOwnerPhone: payee.phone,
    }
  }),

  answer(billOnlinePayStart, (query, context) => {
    const { application, payer, payee } = between(context, query.billBizId)
    requirePayable(context.store, application)
    const payment = {
      walletId: payer.id,
      payeeId: payee.id,
      type: BelongType.transfer,
      amount: application.money,
      summary: billOf(context.store, application).name,
      billId: application.billId,
      purpose: ofApplication(application.id),
    }
    return startPayment(context, payment, query)
  }),
])
