import type { KeptMedium } from '@/areas/signing/rules/medium'

/** How a contract's form begins, and what differs in it. A row of `formVariants` names what holds there. */
export interface FormVariant {
  title: string

  // What it begins from.

  /** A contract whose terms it takes over: the one before it, or the one that is made anew. */
  follows?: boolean
  /** The same tenancy goes on: rent, fees and tenant stay as agreed, whatever the department has set by now. */
  goesOn?: boolean
  /** That very contract is made anew: what isn't asked for by now and the amounts of its fees stay as they were signed. */
  isMadeAnew?: boolean
  /** Staff have settled all that it begins with before, and no default takes the place of what it says. */
  isSettled?: boolean

  // What stays of it.

  keepsHouses?: boolean
  /** Payment and fees, whatever the department proposes. */
  keepsPayment?: boolean
  /** What the contract before holds and charges, also after a change of the payment period. */
  carriesFees?: boolean
  /** Whether it is signed on paper, or also from which template. */
  keepsMedium?: KeptMedium
  /** The signed document, where whoever opens a reset has asked for that. */
  keepsDocument?: boolean
  /** The last day, when another first one is picked. */
  keepsEnd?: boolean
  /** A rent day that was chosen, with another payment period that has it. */
  keepsPayday?: boolean

  // What may be changed.

  /** Only the tenant's own data: it stays the same customer, with the same people and invoices. */
  editsSigner?: boolean
  /** The company may let nobody change the tenant. */
  mayLockTenant?: boolean
  /** Those who were checked in under the contract before may stay on. */
  renewsStays?: boolean
  /** Its houses are others than those of the contract before. */
  changesHouses?: boolean
  hasRentFree?: boolean
  hasDynamicPrice?: boolean
  /** Fees may also go to the tenant. */
  hasFeeDirections?: boolean
  /** Nobody need look after it. */
  mayLackMaintainer?: boolean

  // What it is held to.

  /** The owner's contract to the day, without those by which a tenant's may outlast it. */
  endsWithOwner?: boolean
  /** The company may have it end with the contract before. */
  mayKeepEnd?: boolean
  /** Its first day is held to "0 days" of today also where the settings say so by the number 0, not only by a text. */
  countsZeroDays?: boolean
  /** By how many days the expected leaving may lie after the end. */
  predictedEndDays?: number
  /** Its own words for a rent-free time that would carry the end beyond the owner's. */
  lateRentFreeText?: string
  /** Rent and deposit are asked for, whatever the company has set. */
  needsRent?: boolean
  /** A rent that was taken over is held to the least one too, not only one that is typed. */
  holdsFloor?: boolean
  /** A discount is taken off the rent that was agreed before, not off the houses' price. */
  discountsAgreed?: boolean
  /** A deposit of its own amount begins as the price of one month. */
  depositIsRent?: boolean
  /** Asks whether to go on where the tenant has a contract or a home already. */
  asksOtherHomes?: boolean
}

/** But for those who move to another room. */
const usual = { hasRentFree: true, hasDynamicPrice: true } as const

/** A contract that is renewed or made anew. */
const goingOn = { ...usual, follows: true, goesOn: true, isSettled: true, keepsPayment: true } as const
const madeAnew = { ...goingOn, isMadeAnew: true, keepsMedium: 'all' } as const

const sublet: FormVariant = {
  ...usual,
  title: '转租合同',
  ...{ follows: true, keepsHouses: true, keepsPayment: true, keepsMedium: 'medium', keepsEnd: true },
  ...{ countsZeroDays: true, needsRent: true, holdsFloor: true, discountsAgreed: true },
  lateRentFreeText: '合同截至日期不可超过业主合同结束日期',
}

/** Somebody who is checked in signs a contract for the room that they move to. */
const afterStay: FormVariant = {
  title: '办理换房',
  ...{ changesHouses: true, keepsPayday: true, hasFeeDirections: true, mayLackMaintainer: true },
  ...{ endsWithOwner: true, predictedEndDays: 31 },
  ...{ needsRent: true, holdsFloor: true, discountsAgreed: true, depositIsRent: true },
}
const roomChange: FormVariant = { ...afterStay, follows: true, mayKeepEnd: true, keepsMedium: 'medium' }

/** What was handed in before and refused. */
const again = { isSettled: true, keepsPayment: true, keepsMedium: 'all' } as const

/** Each way into the form. `flows/form/opening.ts` loads what it begins with, for moves `moves/flows/opening.ts`. */
export const formVariants = {
  new: { ...usual, title: '添加租客合同', asksOtherHomes: true },
  renewal: {
    ...goingOn,
    title: '续签合同',
    ...{ keepsHouses: true, carriesFees: true, keepsMedium: 'medium', mayLockTenant: true, renewsStays: true },
  },
  /** Of a contract that runs. */
  reset: { ...madeAnew, title: '重置合同' },
  /** Of one that was refused or withdrawn. */
  resubmission: { ...madeAnew, title: '修改重新提交', renewsStays: true },
  /** Of what a running contract says of its tenant. */
  correction: { ...madeAnew, title: '编辑承租人信息', editsSigner: true },
  sublet,
  subletAgain: { ...sublet, ...again },
  afterStay,
  roomChange,
  roomChangeAgain: { ...roomChange, ...again },
} satisfies Record<string, FormVariant>
