import type { AliasTable, Plain } from '@/core/navigation'
import type { ApprovalQuery } from '@/areas/approvals/screens'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'
import type { Fen } from '@/core/money'
import type { BillTarget } from './rules/targets'

export const aliases = {
  'pages/bill/applyToPay': { route: 'pages/bill/handleBill', query: { kind: 'application' } },
  'pages/reserve/handleBill': { route: 'pages/bill/handleBill', query: { kind: 'reservation' } },
} as const satisfies AliasTable

/** What the list opens narrowed to; the workbench's figures lead to exactly the bills that they count. */
export type BillListPresets = {
  /** 1 bills, 2 fee lines. */
  billType?: number
  type?: string
  isOverdue?: number
  billStatus?: number
  /** 1 to collect, 2 to pay. */
  payType?: number
  source?: 'deposit' | 'rent' | 'energy'
  /** The tags of the fee subjects within `source`. */
  defaultValue?: string
  bizType?: number
  timeType?: string
  beginTime?: string
  endTime?: string
  /** 12 to collect, 13 to pay, 14 due within seven days, 15 due today. */
  inOut?: number
  clearExBillStatus?: number
  indexType?: string
  isToday?: number
  overdueDayMin?: number
  overdueDayMax?: number
  /** How long it has been due: 1 today, 2 up to three days, 3 up to seven, 4 up to fourteen, 5 longer. */
  dateType?: number
  /** The value of a quick filter. */
  feeDirection?: number
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/bill/index': { query: BillListPresets }
    'pages/bill/billDetail': { query: { id: string; goType?: string; fromFlowId?: string } & FromMessage }
    'pages/bill/billDetailView': { query: ApprovalQuery & { fromFlowId?: string } }
    /** Opened by `addBillFor`, or with a house. */
    'pages/bill/addBill': {
      query: { type?: 'billFul' | 'indexFul' | 'tenantFul' | 'ownerFul' | 'checkinFul'; houseId?: string }
      input?: Partial<Pick<BusinessInput, 'house'>> & { target?: BillTarget }
      result: true
    }
    'pages/bill/editBill': { query: { id: string; editType?: 'resubmit' }; result: true }
    /** `freeType`: 1 waives what is to be received, 2 what is to be paid. `bizId`: the reservation that it is opened from. */
    'pages/bill/handleBill': {
      query: { id: string; freeType?: number; bizId?: string; kind?: 'application' | 'reservation' }
      result: true
    }
    'pages/bill/associatedPipeline': {
      query: { id: string; totalMoney: Fen; deptId?: string; source?: 'reserve' }
      input?: { payerPhone?: string }
      result: true
    }
    'pages/bill/billwater/index': Plain
    'pages/bill/billwater/detail': { query: { id: string } }
    'pages/collectionCode/index': Plain
  }
  interface Aliases {
    bills: typeof aliases
  }
}
