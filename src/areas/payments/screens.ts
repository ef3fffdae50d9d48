import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { PayeeOfApplication } from './api/payee'

import type { AgentPaymentDraft } from '@/areas/bills/api/settlement'

declare module '@/core/navigation' {
  interface Screens {
    'pages/paymentApply/index': Plain
    'pages/paymentApply/detail': { query: { id: string } & FromMessage }
    'pages/paymentApply/editAccount': { query: { id: string }; input: PayeeOfApplication; result: true }
    'pages/paymentBill/index': Plain
    /** The wallet that a bill is paid into. */
    'pages/bill/selectWallet': { result: { id: string; alias?: string; name?: string; phone?: string } }
    /** Confirms the payment from the shop's wallet that `billBizId` stands for. */
    'pages/bill/confirmPayInfo': { query: { billId: string; billBizId: string; fromType: 'handleBill' | 'billDetail' } }
    /** Hands a bill to the agent payment; the result ends the form that it came from. */
    'pages/bill/paymentInfo': { input: AgentPaymentDraft; result: true }
    'pages/reimbursement/reimbursementDetail': { query: { id: string } }
    'pages/receipt/detail': { query: { id: string } }
    /** `receiptIdList`: the fee lines that the receipt is over. */
    'pages/receipt/confirmReceiptInfo': { query: { source: 'applyBillPreview' }; input: { receiptIdList: string[] } }
    'pages/onlinePayment/index': Plain
    'pages/reimbursement/index': Plain
    'pages/receipt/index': Plain
    'pages/paymentApply/restartApply': { query: { id: string; returnPageNum?: number } }
    'pages/reimbursement/addReimbursement': { query: { type?: 'editIndex'; returnPageNum?: number; id?: string } }
  }
}
