import type { PaydayWords } from '@/areas/billPlan/rules/payday'

/** What differs between the forms that draw up a contract by the same rules. */
export interface FormVariant {
  /** In months. */
  quickTerms: readonly number[]
  /** Its first day is held to "0 days" of today also where the settings say so by the number 0, not only by a text. */
  countsZeroDays: boolean
  /** Another first day moves the last one along, while the term is a quick one. */
  beginMovesEnd: boolean
  /** An end after the owner's limit is cut back to it. */
  cutsEnd: boolean
  /** That limit includes the days by which a tenant's contract may outlast the owner's. */
  mayOutlastOwner: boolean
  hasRentFree: boolean
  /** Its own words for a rent-free time that would carry the end beyond that limit. */
  lateRentFreeText?: string
  hasDynamicPrice: boolean
  /** A rent that was taken over is held to the least one too, not only one that is typed. */
  holdsFloor: boolean
  /** Rent and deposit are asked for, whatever the company has set. */
  needsRent: boolean
  /** What a discount is taken off: the houses' price, or the rent that stood in the form before. */
  discountBase: 'houses' | 'primeval'
  /** Payment and fees of the contract before stay, whatever the department proposes. */
  keepsPayment: boolean
  /** After a change of the payment period, the fees begin with those of the contract before. */
  carriesFees: boolean
  paydayWords: PaydayWords
  /** What its houses are wanted for. A room change may also be held to the old contract's last day. */
  claim: 'contractAdd' | 'changeRoom'
  /** By how many days the expected leaving may lie after the end. */
  predictedEndDays?: number
  /** Asks whether to go on where the tenant has a contract or a home already. */
  asksOtherHomes: boolean
}

const tenant: FormVariant = {
  quickTerms: [1, 3, 6, 12],
  countsZeroDays: false,
  beginMovesEnd: true,
  cutsEnd: true,
  mayOutlastOwner: true,
  hasRentFree: true,
  hasDynamicPrice: true,
  holdsFloor: false,
  needsRent: false,
  discountBase: 'houses',
  keepsPayment: true,
  carriesFees: true,
  paydayWords: 'form',
  claim: 'contractAdd',
  asksOtherHomes: true,
}

export const formVariants = {
  tenant,
  sublet: {
    ...tenant,
    countsZeroDays: true,
    beginMovesEnd: false,
    holdsFloor: true,
    needsRent: true,
    lateRentFreeText: '合同截至日期不可超过业主合同结束日期',
    discountBase: 'primeval',
    carriesFees: false,
    asksOtherHomes: false,
  },
  roomChange: {
    ...tenant,
    mayOutlastOwner: false,
    hasRentFree: false,
    hasDynamicPrice: false,
    holdsFloor: true,
    needsRent: true,
    discountBase: 'primeval',
    keepsPayment: false,
    carriesFees: false,
    claim: 'changeRoom',
    asksOtherHomes: false,
    predictedEndDays: 31,
  },
} satisfies Record<string, FormVariant>
