import type { AliasTable, Plain } from '@/core/navigation'
import type { ApprovalQuery } from '@/areas/approvals/screens'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'
import type { Fen } from '@/core/money'
import type { BookedPayee } from './api/books'
import type { FlowRecord } from './api/flows'
import type { SelectRow } from './api/pickers'
import type { CombinableBill, CombinableLine } from './api/regrouping'
import type { PayeeInfo } from './api/settlement'
import type { BillParty, FeeDirection, QuickFilter } from './codes'
import type { DraftLine } from './rules/settlement'
import type { BillTarget } from './rules/targets'

export const aliases = {
  'pages/bill/applyToPay': { route: 'pages/bill/handleBill', query: { kind: 'application' } },
  'pages/reserve/handleBill': { route: 'pages/bill/handleBill', query: { kind: 'reservation' } },
  'pages/bill/inquire-person': {
    route: 'pages/contractSubcontract/tenant/inquire-person',
    query: { needsNumber: 'yes' },
  },
  'pages/bill/inquire-corporate': {
    route: 'pages/contractSubcontract/tenant/inquire-corporate',
    query: { needsNumber: 'yes' },
  },
  'pages/bill/feeLines': { route: 'pages/bill/index', query: { billType: 2 } },
  'pages/bill/advancePaymentSearch': { route: 'pages/bill/searchInfo', query: { kind: 'advance' } },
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
  /** A `BillParty`, or several joined by commas. */
  bizType?: number | string
  /** A `BillTab`. */
  tab?: number
  timeType?: string
  beginTime?: string
  endTime?: string
  /** 12 to collect, 13 to pay, 14 due within seven days, 15 due today. */
  inOut?: number
  /** With `inOut`: not narrowed to what is overdue. */
  clearExBillStatus?: number
  indexType?: string
  isToday?: number
  overdueDayMin?: number
  overdueDayMax?: number
  /** How long it has been due: 1 today, 2 up to three days, 3 up to seven, 4 up to fourteen, 5 longer. */
  dateType?: number
  feeDirection?: QuickFilter
}

/** The days are those on which the money moved. */
export type FlowListPresets = Pick<BillListPresets, 'timeType' | 'beginTime' | 'endTime'> & {
  feeDirection?: FeeDirection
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
      input?: { payerPhone?: string; payerName?: string }
      result: true
    }
    'pages/bill/billwater/index': { query: FlowListPresets }
    'pages/bill/billwater/detail': { query: { id: string } }
    /** `openType`: 1 enters the flow, 2 corrects its entry. */
    'pages/bill/billwater/settle': { query: { id: string; openType: 1 | 2 }; input: FlowRecord }
    'pages/collectionCode/index': Plain

    /** One fee line, by its id. */
    'pages/bill/billItem': { query: { id: string } }
    'pages/bill/billStatementDetail': { query: { billDetailId: string; bizId: string } }
    'pages/bill/signRoom': { query: { contractId: string } }
    'pages/bill/settleLine': { input: DraftLine }
    'pages/bill/followUp': { query: { sourceId: string; sourceOwner?: 1 }; result: true }
    'pages/bill/depositItems': Plain

    /**
     * `bizType`: 1 tenants' contracts, 2 owners', 4 houses. With `id` that bill is tied to what is chosen; without, the
     * choice is handed back, and with `houseOnOff` 0 also a text that was only typed. A claim is made for houses that
     * the employee may see.
     */
    'pages/bill/searchInfo': {
      query: { bizType: number; id?: string; houseOnOff?: number; kind?: 'advance' | 'claim' }
      input?: { keyword?: string }
      result: BillTarget
    }
    'pages/bill/selectProject': { result: BillTarget }
    'pages/bill/selectCheckIn': { result: BillTarget }
    /** Several houses, tenants or owners. `dealHouseIdList`: the houses that an installation report covers already. */
    'pages/bill/houseListAddress': {
      query: { fromType?: 'addBill' | 'reportingInstallation'; maxHouseNum?: number }
      input: { bizType: BillParty; chosen: readonly SelectRow[]; dealHouseIdList?: readonly string[] }
      /** `ids` are those to send: the gateway gives its own for houses that are billed. */
      result: { rows: SelectRow[]; ids: string[] }
    }
    'pages/bill/checkedHouse': {
      query: { bizType: number }
      input: { chosen: readonly SelectRow[]; dealHouseIdList?: readonly string[] }
      result: SelectRow[]
    }

    'pages/bill/skipBankCardNo': {
      input: BookedPayee
      result: Pick<PayeeInfo, 'bankCardNo' | 'bankName' | 'branchBankName'>
    }

    'pages/bill/splitBill': { query: { id: string } }
    'pages/bill/billConjunction': { query: { id: string } }
    'pages/bill/saveBillConjunction': { input: CombinableBill[]; result: true }
    'pages/bill/billConjunctionDetail': { input: { bill: CombinableBill; line?: CombinableLine } }
  }
  interface Aliases {
    bills: typeof aliases
  }
}
