/*
 * Sends a range of page routes to one screen for entering fee lines and describes that screen to
 * the navigation types. The route is written both in `editor` and as a key of `Screens`, so
 * renaming it means changing both.
 */
import type { AliasTable } from '@/core/navigation'
import type { FeeLinesInput } from './flows/editor'

const editor = { route: 'pages/contract/tenant/addExpenseAccount' } as const

export const aliases = {
  'pages/checkin/addExpenseAccount': editor,
  'pages/checkin/addExpenses': editor,
  'pages/contract/tenant/addExpenses': editor,
  'pages/contractSubcontract/contract/addExtensionFee': editor,
  'pages/contractSubcontract/tenant/addExpenseAccountOwnerInTenant': editor,
  'pages/contractSubcontract/tenant/checkInOtherFeeList': editor,
  'pages/house/addExpenses': editor,
  'pages/ownerContract/addExpenseAccount': editor,
  'pages/ownerContract/addExpenses': editor,
  'pages/paymentApply/addCost': editor,
  'pages/reimbursement/addBillCost': editor,
  'pages/reimbursement/addCost': editor,
  'pages/workorder/addCost': editor,
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    /** Opened by `addFeeLines` and its like. */
    'pages/contract/tenant/addExpenseAccount': { input: FeeLinesInput; result: object[] }
  }
  // Taken from the table itself, so a new alias needs no second entry here.
  interface Aliases {
    fees: typeof aliases
  }
}
