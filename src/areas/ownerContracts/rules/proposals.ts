import type { ContractFee } from '@/areas/billPlan/api'
import type { Lengthened } from '@/areas/billPlan/rules/dates'
import type { CustomerType } from '@/areas/people/codes'
import type { Held } from '@/areas/people/flows/usePerson'
import { usualFreePosition } from '@/areas/billPlan/codes'
import type { CustomEntries } from '@/areas/contracts/rules/customFields'
import { depositFor, depositStays, paymentsIn, usualPayment } from '@/areas/billPlan/rules/deposit'
import { configuredFees } from '@/areas/billPlan/rules/fees'
import type { Change } from '@/core/changes'
import { toFen, type Fen } from '@/core/money'
import { flag } from '@/core/number'
import type { OwnerMode } from '../codes'
import { STAGED, type OwnerFields } from './fields'
import { isShared, type OwnerForm } from './form'
import type { OwnerDraft } from './owner'

// What an owner's contract says until somebody chooses otherwise.

interface Terms extends OwnerForm {
  /** The rent is paid in stages. */
  isStaged: boolean
  /** Who bears what the online split costs. */
  splitFeeBearer: number
}

/** What follows from a contract of the same kind, or from the department. */
export const settledTerms = [
  ...(['depositMonth', 'periodMonth', 'freePeriodPosition', 'isProduceRentDeposit', 'isStaged'] as const),
  ...(['isWholeAllocation', 'wholeAllocationPercent', 'handlingFeeBearType', 'costAllocation'] as const),
  ...(['splitFeeBearer'] as const),
] satisfies (keyof Terms)[]

const proposedFields = [
  ...settledTerms,
  ...(['contractMode', 'deposit', 'payPattern', 'payPatternValue', 'otherExpenses'] as const),
  ...(['contractMedium', 'templateId', 'certPlatform', 'sendFlg', 'owner', 'property'] as const),
] satisfies (keyof Terms)[]

export type ProposedTerms = Pick<Terms, (typeof proposedFields)[number]>

/** Those that the department has set. Its amounts are yuan and its percentages plain. */
export function usualTerms(fields: OwnerFields): Pick<ProposedTerms, (typeof settledTerms)[number]> {
  const { contractMode1: fixed, contractMode2: shared } = fields.contractMode
  const { isWholeAllocation, wholeAllocationPercent: percent, handlingFeeBearType, costAllocation } = shared
  return {
    ...(paymentsIn(fixed.depositPeriodType).usual ?? usualPayment),
    freePeriodPosition: usualFreePosition(fixed.freePeriodPosition),
    isProduceRentDeposit: flag(Number(fixed.isProduceRentDeposit.default)),
    isStaged: Number(fixed.customizePaymentPeriod.default) === STAGED,
    isWholeAllocation,
    wholeAllocationPercent: percent && toFen(percent),
    handlingFeeBearType,
    splitFeeBearer: shared.airAllocationHandlingFeeBearType,
    costAllocation: costAllocation.map(row => ({ ...row, allocationValue: toFen(row.allocationValue) })),
  }
}

/** What the form keeps of a record, whose other fields are one more source of proposals. */
export function withoutProposed(terms: OwnerForm) {
  const rest: Partial<Terms> = { ...terms }
  for (const field of proposedFields) delete rest[field]
  return rest as Omit<OwnerForm, keyof ProposedTerms>
}

/** The form, with what people chose that its terms follow from. */
export interface DraftForm extends OwnerForm, ProposedTerms, CustomEntries {
  /** What was entered of the owner, as a person and as an enterprise. */
  owners: Record<CustomerType, Held<OwnerDraft>>
  ownerType?: CustomerType
  /** What was done to the fees, beside a fixed rent and beside a shared income. */
  feeChanges: Partial<Record<OwnerMode, Change<ContractFee>[]>>
  lengthened?: Lengthened
  /** The rent and the terms that the stages or scattered periods were made for. */
  laidOut?: { price?: Fen; terms: string }
}

/** Beside a shared income, any deposit that was agreed stays. */
export function proposedDeposit(
  form: Pick<OwnerForm, 'contractMode' | 'price' | 'depositMonth'>,
  stored: OwnerForm | undefined,
): Fen | undefined {
  if (isShared(form)) return stored?.deposit
  const { price, depositMonth, contractMode } = form
  if (stored?.contractMode === contractMode && depositStays(stored, depositMonth, stored.price === price))
    return stored.deposit
  return depositFor(price, depositMonth)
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
