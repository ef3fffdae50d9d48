import type { AuditRelation, AuditScene, AuditStatus } from '@/areas/approvals/codes'
import type { HouseType } from '@/areas/houses/codes'
import type { ContractModel } from '@/areas/tenantContracts/codes'
import type { FileRecord } from '@/core/api/files'
import { post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { BillKind, BillParty, BillScene, BillStatus, BillSubStatus, Composition, FeeDirection } from '../codes'
import type { BillFlow } from './flows'

/** What bills are asked of, by the number that is sent: of a house, of a contract … */
export const billOwner = { house: 0, tenantContract: 2, ownerContract: 3, reservation: 4, checkIn: 6 } as const
export type BillOwner = (typeof billOwner)[keyof typeof billOwner]

export interface BillListQuery extends PageQuery {
  bizType: BillOwner
  /** Of a house: empty when `pid` asks for it with all its rooms. */
  id: string
  pid?: string
  /** The bills that an expense claim has made. */
  reimbursementId?: string
  billStatus?: BillStatus | ''
  /** Any of them. */
  exBillStatusList?: BillSubStatus[]
  sceneStatus?: BillScene | ''
  sort?: string
  order?: string
  multiSortRuleList?: BillSortRule[]
  /** 2: the sums are those of deposits alone. */
  feeBizType?: number | ''
}

export interface BillSortRule {
  sort: 'fb_predict_time' | 'fb_create_time' | 'fb_total_money' | 'fb_practical_time'
  order: 'asc' | 'desc'
}

export interface BillFee {
  id: string
  feeSubjectId: string
  feeSubjectName: string
  /** The line's amounts are without sign. */
  feeDirection: FeeDirection
  originalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
  exemptMoney: Fen
  couponMoney: Fen
  beginTime: Stamp
  endTime: Stamp
  comment?: string
}

/** The approval that governs a bill: its own, or that of its application for payment. */
export interface BillApproval {
  /** The bill, or its application for payment. */
  billBizId: string
  auditInstanceId?: string
  bizAuditStatus: AuditStatus
  auditBizScene?: AuditScene
  auditRelationType?: AuditRelation
  auditEmpNameList?: string[]
  isPaid: 0 | 1
}

/** Who pays a bill or is paid by it, and through which account. */
export interface Payer {
  payerName: string
  payerPhone: string
  payerIdType?: number
  payerIdNo?: string
  paymentAccountType?: number
  bankAccountType?: number
  paymentAccount?: string
  bankName?: string
  branchBankName?: string
}

/** Amounts of a bill that is to be paid are negative. */
export interface BillEntry {
  id: string
  billNumber: string
  billName: string
  bizType: BillParty
  bizId: string
  billStatus: BillStatus
  billStatusName: string
  sceneStatus: BillScene
  isLock: 0 | 1
  totalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
  exemptMoney: Fen
  couponMoney: Fen
  beginTime: Stamp
  endTime?: Stamp
  /** The day on which it is due. */
  predictTime: Stamp
  /** When it was settled. */
  practicalTime?: Stamp
  overdueDays: number
  payerName: string
  payerPhone: string
  enterpriseName?: string
  fullAddress: string
  houseType?: HouseType
  jumpHouseId?: string
  /** 0 while the contract behind it isn't approved; missing where there is none. */
  contractIsAllowHanlder?: 0 | 1
  billBizInfo?: BillApproval
  feeInfoList: BillFee[]
}

export interface UrgeRecord {
  time: Stamp
  createrName: string
  sendMsgType: UrgeChannel[]
}
export type UrgeChannel = 'sms' | 'pushMsg'

export interface BillRecord extends BillEntry, Payer {
  billType: BillKind
  constituteType: Composition
  /** Of the contract behind it. */
  modelType?: ContractModel
  /** 1 deleted, 2 closed to every operation. */
  isDelete: 0 | 1 | 2
  isAllowHouseRelation: 0 | 1
  isAllowRCRelation: 0 | 1
  isAllowOCRelation: 0 | 1
  auditStatus: AuditStatus
  /** Set where `bizId` is a reservation, which counts as a tenant's. */
  houseBookId?: string
  reimbursementId?: string
  comment?: string
  remindDate?: Stamp
  deptId: string
  deptName: string
  maintainerId: string
  maintainerName: string
  createTime: Stamp
  labelList: string[]
  feeFlowList: BillFlow[]
  billAnnexList: FileRecord[]
  payUrgeRecordList: UrgeRecord[]
}

// Each answers code 404 for a bill that doesn't exist.
export const getBillDetail = post<ById, BillRecord>('/app2b/bill/biz_view')
/** For those who come from a contract or a reservation, and may lack the right to the company's bills. */
export const bizView = post<ById, BillRecord>('/app2b/bill/view')
/** For those who take part in the approval of the bill or of one of its flows. */
export const billAuditView = post<{ id: string; fromFlowId?: string }, BillRecord>('/app2b/bill/audit_view')

export interface BillCounts {
  dataTotal: number
  undoneTotal: number
  incomeTotal: number
  expendTotal: number
  completedTotal: number
  cancelTotal: number
  badDebtTotal: number
  overdueTotal: number
  inPaymentTotal: number
  incomeAmountTotal: Fen
  expendAmountTotal: Fen
  amountDiffTotal: Fen
}

/** What is due, done and outstanding, in and out, and what was waived. */
export interface BillFeeStat {
  incomeNeedAmountTotal: Fen
  expendNeedAmountTotal: Fen
  needAmountDiffTotal: Fen
  incomePaidAmountTotal: Fen
  expendPaidAmountTotal: Fen
  paidAmountDiffTotal: Fen
  incomeUnpaidAmountTotal: Fen
  expendUnpaidAmountTotal: Fen
  unpaidAmountDiffTotal: Fen
  exemptRecvAmountTotal: Fen
  exemptPayAmountTotal: Fen
  couponAmountTotal: Fen
}

/** The list and its sums are asked in the same way. */
const listed = { always: { isNeedPagination: 1, isNeedBillDetail: 1, sort: '', order: '' } }
export const billSimpleList = post<BillListQuery, Page<BillEntry>>('/app2b/bill/list', listed)
/** The counts take no notice of the chosen state, so that they can stand on the tabs; the amounts do. */
export const bizSimpleStat = post<BillListQuery, BillCounts>('/app2b/bill/biz_stat', listed)
export const getBillFeeSimpleStat = post<BillListQuery, BillFeeStat>('/app2b/bill/get_bill_fee_simple_stat', listed)
