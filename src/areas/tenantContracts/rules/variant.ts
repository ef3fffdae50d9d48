/** What differs between the forms that draw up a contract by the same rules. */
export interface FormVariant {
  /** Its first day is held to "0 days" of today also where the settings say so by the number 0, not only by a text. */
  countsZeroDays: boolean
  /** Another first day moves the last one along, while the term is a quick one. */
  beginMovesEnd: boolean
  /** Its limit includes the days by which a tenant's contract may outlast the owner's. */
  mayOutlastOwner: boolean
  hasRentFree: boolean
  /** Its own words for a rent-free time that would carry the end beyond that limit. */
  lateRentFreeText?: string
  hasDynamicPrice: boolean
  /** A rent that was taken over is held to the least one too, not only one that is typed. */
  holdsFloor: boolean
  /** Rent and deposit are asked for, whatever the company has set. */
  needsRent: boolean
  /** A discount is taken off the rent that was agreed before, not off the houses' price. */
  discountsAgreed: boolean
  /** A deposit of its own amount begins as the price of one month. */
  depositIsRent: boolean
  /** Payment and fees of the contract before stay, whatever the department proposes. */
  keepsPayment: boolean
  /** After a change of the payment period, the fees begin with those of the contract before. */
  carriesFees: boolean
  /** A rent day that was chosen stays with another payment period, where that has it. */
  keepsPayday: boolean
  /** Fees may also go to the tenant. */
  hasFeeDirections: boolean
  /** Its houses are others than those of the contract before. */
  changesHouses: boolean
  /** The company may have it end with the contract before. */
  mayKeepEnd: boolean
  /** Nobody need look after it. */
  mayLackMaintainer: boolean
  /** By how many days the expected leaving may lie after the end. */
  predictedEndDays?: number
  /** Asks whether to go on where the tenant has a contract or a home already. */
  asksOtherHomes: boolean
}

const tenant: FormVariant = {
  countsZeroDays: false,
  beginMovesEnd: true,
  mayOutlastOwner: true,
  hasRentFree: true,
  hasDynamicPrice: true,
  holdsFloor: false,
  needsRent: false,
  discountsAgreed: false,
  depositIsRent: false,
  keepsPayment: true,
  carriesFees: true,
  keepsPayday: false,
  hasFeeDirections: false,
  changesHouses: false,
  mayKeepEnd: false,
  mayLackMaintainer: false,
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
    discountsAgreed: true,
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
    discountsAgreed: true,
    depositIsRent: true,
    keepsPayment: false,
    carriesFees: false,
    keepsPayday: true,
    hasFeeDirections: true,
    changesHouses: true,
    mayKeepEnd: true,
    mayLackMaintainer: true,
    asksOtherHomes: false,
    predictedEndDays: 31,
  },
} satisfies Record<string, FormVariant>
