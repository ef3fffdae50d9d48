/*
 * Types and calls for receipts, from a preview through application and issue to refusal or
 * voiding. `previewReceiptApply` answers the form's fields together with the lines, which
 * `applyReceipt` takes as a form plus a list of items; `issueReceipt` takes the same form again
 * with the receipt's id. The interfaces build on one another, so a field added to `ReceiptNotice`
 * reaches the form, the preview, the record and the call that voids.
 */
import type { AuditStatus } from '@/areas/approvals/codes'
import type { Audit } from '@/areas/approvals/api'
import type { BillEntry } from '@/areas/bills/api/bills'
import type { ReceiptStatus, ReceiptType } from '@/areas/bills/codes'
import type { DateValue } from '@/core/date'
import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'

export interface ReceiptItem {
  /** That of the bill's line. */
  id: string
  feeSubjectName: string
  beginTime?: Stamp
  endTime?: Stamp
  /**
   * May be null as well as missing, so test for both before reckoning with it: null would count as
   * 0 in a sum, and undefined would make it NaN.
   */
  originalMoney?: Fen | null
  occurredMoney: Fen
  issueMoney?: Fen
  /** The most that `issueMoney` may be. */
  availableAmount: Fen
  defaultAmount?: Fen
  measurementInfo?: string
  paymentMethodName?: string
  practicalTime?: Stamp
}

/** Whether and where the customer is told. */
export interface ReceiptNotice {
  isSmsNotify: 0 | 1
  isEmailNotify: 0 | 1
  notifyPhone?: string
  notifyEmail?: string
}

export interface ReceiptForm extends ReceiptNotice {
  receiptType: ReceiptType
  customerName: string
  customerPhone: string
  fullAddress: string
  comment?: string
}

export interface ReceiptPreview extends ReceiptForm {
  deptId: string
  isApprovalFlow?: 0 | 1
  receiptDetailList: ReceiptItem[]
}

export interface ReceiptRecord extends ReceiptPreview, Audit {
  id: string
  status: ReceiptStatus
  isPreIssue?: number
  isDelete: 0 | 1
  totalMoney?: Fen
  applyEmpName?: string
  applyTime?: Stamp
  /** Why it was refused, and why it was voided: as it was sent. */
  rejectComment?: string
  invalidComment?: string
  billInfoList: { billId: string }[]
  jumpHouseId?: string
  /**
   * Indexed from `BillEntry`, so the type follows the bill's if that changes.
   */
  houseType?: BillEntry['houseType']
  companyLogo?: string
  issueSignet?: string
  invalidSignet?: string
}

export interface ReceiptQuery {
  fuzzyKeyword?: string
  id?: string
  status?: ReceiptStatus
  billType?: number
  applyBeginTime?: Stamp | DateValue
  applyEndTime?: Stamp | DateValue
  issueBeginTime?: Stamp | DateValue
  issueEndTime?: Stamp | DateValue
  receiptType?: ReceiptType
  isPreIssue?: number
  auditStatus?: AuditStatus
  minTotalMoney?: Fen
  maxTotalMoney?: Fen
  billDeptId?: string
  billMaintainerId?: string
  receiptApplyDeptId?: string
  receiptApplyEmpId?: string
}

/**
 * `isIncludeDetail` belongs to the fixed fields of the listing; its rows are typed as records
 * whose `receiptDetailList` is required.
 */
export const listReceipt = post<ReceiptQuery & PageQuery, Page<ReceiptRecord>>('/app2b/receipt/list', {
  always: { isIncludeDetail: 1, fuzzyQueryType: 0 },
})
export const getReceiptView = post<ById, ReceiptRecord>('/app2b/receipt/view')
export const getReceiptAuditView = post<ById, ReceiptRecord>('/app2b/receipt/audit_view')
export const listReceiptItems = post<ById, ReceiptItem[]>('/app2b/receipt/detail/list_by_receipt_id')
export const previewReceiptApply = post<{ idList: string[] }, ReceiptPreview>('/app2b/receipt/apply_preview')
/** Answers the new receipt's id. */
export const applyReceipt = change<ReceiptForm & { receiptApplyDetailList: ReceiptItem[] }, string>(
  '/app2b/receipt/apply',
)
/**
 * The lines go under `receiptIssueDetailList` here and under `receiptApplyDetailList` when
 * applying, so one payload can't serve both calls.
 */
export const issueReceipt = change<ReceiptForm & ById & { receiptIssueDetailList: ReceiptItem[] }>(
  '/app2b/receipt/issue',
)
/**
 * One comment covers the whole `idList`, while voiding takes a single receipt and also says
 * whether the customer is told.
 */
export const rejectReceipt = change<{ idList: string[]; rejectComment: string }>('/app2b/receipt/reject')
export const invalidReceipt = change<ReceiptNotice & { id: string; invalidComment: string }>('/app2b/receipt/invalid')
export const removeReceipt = change<ById>('/app2b/receipt/remove')
export const listBillViewByIds = post<{ idList: string[] }, (BillEntry & { comment?: string })[]>(
  '/app2b/bill/list_view_by_ids',
)
