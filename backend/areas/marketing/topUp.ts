// Coins and deposit are bought out of a wallet, and arrive when its money has moved.
import { ChangeType, equityTypes, type EquityType } from '@/areas/marketing/codes'
import { applyUniversalPayment } from '@/areas/wallet/api/transactions'
import { BelongType } from '@/areas/wallet/codes'
import { requireAmount, withRight } from '../../checks'
import { answer, fail } from '../../context'
import { paymentPurpose, startPayment } from '../wallet/payments'
import { book } from './equity'

/**
 * `kind` is the id that the handler below passed as `String(id)`, turned back into a number here.
 * The coins or deposit are booked here and not in the handler, which merely starts the payment.
 */
const topUp = paymentPurpose('promotionTopUp', (store, kind, { tenantId, amount, summary }) => {
  book(store, { tenantId, equityType: Number(kind) as EquityType, changeType: ChangeType.income, amount, summary })
})

export const topUpHandlers = withRight('mk_extension_marketing', [
  answer(applyUniversalPayment, ({ accountId, amount, equityType, ...authority }, context) => {
    // An equity type that is not in the list is refused before a payment exists, so `topUp` is
    // handed known ids.
    const { id, name } = equityTypes.find(type => type.id === equityType) ?? fail('请选择充值类型')
    const payment = {
      walletId: accountId,
      type: BelongType.transfer,
      amount: requireAmount(amount, '充值金额'),
      party: '推广账户',
      summary: `${name}充值`,
      purpose: topUp(String(id)),
    }
    // What is left of the request in `authority` goes on untouched to the payment.
    return startPayment(context, payment, authority)
  }),
])
