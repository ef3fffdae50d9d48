import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { PayeeOfApplication } from './api/payee'

declare module '@/core/navigation' {
  interface Screens {
    'pages/paymentApply/index': Plain
    'pages/paymentApply/detail': { query: { id: string } & FromMessage }
    'pages/paymentApply/editAccount': { query: { id: string }; input: PayeeOfApplication; result: true }
    'pages/paymentBill/index': Plain
    'pages/onlinePayment/index': Plain
    'pages/reimbursement/index': Plain
    'pages/receipt/index': Plain
    'pages/paymentApply/restartApply': { query: { id: string; returnPageNum?: number } }
    'pages/reimbursement/addReimbursement': { query: { type?: 'editIndex'; returnPageNum?: number; id?: string } }
  }
}
