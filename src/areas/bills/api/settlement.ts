import type { CustomerType } from '@/areas/people/codes'
import type { Annex, FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { BillParty, FeeDirection, PaymentType, Rest } from '../codes'
import type { BillFee, Payer } from './bills'

/** A bill as the forms that settle it need it. */
export interface PreHandleBill extends Payer {
  id: string
  billName: string
  bizType: BillParty
  bizId: string
  houseId: string
  fullAddress: string
  deptId: string
  comment?: string
  paymentNote?: string
  payVoucherList?: FileRecord[]
  recvWalletAlias?: string
  /** The receiving wallet stands here for a reservation's deposit, and else in `extensionAttr`. */
  recvWalletAccountId?: string
  recvWalletName?: string
  recvWalletPhone?: string
  /** The wallet that a reservation's deposit can be paid out from. */
  storeWalletAccountId?: string
  detailList: BillFee[]
  extensionAttr: {
    isOfflineReceiveAllocation?: 0 | 1
    /** Of the wallet that the shop can pay from. */
    storeWalletPlatform?: number
    recvWalletAccountId?: string
    recvWalletName?: string
    recvWalletPhone?: string
    hasSmartTerminal?: 0 | 1
    isAllowRelateWalletFlow?: 0 | 1
    personalAgentPayHandlingFee?: Fen
  }
}

export interface SettleLine {
  billDetailId: string
  money: Fen
  /** 0 where the form leaves no choice. */
  solution: Rest | 0
  feeDirection?: FeeDirection
  feeSubjectId?: string
}

export interface PayeeInfo {
  payeeType?: CustomerType
  name?: string
  phone?: string
  idNo?: string
  paymentAccountType?: number
  bankAccountType?: number
  bankCardNo?: string
  bankName?: string
  branchBankName?: string
}

export interface BillHandling {
  billId: string
  billDetailList: SettleLine[]
  comment?: string
  paymentType: PaymentType
  paymentMethod?: string
  recvWalletAccountId?: string
  practicalTime?: Stamp | DateValue
  txSerialNo?: string
  paymentNote?: string
  /** The same of a meter's recharge. */
  addExplanation?: string
  payVoucherIdList?: string[]
  remindDate?: Stamp | null
  payeeInfo?: PayeeInfo
  fileIdList?: Annex[]
  applyRemarks?: string
  couponInfo?: { couponReceiveIdList: string[]; deductionAmount: Fen }
  extraScene?: { bizId: string; mark: 'house_book' }
}

export interface HandlingResult {
  /** To be scanned at the shop's terminal; the bill is settled once `transactionFlowId` is done. */
  posPayQrcodeContent?: string
  transactionFlowId?: string
  /** A deposit was waived, so it won't be paid back when the tenant leaves. */
  showRefundDepositExemptNotice?: boolean
}

export interface BillPaymentApplication {
  billId: string
  billDetailList: SettleLine[]
  payeeInfo: PayeeInfo
  applyRemarks?: string
  billComment?: string
  billRemindDate?: DateValue | null
  annexList: Annex[]
  /** Of an application that is made anew: the old one's files that it no longer has. */
  rmAnnexIdList?: string[]
}

/** What the form hands to the agent payment. */
export interface AgentPaymentDraft extends PreHandleBill {
  billDetailList: (SettleLine & BillFee)[]
  /** What is to be paid now; negative. */
  totalMoney: Fen
  payeeInfo: PayeeInfo
  paymentMethod?: string
}

export const preHandleBill = post<ById, PreHandleBill>('/app2b/bill/pre_handle', {
  fresh: true,
  // A shop without a wallet or a terminal may have nothing to say there.
  read: sent => ({ extensionAttr: {}, ...sent }),
})
export const handleBill = change<BillHandling, HandlingResult>('/app2b/bill/handle')
/** The lines' amounts are waived instead of paid. */
export const exemptBill = change<BillHandling, HandlingResult>('/app2b/bill/exempt')
export const applyBillPayment = change<BillPaymentApplication, { auditFlag: 0 | 1 }>('/app2b/bill/apply_payment')
/** Settles the bill with money that has reached the wallet already. */
export const relateBillWalletFlow = change<{
  billId: string
  walletFlowId: string
  amount: Fen
  completedTime?: Stamp
}>('/app2b/bill/relate_wallet_flow')
