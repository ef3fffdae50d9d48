/*
 * Types and gateway calls for applications to pay out money on bills. They are listed and counted
 * with one query type, viewed as a fuller record, and then cancelled, deleted, recorded as paid
 * offline or handed on to be paid from a wallet. An old application can also serve as the start of
 * a new one, through a preview whose lines are edited and submitted again. Amounts typed `Fen` are
 * in hundredths of a yuan.
 */
import type { AuditStatus } from '@/areas/approvals/codes'
import type { FeeDirection } from '@/areas/bills/codes'
import type { CustomerType } from '@/areas/people/codes'
import type { Audit } from '@/areas/approvals/api'
import type { BillFee } from '@/areas/bills/api/bills'
import type { BillPaymentApplication, PayeeInfo, SettleLine } from '@/areas/bills/api/settlement'
import type { FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import { change, get, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import { BANK_REMARK_LENGTH, type ApplicationStatus } from '../codes'
import type { ApplicationPayee } from './payee'

/** What is paid of one line of a bill; without sign. */
export interface PaidLine {
  billId: string
  billDetailId: string
  feeSubjectName: string
  /**
   * `payAmount` has no sign, so the direction of the money has to be read from here.
   */
  feeDirection: FeeDirection
  payAmount: Fen
  beginTime: Stamp
  endTime: Stamp
}

export interface ApplicationRow extends ApplicationPayee, Audit {
  id: string
  status: ApplicationStatus
  statusName: string
  sceneStatus: number
  bizTypeName: string
  amount: Fen
  feeSummary: string
  predictTime: Stamp
  applyTime: Stamp
  sourceAddressList: { fullAddress: string }[]
}

/**
 * Extends the row, so code that shows a row can take a viewed record as well.
 */
export interface ApplicationRecord extends ApplicationRow {
  auditSubmitId: string
  billId: string
  deptId: string
  applyRemarks?: string
  feeList: PaidLine[]
  annexList: FileRecord[]
  receiverAccountPlatform?: number
  /** Set where it is paid into another wallet instead of an account. */
  recvWalletAlias?: string
  thirdStatus?: number
  billAgentPayId?: string
  practicalTime?: Stamp
  paymentMethodName?: string
  invalidTime?: Stamp
  invalidReason?: string
  isDelete: 0 | 1
}

export interface ApplicationQuery {
  fuzzyKeyword?: string
  fuzzyQueryType?: number | string
  id?: string
  searchDeptId?: string
  searchEmpId?: string
  houseDeptId?: string
  bizType?: number
  payeeType?: CustomerType
  status?: ApplicationStatus
  auditStatus?: AuditStatus
  applyTimeBegin?: Stamp | DateValue
  applyTimeEnd?: Stamp | DateValue
  predictTimeBegin?: Stamp | DateValue
  predictTimeEnd?: Stamp | DateValue
  practicalTimeBegin?: Stamp | DateValue
  practicalTimeEnd?: Stamp | DateValue
  invalidTimeBegin?: Stamp | DateValue
  invalidTimeEnd?: Stamp | DateValue
  amountMin?: Fen
  amountMax?: Fen
  paymentAccountType?: number
}

/**
 * The keys are built from the names in `ApplicationStatus`: a status named `paid` would give
 * `paidQuantity` and `paidTotalAmount`. A status added there therefore asks for two more numbers
 * here.
 */
export type ApplicationStat = Record<`${keyof typeof ApplicationStatus}${'Quantity' | 'TotalAmount'}`, number>

/**
 * Shared by the list and its counts, so a changed filter applies to both and the numbers keep
 * matching the rows.
 */
const ofList = { always: { isCompleteMatch: 0, screenType: 0, current: 1, size: 20 } }

export const listApplications = post<ApplicationQuery & PageQuery, Page<ApplicationRow>>(
  '/app2b/payment_apply/list',
  ofList,
)
export const countApplications = post<ApplicationQuery, ApplicationStat>('/app2b/payment_apply/status_stat', ofList)
export const viewApplication = post<ById, ApplicationRecord>('/app2b/payment_apply/view')
export const auditViewApplication = post<ById, ApplicationRecord>('/app2b/payment_apply/audit_view')
export const auditViewPaymentApply = post<ById, ApplicationRecord>('/app2b/bill/audit_view_payment_apply')
export const deleteApplication = change<ById>('/app2b/payment_apply/delete')

export const batchCancelPaymentApply = change<{
  idList: string[]
  reason: string
  noticeWhoList: number[]
  noticeTypeList: number[]
}>('/app2b/payment_apply/batch_cancel')

// Paying

export interface OfflinePayment {
  paymentMethod?: string
  practicalTime?: Day
  txSerialNo?: string
  paymentRemarks?: string
  paymentAnnexIdList?: string[]
  fileIds?: FileRecord[]
}

export const payOffline = change<OfflinePayment & ById>('/app2b/payment_apply/offline_pay')
/**
 * One set of payment details goes with the whole `idList`; applications that differ in method, day
 * or serial number need separate calls.
 */
export const batchPayOffline = change<OfflinePayment & { idList: string[] }>('/app2b/payment_apply/batch_offline_pay')

export interface RiskHistory {
  riskApplyList: ApplicationRow[]
  /** How far it looks back. */
  days: number
}

export interface UndoneHistory {
  currentPaymentApply: ApplicationRecord
  historyPaymentApplyList: ApplicationRow[]
}

export const listPaymentApplyRiskHistory = post<{ idList: string[] }, RiskHistory>(
  '/app2b/payment_apply/risk_history_list',
)
export const listUndoneHistory = post<ById, UndoneHistory>('/app2b/payment_apply/undone_history_list')
export const getOnlinePayBankRemark = post<ById, string>('/app2b/payment_apply/get_online_pay_bank_remark', {
  // Cut on reading, so that callers get a remark no longer than `BANK_REMARK_LENGTH`. The length
  // is counted in UTF-16 units, as `slice` does.
  read: remark => remark.slice(0, BANK_REMARK_LENGTH),
})

/**
 * A `payeeAgentPayHandlingFeePercent` of 60 stands for 0.6%, so divide by 10000 to get the factor
 * for an amount.
 */
export interface CollectionAccountConfig {
  isOpen?: number
  walletAccountId?: string
  walletAccountAlias?: string
  walletAccountPlatform?: number
  /** In hundredths of a percent. */
  payeeAgentPayHandlingFeePercent?: number
}

/**
 * `onlinePayment` may be missing from the answer, so test for it before reading the wallet.
 */
export const getCollectionAccount = get<{ deptId: string }, { onlinePayment?: CollectionAccountConfig }>(
  '/bizconfig/collection_account/view_by_dept?deptId',
)

export interface AgentPayTerms {
  isInviteConfirm?: number
  bankRemark?: string
}

/**
 * The paying wallet is named in this request, while the batch below has no field for one.
 */
export const applyForAgentPay = change<AgentPayTerms & { id: string; walletAccountId: string }>(
  '/app2b/payment_apply/agent_pay_apply',
)
/** Unless they are merged, one that can't be paid holds up no other: how each stands now tells of it. */
export const batchApplyForAgentPay = change<AgentPayTerms & { idList: string[]; isMergePay?: 1 }>(
  '/app2b/payment_apply/batch_agent_pay_apply',
)

// Making a new one of an old one

interface Preview {
  billId: string
  deptId: string
  billComment?: string
  billRemindDate?: Stamp
  applyRemarks?: string
}

/**
 * Not interchangeable with `AgainPreview`: here the payee's fields lie on the preview itself and
 * the lines are bill fees in `detailList`, while the other nests the payee in `payeeInfo`.
 */
export interface RestartPreview extends Preview, ApplicationPayee {
  detailList: BillFee[]
  annexList: FileRecord[]
}

/**
 * Both fields are omitted first because an interface can't make an inherited required field
 * optional.
 */
export interface AgainLine extends Omit<SettleLine, 'billDetailId' | 'money'> {
  /** Missing on a line that was added. */
  billDetailId?: string
  feeSubjectName?: string
  money?: Fen
  comment?: string
}

export interface AgainPreview extends Preview {
  billDetailList: AgainLine[]
  predictTime: Stamp
  payeeInfo: PayeeInfo
  annexInfoList: FileRecord[]
}

export const previewRestart = post<ById, RestartPreview>('/app2b/payment_apply/resubmit_preview')
export const previewPayingAgain = post<ById, AgainPreview>('/app2b/payment_apply/again_preview')
export const payAgain = change<
  Omit<BillPaymentApplication, 'billId' | 'billDetailList'> & {
    sourcePaymentApplyId: string
    /**
     * Takes the place of the omitted list of the same name. Without the `Omit`, the intersection
     * would still demand a `billDetailId` and `money` on lines that were just added.
     */
    billDetailList: AgainLine[]
    predictTime?: Stamp
  }
>('/app2b/payment_apply/again_submit')
