// The company's bills and their fee lines
import { post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import {
  FeeDirection,
  type BillParty,
  type BillScene,
  type BillStatus,
  type BillSubStatus,
  type BillTab,
  type DueSet,
} from '../codes'
import type { BillEntry, BillFee, BillFeeStat, BillRecord } from './bills'

type Optional<Value> = Value | '' | null

/** What is left out, null or empty doesn't narrow. */
export interface DeskCriteria {
  type?: BillTab
  fuzzyKeyword?: string
  fuzzyQueryType?: number | string
  billStatus?: Optional<BillStatus>
  /** All of them have to hold. */
  exBillStatusList?: (BillSubStatus | DueSet)[]
  sceneStatus?: Optional<BillScene>
  selectBizTypeList?: BillParty[]
  /** 1: only bills that still have to be tied to their house or contract. */
  freeBill?: number
  /** 2: deposits. */
  feeBizType?: Optional<number>
  feeSubjectIdList?: string[]
  isLock?: Optional<number>
  deptId?: string
  maintainerId?: string
  predictTimeBegin?: Day
  predictTimeEnd?: Day
  practicalTimeBegin?: Day
  practicalTimeEnd?: Day
  createTimeBegin?: Day
  createTimeEnd?: Day
  overdueDayMin?: Optional<number>
  overdueDayMax?: Optional<number>
  notOccurredMoneyRangeStart?: Optional<Fen>
  notOccurredMoneyRangeEnd?: Optional<Fen>
  sort?: string
  order?: string

  // Of fee lines
  isOccur?: 0 | 1
  feeDirection?: FeeDirection
  isBadDebt?: 1
  isAll?: 1
  isOverdue?: 0 | 1
}

export type DeskQuery = DeskCriteria & PageQuery & { id?: string }

export interface DeskStat extends BillFeeStat {
  incomeAmountTotal: Fen
  expendAmountTotal: Fen
  amountDiffTotal: Fen
}

/** A fee line with what a list tells of its bill. */
export interface FeeLineEntry extends BillFee, Pick<BillEntry, 'billName' | 'billStatus' | 'bizType' | 'bizId'> {
  billId: string
  /** "待收款", "已付款" … */
  feeStatus: string
  payerName: string
  fullAddress: string
  predictTime: Stamp
  overdueDays: number
}

export interface FeeLineRecord
  extends FeeLineEntry, Pick<BillRecord, 'houseType' | 'jumpHouseId' | 'constituteType' | 'modelType'> {
  billDetailMainId: string
  /** What each flow has settled of it. */
  feeInfoList: {
    id: string
    feeDirection: FeeDirection
    occurredMoney: Fen
    practicalTime: Stamp
    paymentMethodName: string
  }[]
}

/** One house's share in a line of a statement. Its amounts carry their sign. */
export interface StatementLine extends BillFee {
  isOccur: 0 | 1
  fullAddress: string
}

const listed = { always: { current: 1, size: 10, fuzzyQueryType: 0 } }

export const billList = post<DeskQuery, Page<BillEntry>>('/app2b/bill/page_list', listed)
export const billBizStatNew = post<DeskCriteria, DeskStat>('/app2b/bill/biz_stat_new', listed)
export const billDetailList = post<DeskQuery, Page<FeeLineEntry>>('/app2b/bill_detail/list', listed)
export const billDetailBizStat = post<DeskCriteria, DeskStat>('/app2b/bill_detail/biz_stat', listed)
export const getFeeLine = post<ById, FeeLineRecord>('/app2b/bill_detail/view', {
  // Of a single line, not every gateway tells the direction but by its payments and its state.
  read: sent => ({
    ...sent,
    feeDirection:
      sent.feeDirection ??
      sent.feeInfoList?.[0]?.feeDirection ??
      (sent.feeStatus?.endsWith('付款') ? FeeDirection.pay : FeeDirection.receive),
  }),
})
export const listStatementLines = post<
  PageQuery & { bizId: string; billDetailId: string; fuzzyKeyword?: string },
  Page<StatementLine>
>('/app2b/bill_detail/list_statement')

export interface RoomSummary {
  roomQuantity: number
  price: Fen
  deposit: Fen
}

/** Of a tenant's contract. */
export const getHouseNum = post<ById, RoomSummary>('/app2b/bill/get_house_num')
