import type { AliasTable } from '@/core/navigation'
import type { ConfirmedPlan, PlanGroup } from './api'
import type { BillPlanOptions } from './flows/useBillPlan'
import type { GoneThrough } from './rules/goneThrough'
import type { Payday, PaydayOption, PaydayWords } from './rules/payday'

export const aliases = {} as const satisfies AliasTable

/** The last step of whatever makes bills. The opener keeps its record and says how it is saved. */
export interface BillPreviewInput extends BillPlanOptions {
  /** The bills are asked for once more before they are saved. */
  replan: NonNullable<BillPlanOptions['replan']>
  groups: PlanGroup[]
  title?: string
  /** What the bills are about, above them. */
  facts?: readonly (readonly [label: string, value: string])[]
  saveText?: string
  /** What was decided on the bills is kept there when the user goes a step back, for when they come again. */
  left?: { before?: GoneThrough }
  /** What the save needs of the user, and takes its time. Empty: they don't go on. */
  prepare?(plan: ConfirmedPlan): Promise<unknown>
  /** The screen stays unless it answers true. */
  save(plan: ConfirmedPlan): Promise<boolean>
  /** Offers to look at the document first. */
  showDocument?(plan: ConfirmedPlan): Promise<unknown>
}

export interface PaydayInput {
  payday: Payday
  /** The patterns as the company offers them. */
  options: readonly PaydayOption[]
  periodMonth?: number
  words?: PaydayWords
  /** Of a bill reset: a day too large is typed anew, and bills may fall due any number of days before their period. */
  isReset?: boolean
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/contract/tenant/billPreview': { input: BillPreviewInput; result: true }
    'pages/contract/tenant/payPatternValue': { input: PaydayInput; result: Payday }
  }
  interface Aliases {
    billPlan: typeof aliases
  }
}
