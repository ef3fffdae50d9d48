import type { EmployeeRow } from '@/core/api/staff'
import type { AliasTable } from '@/core/navigation'
import type { QuitPayee, QuitPayeeSettings } from './rules/payee'
import type { Mark } from '@/core/marks'

const staffPicker = { route: 'pages/contract/tenant/maintenanceMan' } as const

export const aliases = {
  'pages/bill/maintenanceMan': staffPicker,
  'pages/checkin/maintenanceMan': staffPicker,
  'pages/paymentBill/maintenanceMan': staffPicker,
  'pages/reimbursement/maintenanceMan': staffPicker,
  'pages/reserve/maintenanceMan': staffPicker,
  'pages/wallet/maintenanceMan': staffPicker,
  'pages/workorder/maintenanceMan': { ...staffPicker, query: { dispatch: 'yes' } },
  'pages/wallet/branchBankList': { route: 'pages/bill/bankSearch', query: { kind: 'listed' } },
  'pages/bill/subBranchSearch': { route: 'pages/bill/bankSearch', query: { kind: 'exact' } },
} as const satisfies AliasTable

/** Who is offered. */
export type StaffQuery = {
  /** Only those who hold this mark. */
  resMark?: Mark
  /** Only the departments that this module's settings name, if they name any. */
  moduleMark?: string
  /** For a work order: only the departments that its kind is dispatched to. `resMark` tells the kind. */
  dispatch?: 'yes'
  /** Whose settings count; the user's own department when left out. */
  deptId?: string
}

export interface BankBranch {
  branchName: string
  /** Missing where the name was typed. */
  branchNumber?: string
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/contract/tenant/maintenanceMan': { query: StaffQuery; result: EmployeeRow }
    /** listed: only what the search finds can be taken · exact: looked up by its whole name within the bank. */
    'pages/bill/bankSearch': {
      query: { str?: string; bankName?: string; kind?: 'listed' | 'exact' }
      result: BankBranch
    }
    'pages/contractSubcontract/tenant/rentCollectionInfo': {
      input: { payee: QuitPayee; fieldsObj: QuitPayeeSettings; subletDetailInfo?: QuitPayee }
      result: QuitPayee
    }
  }
  interface Aliases {
    people: typeof aliases
  }
}
