import {
  change,
  eachRecord,
  get,
  post,
  type ById,
  type Page,
  type PageQuery,
  type Sent,
  type Stamp,
} from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Association, Direction, FlowScene, TransactionStatus } from '../codes'

export interface WalletAmounts {
  allAmount: Fen
  freezenAmount: Fen
  beSettledAmount: Fen
  settlementAmount: Fen
}

/** What a wallet has none of may come as no number. */
const nothing: WalletAmounts = { allAmount: 0, freezenAmount: 0, beSettledAmount: 0, settlementAmount: 0 }
const readAmounts = (sent: Sent<WalletAmounts>) => ({ ...nothing, ...sent })

/** With an empty id, of all wallets together. */
export const getWalletAmountStat = get<ById, WalletAmounts>('/wallet/wa/amount_stat?id', { read: readAmounts })
/** With an empty list, of all wallets together. */
export const getWalletsAmountStat = post<{ idList: string[] }, WalletAmounts>('/wallet/wa/amount_stat/list', {
  read: readAmounts,
})

type Optional<Value> = Value | '' | null
/** A day as text, a day with a time, or milliseconds. */
export type DateBound = Optional<string | number>

/** Which wallets: those of the list, else the one, else all that the employee may use. */
export interface WalletChoice {
  accountId?: string
  accountIdList?: string[]
}

export interface WalletFlowFilter extends WalletChoice {
  id?: string
  fuzzyQueryType?: number
  fuzzyKeyword?: string
  amountMin?: Optional<Fen>
  amountMax?: Optional<Fen>
  belongType?: Optional<number>
  payChannel?: Optional<string>
  direction?: Optional<Direction>
  status?: Optional<TransactionStatus>
  transactionTimeBegin?: DateBound
  transactionTimeEnd?: DateBound
  completedTimeBegin?: DateBound
  completedTimeEnd?: DateBound
  associationStatus?: Optional<Association>
  isSalesMark?: Optional<number>
}

export interface FlowNotes {
  salesOrderNo?: string
  salesName?: string
  salesRemark?: string
}

/** A line of a wallet's statement. */
export interface WalletFlow extends FlowNotes {
  id: string
  status: TransactionStatus
  statusName: string
  /** The other side: who paid, or where the money went. */
  source: string
  direction: Direction
  /** Without sign: by how much the wallet has changed, so `handlingFee` is part of it. */
  amount: Fen
  handlingFee?: Fen
  summary: string
  feeDetailStr: string
  belongTypeName: string
  /** The wallet whose line it is. */
  receiveAccountName: string
  transactionChannelTypeName: string
  transactionTime: Stamp
  completedTime?: Stamp
  serialNumber: string
}

/** Of the lines that succeeded. What went out is negative, and fees are part of the first two totals. */
export interface WalletFlowStat {
  incomeTotal: Fen
  expendTotal: Fen
  balanceTotal: Fen
  handlingFeeIncomeTotal: Fen
  handlingFeeExpendTotal: Fen
  serviceFeeIncomeTotal: Fen
  serviceFeeExpendTotal: Fen
}

/** `expendTotal` is negative. */
export interface WalletMonth {
  month: string
  totalCount: number
  incomeTotal: Fen
  expendTotal: Fen
}

export interface WalletDay {
  dateStr: string
  incomeTotal: Fen
  expendTotal: Fen
}

export interface BizFlowQuery extends PageQuery {
  bizScene: FlowScene
  deptId?: string
  amountMin?: Optional<Fen>
  amountMax?: Optional<Fen>
  amountLimitMax?: Fen
  transactionTimeBegin?: DateBound
  transactionTimeEnd?: DateBound
  fuzzyQueryType?: number
  fuzzyKeyword?: string
}

const listed = { always: { fuzzyQueryType: 0, feeSubjectIdList: '', current: 1, size: 10 } }
/** The sum of no lines may come as no number. */
const withSums = <Totals extends { incomeTotal: Fen; expendTotal: Fen }>(sent: Sent<Totals>): Sent<Totals> => ({
  ...sent,
  incomeTotal: sent.incomeTotal ?? 0,
  expendTotal: sent.expendTotal ?? 0,
})

export const listWalletFlows = post<WalletFlowFilter & PageQuery, Page<WalletFlow>>('/wallet/tf/list', listed)
export const getWalletFlowStat = post<WalletFlowFilter, WalletFlowStat>('/wallet/tf/stat', {
  ...listed,
  read: sent => ({ balanceTotal: 0, ...withSums(sent) }),
})
export const listWalletFlowMonths = post<WalletFlowFilter & PageQuery, Page<WalletMonth>>('/wallet/tf/month_list', {
  ...listed,
  read: eachRecord(withSums),
})
/** The last days up to today. */
export const getWalletDays = post<WalletChoice & { dayRange: number }, WalletDay[]>('/wallet/tf/date_stat')
export const getWalletFlow = post<ById, WalletFlow>('/wallet/tf/view')
export const editFlowNotes = change<ById & FlowNotes>('/wallet/tf/edit_other_info', { repeatable: true })
/** Lines that a bill can be settled with. */
export const listWalletFlowsForBiz = post<BizFlowQuery, Page<WalletFlow>>('/wallet/tf/list_4_biz', {
  always: { amountLimitMax: '' },
})
