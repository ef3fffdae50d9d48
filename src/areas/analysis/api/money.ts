/*
 * Asks for the cash flow summary, the data board and the real income. The cash flow is handed on
 * without a `read` step, while the board and the real income first get zeros for figures that were
 * left out, so that sums and charts have numbers to work with.
 */
import type { DateValue } from '@/core/date'
import { post, type Sent } from '@/core/endpoint'
import type { Fen, Yuan } from '@/core/money'
import type { RankKind } from '../codes'

export interface CashFlowQuery {
  groupMode: RankKind
  deptId?: string
  practicalTimeBegin?: DateValue | null
  practicalTimeEnd?: DateValue | null
}

/** What went out is without sign. */
export interface CashFlowSummary {
  incomeSummary: Fen
  expendSummary: Fen
  diffSummary: Fen
  dataList: {
    id: string
    deptName?: string
    empName?: string
    incomeAmount: Fen
    expendAmount: Fen
    totalBalance: Fen
  }[]
}

export const getCashFlowSummary = post<CashFlowQuery, CashFlowSummary>('/app2b/da/finance/cash_flow_summary')

export interface RevenuePart {
  name: string
  /** In `unit`. */
  value: number
  unit: string
  /** Its share in percent. */
  rate: number
  /**
   * In fen whatever `unit` says, so parts in different units can still be added: 500 元 comes with
   * 50,000 here.
   */
  originalValue: Fen
}

export interface BoardFigures {
  name: string
  houseCount: number
  rentCount: number
  rentRate: number
  /** This year's, in ten thousands of yuan. */
  incomeAmount: number
  avgRentAmount: Yuan
}

export interface BoardUnit extends BoardFigures {
  /** -1: its projects are never shown. */
  value: number
  itemList: (BoardFigures & { projectId: string })[]
}

export interface Board {
  yearIncome: RevenuePart[]
  yearRentRate: number
  detailDataList: BoardUnit[]
}

/** What came to nothing may come as no number. */
const noPart = { value: 0, rate: 0, originalValue: 0 }
/**
 * The zeros stand first so that a figure that was sent replaces them: a part with only `value: 30`
 * gets `rate` 0 and `originalValue` 0.
 */
const wholeParts = (sent: Sent<RevenuePart[]>) => sent.map(part => ({ ...noPart, ...part! }))
/**
 * Serves units and their projects alike, as both extend `BoardFigures`; a new number there needs
 * its zero here.
 */
const noFigures = { houseCount: 0, rentCount: 0, rentRate: 0, incomeAmount: 0, avgRentAmount: 0 }

export const getBoard = post<void, Board>('/app2b/tesmer/da/detail_data_list', {
  read: sent => ({
    ...sent,
    yearIncome: wholeParts(sent.yearIncome ?? []),
    detailDataList: sent.detailDataList?.map(unit => ({
      ...noFigures,
      ...unit,
      itemList: unit.itemList?.map(project => ({ ...noFigures, ...project })),
    })),
  }),
})
/** `type`: an `IncomePeriod`. */
export const getRealIncome = post<{ type: number }, RevenuePart[]>('/app2b/tesmer/da/real_income', { read: wholeParts })
