import type { Member, PersonDetails } from './api/customers'
import type { PersonSettings } from './rules/details'
import type { EmployeeRow } from '@/core/api/staff'
import type { AliasTable } from '@/core/navigation'
import type { Held } from './flows/usePerson'
import type { PayeeLimits, QuitPayee } from './rules/payee'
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

/** `needsNumber`: the customer's number in the books is wanted too. `needsIdNo`: a person's identity number is required. */
export type BookQuery = { needsNumber?: 'yes'; needsIdNo?: 'yes' }

/** A person or a company as the company's own books know them. */
export interface BookedCustomer {
  /** Theirs in those books. */
  number?: string
  name: string
  phone?: string
  /** The identity number, or a company's credit code. */
  idNo?: string
  legalPersonName?: string
}

declare module '@/core/navigation' {
  interface Screens {
    /** Answers a former customer's record, or the name of a new one. `ownerType`: among owners. */
    'pages/contract/tenant/nameInfo': {
      query: { ownerType?: string }
      input?: { name: string }
      result: Member | string
    }
    'pages/contract/tenant/moreInformation': {
      input: { person: PersonDetails; settings: PersonSettings }
      result: PersonDetails
    }
    'pages/contractSubcontract/tenant/inquire-person': { query: BookQuery; result: BookedCustomer }
    'pages/contractSubcontract/tenant/inquire-corporate': { query: BookQuery; result: BookedCustomer }
    'pages/contract/tenant/maintenanceMan': { query: StaffQuery; result: EmployeeRow }
    /** listed: only what the search finds can be taken · exact: the same, and a button sends the search. */
    'pages/bill/bankSearch': {
      query: { str?: string; bankName?: string; kind?: 'listed' | 'exact' }
      result: BankBranch
    }
    'pages/contractSubcontract/tenant/rentCollectionInfo': {
      /** `known`: who is to be paid, and then whom the contract names besides. */
      input: { held: Held<QuitPayee>; known: QuitPayee[]; limits: PayeeLimits; subletDetailInfo?: QuitPayee }
      result: Held<QuitPayee>
    }
  }
  interface Aliases {
    people: typeof aliases
  }
}
