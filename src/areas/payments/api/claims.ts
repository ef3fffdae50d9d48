/*
 * Types and calls for claiming expenses back, from filing a claim to paying it out. A form goes
 * out through `addReimbursement`, comes back as a `ClaimRecord` from the list or the audit view,
 * is judged by `operateReimbursement` or its batch form, and can have a bill added to it. Reads
 * are built with `post` and writes with `change`. Files come in as whole records but go out as
 * ids, so a record's lines need converting before they are sent again.
 */
import type { AuditStatus } from '@/areas/approvals/codes'
import type { Audit } from '@/areas/approvals/api'
import type { Payer } from '@/areas/bills/api/bills'
import type { SentLine } from '@/areas/bills/api/editing'
import type { BillParty, FeeDirection } from '@/areas/bills/codes'
import type { FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import { change, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ClaimStatus, ClaimVerdict } from '../codes'

/** One expense of a claim. */
export interface Expense {
  /** Missing until it is stored. */
  id?: string
  feeDirection: FeeDirection
  feeSubjectId?: string
  feeSubjectName?: string
  originalMoney?: Fen
  expendTime?: Day | DateValue
  beginTime?: Day | DateValue
  endTime?: Day | DateValue
  costDescription?: string
  fileList: FileRecord[]
}

/**
 * `fileIdList` is required here, so an `Expense` can't be passed on as it is: each file of
 * `fileList` has to be reduced to its id first.
 */
export type SentExpense = Omit<Expense, 'fileList'> & { fileIdList: string[] }

/** A line of a stored claim. */
export interface StoredExpense extends Omit<SentExpense, 'expendTime' | 'beginTime' | 'endTime'> {
  /**
   * An interface may not change an inherited property to an incompatible type, so the three times
   * are omitted above and declared anew with `Stamp` in place of `Day`.
   */
  expendTime?: Stamp | DateValue
  beginTime?: Stamp | DateValue
  endTime?: Stamp | DateValue
}

/** Who bears the cost, and who claims it. */
export interface ClaimParties {
  bizType: BillParty
  projectId?: string
  projectName?: string
  houseId?: string
  housePid?: string
  houseAlias?: string
  fullAddress?: string
  /** The house or the project. */
  bizId?: string
  /** Of the house. */
  maintainerId?: string
  applyDeptId: string
  applyDeptName: string
  applyId: string
  applyEmpName: string
}

/** Its approval is found by its id: `withApproval`. */
export interface ClaimRecord extends ClaimParties, Partial<Payer>, Omit<Audit, 'auditInstanceId'> {
  id: string
  reimbursementNo: string
  status: ClaimStatus
  isDelete: 0 | 1
  cityName?: string
  applyPhone: string
  createTime: Stamp
  comment: string
  fileList: FileRecord[]
  /** The subjects of its lines, joined by "、". */
  feeName: string
  feeInfoList: Expense[]
  /** Why it was refused. */
  operationComment?: string
}

export interface ClaimQuery {
  fuzzyKeyword?: string
  id?: string
  status?: ClaimStatus
  order?: string
  bizType?: number
  searchDeptId?: string
  searchEmpId?: string
  applyBeginDate?: Stamp | DateValue
  applyEndDate?: Stamp | DateValue
  totalMoneyRangeStart?: Fen
  totalMoneyRangeEnd?: Fen
  feeSubjectIdList?: string[]
  auditStatus?: AuditStatus
  auditPassBeginTime?: Stamp | DateValue
  auditPassEndTime?: Stamp | DateValue
}

/**
 * Spells out four keys: `pendingMoney`, `processingMoney`, `completedMoney` and `rejectMoney`. The
 * last differs from the `refused` of `ClaimStatus`, and voided claims have no sum, so a status
 * name can't simply be turned into a key.
 */
export type ClaimStat = Record<`${'pending' | 'processing' | 'completed' | 'reject'}Money`, Fen>

interface SentParties extends ClaimParties, Omit<Partial<Payer>, 'bankAccountType'> {
  /** Empty unless it is a bank card. */
  bankAccountType?: number | ''
}

export interface ClaimForm extends SentParties {
  reimbursementNo?: string
  comment?: string
  fileIdList: string[]
  feeInfoList: SentExpense[]
}

export interface ClaimPayInfo {
  paymentMethod?: string
  practicalTime?: string
  paymentNote?: string
  voucherIdList: string[]
}

export interface ClaimOperation {
  /**
   * Refusing is 0, so compare with `ClaimVerdict.refuse`; a truthiness test would take a refusal
   * for a missing verdict.
   */
  operationResult: ClaimVerdict
  operationComment: string
  /** 1: it has been paid already, as `payInfo` tells. */
  isOccur?: 1
  payInfo?: ClaimPayInfo
  isAutoPayment?: number
}

export interface ClaimBatchSummary {
  isOperate: boolean
  /** Those of the selection that can be agreed or refused. */
  idList: string[]
  reimbursementMoney: Fen
}

export interface ClaimBillForm extends SentParties {
  deptId?: string
  feeInfoList: SentLine[]
  predictTime: Day
  comment: string
  fileIdList: string[]
  payInfo: ClaimPayInfo
}

/**
 * Shared so that the list and the sums are asked for with the same fixed fields, paging included,
 * though `ClaimQuery` itself has no page.
 */
const listed = { always: { fuzzyQueryType: 0, sort: '', order: '', current: 1, size: 10 } }

export const listReimbursement = post<ClaimQuery & PageQuery, Page<ClaimRecord>>('/app2b/reimbursement/list', listed)
export const countReimbursement = post<ClaimQuery, ClaimStat>('/app2b/reimbursement/status_stat', listed)
export const getReimbursementAuditView = post<ById, ClaimRecord>('/app2b/reimbursement/audit_view')
export const summariseReimbursements = post<{ idList: string[] }, ClaimBatchSummary>(
  '/app2b/reimbursement/filter_and_statistics_reimbursement_operate_by_id_list',
)

export const addReimbursement = change<ClaimForm, ById>('/app2b/reimbursement/add')
/**
 * Sends the whole form again along with an id, whereas `editReimbursement` takes just the comment
 * and the files.
 */
export const reapplyReimbursement = change<ClaimForm & ById, ById>('/app2b/reimbursement/reapply')
export const editReimbursement = change<ById & { comment?: string; fileIdList?: string[]; rmFileIdList?: string[] }>(
  '/app2b/reimbursement/edit',
)
export const updateExpenses = change<{ reimbursementId: string; feeInfoList: StoredExpense[] }>(
  '/app2b/reimbursement/update_detail',
)

/** Agreeing to a claim that was agreed before completes it, and needs the payment's details. */
export const operateReimbursement = change<ClaimOperation & ById>('/app2b/reimbursement/operate')
/**
 * One verdict and one comment apply to the whole `idList`; `summariseReimbursements` tells which
 * of a selection can be judged at all.
 */
export const batchOperateReimbursement = change<ClaimOperation & { idList: string[] }>(
  '/app2b/reimbursement/batch_operate',
)
export const invalidReimbursement = change<ById>('/app2b/reimbursement/invalid')
export const batchInvalidReimbursement = change<{ idList: string[] }>('/app2b/reimbursement/batch_invalid')
export const deleteReimbursement = change<ById>('/app2b/reimbursement/delete')
export const addReimbursementBill = change<{ reimbursementId: string; billAddForm: ClaimBillForm }>(
  '/app2b/reimbursement/add_bill',
)
