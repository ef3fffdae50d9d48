import type { ContractFee, RentStage } from '@/areas/billPlan/api'
import type { Lengthened } from '@/areas/billPlan/rules/dates'
import type { CustomerType } from '@/areas/people/codes'
import type { Held } from '@/areas/people/flows/usePerson'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import type { CustomEntries } from '@/areas/contracts/rules/customFields'
import { configuredFees } from '@/areas/billPlan/rules/fees'
import { isOwnDeposit } from '@/areas/tenantContracts/rules/rent'
import type { Change } from '@/core/changes'
import type { Fen } from '@/core/money'
import type { OwnerMode } from '../codes'
import type { OwnerFields } from './fields'
import { isShared, type OwnerForm } from './form'
import type { OwnerDraft } from './owner'

// What an owner's contract says until somebody chooses otherwise.

const proposedFields = [
  ...(['contractMode', 'depositMonth', 'periodMonth', 'deposit', 'payPattern', 'payPatternValue'] as const),
  ...(['freePeriodPosition', 'isProduceRentDeposit', 'otherExpenses'] as const),
  ...(['isWholeAllocation', 'wholeAllocationPercent', 'handlingFeeBearType', 'costAllocation'] as const),
  ...(['contractMedium', 'templateId', 'certPlatform', 'sendFlg', 'owner', 'property'] as const),
] satisfies (keyof OwnerForm)[]

export type ProposedTerms = Pick<OwnerForm, (typeof proposedFields)[number]> & {
  /** The rent is paid in stages. */
  isStaged: boolean
}

/** What the form keeps of a record, whose other fields are one more source of proposals. */
export function withoutProposed(terms: OwnerForm) {
  const rest: Partial<OwnerForm> = { ...terms }
  for (const field of proposedFields) delete rest[field]
  return rest as Omit<OwnerForm, keyof ProposedTerms>
}

/** The stages as they were laid out last, and the rent by then. What is typed after that counts from these. */
export interface AgreedStages {
  price: Fen | undefined
  stages: RentStage[]
}

/** The form, with what people chose that its terms follow from. */
export interface DraftForm extends OwnerForm, ProposedTerms, CustomEntries {
  /** What was entered of the owner, as a person and as an enterprise. */
  owners: Record<CustomerType, Held<OwnerDraft>>
  ownerType?: CustomerType
  /** What was done to the fees, beside a fixed rent and beside a shared income. */
  feeChanges: Partial<Record<OwnerMode, Change<ContractFee>[]>>
  /** Who bears what the online split costs, once somebody has chosen. */
  splitFeeBearer?: number
  /** How a share that was to go out at once is delayed since its owner became a company. A person has it at once again. */
  delayedAs?: string
  lengthened?: Lengthened
  /** The rent and the terms that the stages or scattered periods were made for. `lost`: what is still to be told of those before. */
  laidOut?: { price?: Fen; terms: string; agreed?: AgreedStages; lost?: string }
}

/** A deposit that follows from the rent goes with it. One that was agreed by itself holds for its months, and beside a shared income. */
export function proposedDeposit(
  form: Pick<OwnerForm, 'contractMode' | 'price' | 'depositMonth'>,
  stored: OwnerForm | undefined,
): Fen | undefined {
  if (isShared(form)) return stored?.deposit
  const { price, depositMonth, contractMode } = form
  const isSame = stored?.depositMonth === depositMonth && stored.contractMode === contractMode
  if (isSame && (stored.price === price || isOwnDeposit(stored, stored.price))) return stored.deposit
  if (depositMonth === AMOUNT_OF_ITS_OWN) return 0
  return price === undefined ? undefined : price * depositMonth
}

type Term = Pick<OwnerForm, 'contractMode' | 'beginTime' | 'endTime'>
const withoutPeriod = (fee: ContractFee): ContractFee => ({ ...fee, beginTime: undefined, endTime: undefined })

/** A fee that is charged throughout has no period until it is sent: it follows the term. */
export const charged = (fee: ContractFee, { beginTime, endTime }: Term): ContractFee =>
  fee.beginTime === beginTime && fee.endTime === endTime ? withoutPeriod(fee) : fee

/** Beside a fixed rent, fees have no period of their own. */
export const withPeriod = (fee: ContractFee, form: Term): ContractFee =>
  isShared(form) && form.endTime && !fee.beginTime && !fee.endTime
    ? { ...fee, beginTime: form.beginTime, endTime: form.endTime }
    : fee

/** A contract that exists keeps its fees. */
export function proposedFees(form: Term, fields: OwnerFields, stored: OwnerForm | undefined): ContractFee[] {
  if (stored?.contractMode === form.contractMode) return stored.otherExpenses.map(fee => charged(fee, stored))
  if (isShared(form)) return []
  const usual = configuredFees(fields.contractMode.contractMode1.otherExpenses)
  return usual.length ? usual : (stored?.otherExpenses ?? []).map(withoutPeriod)
}
