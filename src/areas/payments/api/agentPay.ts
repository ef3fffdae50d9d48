import type { AuditStatus } from '@/areas/approvals/codes'
import type { CustomerType } from '@/areas/people/codes'
import type { Audit } from '@/areas/approvals/api'
import type { BillPaymentApplication } from '@/areas/bills/api/settlement'
import type { Authority, StartedTransaction } from '@/areas/wallet/api/transactions'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { AgentPayStatus, PaymentMode } from '../codes'
import type { PaidLine } from './applications'
import type { ApplicationPayee } from './payee'

export interface PayingWallet {
  walletAccountId: string
  walletAccountAlias: string
  walletOwnerName: string
  walletOwnerPhone: string
  walletPlatform: number
}

/** A payment from one of the company's wallets to somebody's account. */
export interface AgentPayRecord extends Partial<PayingWallet>, ApplicationPayee, Audit {
  id: string
  billId: string
  status: AgentPayStatus
  /** 1 while a transaction that is still to be confirmed holds it. */
  sceneStatus: 0 | 1
  paymentMode: PaymentMode
  isAllowRebindBankCard: 0 | 1
  isGetWalletPayAuth: 0 | 1
  isDelete: 0 | 1
  amount: Fen
  /** The whole fee, of which `payeeHandlingFee` is taken off what the payee gets. */
  handlingFee?: Fen
  handlingFeeBearer: number
  payeeHandlingFee?: Fen
  payeeServiceFee?: Fen
  feeSummary: string
  fullAddress: string
  payDetailList: PaidLine[]
  feeFlowList: { id: string; totalMoney: Fen; practicalTime: Stamp; payVoucherList: FileRecord[] }[]
  applyTime: Stamp
  bankRemark?: string
  /** Why it has failed, or was cancelled. */
  reason?: string
  receiptUrl?: string
}

export interface AgentPayWalletGroup extends PayingWallet {
  agentPayList: AgentPayRecord[]
}

export interface AgentPayQuery {
  fuzzyKeyword?: string
  id?: string
  status?: AgentPayStatus
  auditStatus?: AuditStatus
  applyTimeBegin?: Day
  applyTimeEnd?: Day
  payTimeBegin?: Day
  payTimeEnd?: Day
  amountMin?: Fen
  amountMax?: Fen
  payeeType?: CustomerType
  bizType?: number
  applicantDeptId?: string
  applicantId?: string
  walletAccountIdList?: string[]
}

export type AgentPayStat = Record<`${'pending' | 'inPayment' | 'paid' | 'fail' | 'invalid'}Quantity`, number>

export interface FormerPayee {
  name: string
  phone?: string
  idNo?: string
  bankName?: string
  bankCardNo: string
}

export const applyAgentPay = change<
  Pick<BillPaymentApplication, 'billId' | 'billDetailList' | 'payeeInfo'> & {
    paymentMethod?: string
    paymentNote?: string
  }
>('/app2b/bill_agent_pay/apply')
export const listAgentPayPayees = post<{ fuzzyKeyword: string }, FormerPayee[]>('/app2b/bill_agent_pay/list_payee', {
  always: { fuzzyQueryType: 1, size: 50 },
})

const listed = { always: { fuzzyQueryType: 0, sort: '', order: '', current: 1, size: 10 } }

/** Without a status: all that are still to be paid. */
export const listPendingAgentPay = post<AgentPayQuery, AgentPayWalletGroup[]>('/app2b/bill_agent_pay/list_pending', {
  ...listed,
  // The wallet stands once, at the head of its payments. Whatever else a group says is its own.
  read: groups =>
    groups.map(group => {
      const { walletAccountId, walletAccountAlias, walletOwnerName, walletOwnerPhone, walletPlatform } = group!
      const wallet = { walletAccountId, walletAccountAlias, walletOwnerName, walletOwnerPhone, walletPlatform }
      return { ...wallet, agentPayList: group!.agentPayList?.map(payment => ({ ...payment, ...wallet })) }
    }) as AgentPayWalletGroup[],
})
export const listAgentPay = post<AgentPayQuery & PageQuery, Page<AgentPayRecord>>('/app2b/bill_agent_pay/list', listed)
export const countAgentPay = post<AgentPayQuery, AgentPayStat>('/app2b/bill_agent_pay/list_stat', listed)
/** Of a payment that is still to be paid, the wallet may be missing: see `viewPayment`. */
export const viewAgentPay = post<ById, AgentPayRecord>('/app2b/bill_agent_pay/view', { fresh: true })

/** Holds the payments under `submitBatchNo` until their transaction is confirmed, released or has lapsed. */
export const applyAgentPayToPay = change<
  Authority & { agentPayIdList: string[]; submitBatchNo?: string },
  StartedTransaction & { submitBatchNo: string }
>('/app2b/bill_agent_pay/apply_to_pay')
/** `str` is the number of a batch, or the id of one of its payments. */
export const cancelPay = change<{ str: string }>('/app2b/bill_agent_pay/release', { repeatable: true })
/** The text of the code by which the transaction is confirmed. */
export const registerAgentPayScan = change<{ transactionFlowId: string }, string>('/wallet/biz/agent_pay_scan_reg', {
  always: { source: 1, transactionVerifyMethod: 3 },
  repeatable: true,
})

export const cancelAgentPay = change<{ id: string; reason: string }>('/app2b/bill_agent_pay/cancel')
export const batchCancelAgentPay = change<{ idList: string[]; reason: string }>('/app2b/bill_agent_pay/batch_cancel')
export const deleteAgentPay = change<ById>('/app2b/bill_agent_pay/delete')
export const invitePayee = change<ById>('/app2b/bill_agent_pay/invite_confirm', { repeatable: true })
export const rebindBankCard = change<{ id: string; bankCardNo: string; bankName: string; reservedPhone?: string }>(
  '/app2b/bill_agent_pay/rebind_bank_card',
)

/** Afterwards the record has its `receiptUrl`. */
export const fetchPaymentReceipt = change<ById>('/app2b/bill_agent_pay/downloadReceiptById', { repeatable: true })
export const mailPaymentReceipt = change<{ id: string; email: string; fileUrl: string }>(
  '/app2b/bill_agent_pay/share_receipt_by_email',
  { repeatable: true },
)
