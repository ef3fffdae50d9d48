import type { Fen } from '@/core/money'
import type { AliasTable, Plain } from '@/core/navigation'
import type { AgentPaymentDraft } from '@/areas/bills/api/settlement'
import type { FromMessage } from '@/areas/messages/screens'
import type { ReceivingWallet } from '@/areas/wallet/api/accounts'
import type { AgentPayRecord, FormerPayee } from './api/agentPay'
import type { ApplicationRecord, ApplicationRow, UndoneHistory } from './api/applications'
import type { PayeeOfApplication } from './api/payee'
import type { ChosenLine } from './rules/receipts'

const online = { desk: 'online' } as const

export const aliases = {
  'pages/onlinePayment/index': { route: 'pages/paymentBill/index', query: online },
  'pages/onlinePayment/detail': { route: 'pages/paymentBill/billDetail', query: online },
  'pages/onlinePayment/payment': { route: 'pages/paymentBill/payConfirm', query: online },
  'pages/paymentBill/payListConfirm': { route: 'pages/paymentBill/payConfirm' },
  'pages/paymentBill/searchInfo': { route: 'pages/bill/searchInfo' },
  'pages/paymentBill/advancePaymentSearch': { route: 'pages/bill/searchInfo', query: { kind: 'advance' } },
  'pages/paymentBill/associatedPipeline': { route: 'pages/bill/associatedPipeline' },
  'pages/paymentBill/selectWallet': { route: 'pages/bill/selectWallet' },
  'pages/paymentBill/depositItems': { route: 'pages/bill/depositItems' },
  'pages/paymentApply/resubmitApply': { route: 'pages/paymentApply/restartApply', query: { operateType: 'resubmit' } },
  'pages/reimbursement/selectProject': { route: 'pages/bill/selectProject' },
  'pages/reimbursement/searchInfo': { route: 'pages/bill/searchInfo', query: { kind: 'claim' } },
  'pages/reimbursement/houseListAddress': { route: 'pages/bill/houseListAddress' },
} as const satisfies AliasTable

type Desk = { desk?: 'online' }

declare module '@/core/navigation' {
  interface Screens {
    'pages/paymentApply/index': Plain
    'pages/paymentApply/detail': { query: { id: string } & FromMessage }
    'pages/paymentApply/editAccount': { query: { id: string }; input: PayeeOfApplication; result: true }
    'pages/paymentApply/batchOfflineProcess': { query: { from?: 'detail' }; input: ApplicationRow[]; result: true }
    'pages/paymentApply/onlineProcess': { query: { id: string }; input: ApplicationRecord }
    'pages/paymentApply/mergeProcess': { query: { id: string }; input: UndoneHistory }
    /** Makes an application anew that has ended; with `operateType`, one that was paid. */
    'pages/paymentApply/restartApply': {
      query: { id: string; returnPageNum?: number; operateType?: 'resubmit' }
      result: true
    }

    /** The wallet that a bill is paid into. */
    'pages/bill/selectWallet': { result: ReceivingWallet }
    /** Confirms the payment from the shop's wallet that `billBizId` stands for. */
    'pages/bill/confirmPayInfo': { query: { billId: string; billBizId: string; fromType: 'handleBill' | 'billDetail' } }
    /** Hands a bill to the agent payment; the result ends the form that it came from. */
    'pages/bill/paymentInfo': { input: AgentPaymentDraft; result: true }
    'pages/bill/payeeList': { result: FormerPayee }

    'pages/paymentBill/index': { query: Desk }
    'pages/paymentBill/billDetail': { query: { id: string } & Desk & FromMessage }
    /** Pays payments of one wallet together. */
    'pages/paymentBill/payConfirm': { query: Desk; input: AgentPayRecord[]; result: true }
    'pages/paymentBill/changeCard': { query: { id: string }; input: AgentPayRecord }

    'pages/receipt/index': Plain
    'pages/receipt/detail': { query: { id: string } }
    /** Issues the receipt `id`, or makes one over the fee lines that it is given, each up to its available amount. */
    'pages/receipt/confirmReceiptInfo': {
      query: { source?: 'applyBillPreview'; id?: string }
      input?: ChosenLine[]
    }
    'pages/receipt/receiptResult': { input: { id: string; isIssued: boolean } }

    'pages/reimbursement/index': Plain
    'pages/reimbursement/reimbursementDetail': { query: { id: string; goType?: string } }
    'pages/reimbursement/addReimbursement': {
      query: { type?: 'addIndex' | 'editIndex'; returnPageNum?: number; id?: string }
      result: true
    }
    /** `type`: 1 the remark, 2 the vouchers. */
    'pages/reimbursement/editReimbursement': { query: { id: string; type: 1 | 2 } }
    /** `most` is what can still be billed. */
    'pages/reimbursement/addBill': { query: { id: string; most?: Fen }; result: true }
  }
  interface Aliases {
    payments: typeof aliases
  }
}
