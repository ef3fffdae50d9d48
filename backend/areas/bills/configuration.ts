import { off, type Configuration } from '../../core/companySettings'
import { entryId } from '../../core/dictionaries'

const paidBy = (method: string) => ({ required: 1, default: entryId('payMethod', method) })

export const configuration: Configuration = {
  fields: { 'finance.default': { paymentMethod: paidBy('现金'), collectionPaymentMethod: paidBy('现金') } },
  departments: {
    // The shop in Binjiang takes no cash, wants proof of every payment, and pays only whom the bill names.
    d112: {
      fields: {
        'finance.default': {
          paymentMethod: paidBy('银行转账'),
          collectionPaymentMethod: paidBy('支付宝'),
          paymentNoteReceived: { required: 1 },
          paymentNotePaid: { required: 1 },
          payVoucherListPaid: { required: 1 },
        },
      },
      decisions: { FINANCE_BILL_ALLOW_RECEIVE_PAYMENT_EDIT: off },
    },
  },
}
