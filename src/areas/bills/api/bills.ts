import { post, type Page, type PageQuery } from '@/core/endpoint'
import type { Fen } from '@/core/money'

/** What bills are asked of, by the number that is sent: of a house, of a contract … */
export const billOwner = { house: 0, tenantContract: 2, ownerContract: 3, reservation: 4, checkIn: 6 } as const
export type BillOwner = (typeof billOwner)[keyof typeof billOwner]

export interface BillListQuery extends PageQuery {
  bizType: BillOwner
  /** Of a house: empty when `pid` asks for it with all its rooms. */
  id: string
  pid?: string
  /** 1 unsettled, 2 settled, 8 bad debt, 9 void. */
  billStatus?: number | ''
  /** Any of 11 overdue, 12 to receive, 13 to pay, 14 payment under way, 16 received, 17 paid. */
  exBillStatusList?: number[]
  sceneStatus?: number | ''
  sort?: string
  order?: string
  multiSortRuleList?: BillSortRule[]
}

export interface BillSortRule {
  sort: 'fb_predict_time' | 'fb_create_time' | 'fb_total_money' | 'fb_practical_time'
  order: 'asc' | 'desc'
}

export interface BillFee {
  id: string
  feeSubjectId: string
  feeSubjectName: string
  /** 1 to receive, 2 to pay; the line's amounts are without sign. */
  feeDirection: 1 | 2
  originalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
  exemptMoney: Fen
  couponMoney: Fen
  beginTime: number
  endTime: number
}

/** Amounts of a bill that is to be paid are negative. */
export interface BillEntry {
  id: string
  billNumber: string
  billName: string
  /** 1 house, 2 tenant, 3 owner, 6 check-in … */
  bizType: number
  bizId: string
  billStatus: number
  billStatusName: string
  /** 2: a payment is under way. */
  sceneStatus: number
  isLock: 0 | 1
  totalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
  exemptMoney: Fen
  couponMoney: Fen
  beginTime: number
  endTime?: number
  /** The day on which it is due. */
  predictTime: number
  /** When it was settled. */
  practicalTime?: number
  overdueDays: number
  payerName: string
  payerPhone: string
  enterpriseName?: string
  fullAddress: string
  houseType?: number
  jumpHouseId?: string
  billBizInfo?: { bizAuditStatus: number; auditInstanceId?: string }
  feeInfoList: BillFee[]
}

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

export const billSimpleList = post<BillListQuery, Page<BillEntry>>('/app2b/bill/list')
/** The counts take no notice of the chosen state, so that they can stand on the tabs; the amounts do. */
export const bizSimpleStat = post<BillListQuery, BillCounts>('/app2b/bill/biz_stat')
export const getBillFeeSimpleStat = post<BillListQuery, BillFeeStat>('/app2b/bill/get_bill_fee_simple_stat')
