import type { ContractFee } from '@/areas/billPlan/api'
import type { Lengthened } from '@/areas/billPlan/rules/dates'
import { paymentsIn } from '@/areas/billPlan/rules/deposit'
import { defaultPayday, paydayForPeriod, type Payday } from '@/areas/billPlan/rules/payday'
import { FeeBearer } from '@/areas/fees/codes'
import type { RentScheme } from '@/areas/houses/api/houses'
import { CustomerType } from '@/areas/people/codes'
import { agreedDepositMonth, feesAgreedIn } from '@/areas/reservations/rules/record'
import type { Change } from '@/core/changes'
import { pick } from '@/core/copy'
import { presetCode, presetOf } from '@/core/fieldConfig'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { ContractModel } from '../codes'
import type { FeeBearerDetail } from '../api/record'
import type { ContractForm } from './convert'
import type { CustomEntries } from '@/areas/contracts/rules/customFields'
import { configuredFees } from '@/areas/billPlan/rules/fees'
import { joinFees, withReservedFees, withSchemeFees } from './fees'
import { optionalFields, presetTexts, type ContractFields } from './fields'
import { frameworkLines } from './framework'
import type { EnteredParties } from './people'
import { evenLayout, PeriodMode, type PeriodLayout } from '@/areas/billPlan/rules/periods'
import { paymentText, withAgreed, type Payment } from '@/areas/billPlan/rules/payment'
import { rentFields, schemeOf, type RentChoices, type RentTerms } from './rentChoice'
import {
  isSameContractMonth,
  resolveConfiguredEchoRentalPeriod,
  resolveRentalPeriodDefault,
  resolveRentalPeriodDefaultAfterDeptChange,
} from '@/areas/billPlan/rules/rentalPeriod'
import type { FormVariant } from './variant'

// What a contract's terms are until somebody chooses them. The rent has `rentOf`.

/** The terms of the framework contract that was linked. */
export interface Granted extends FeeBearerDetail {
  feeBearer?: FeeBearer
}

/** The rent follows from `rentBy`: whatever else is written there would overrule that for good. */
type WorkedOut = Exclude<keyof RentTerms, 'deposit'>

/** The form, with what people chose that its terms follow from. */
export interface DraftForm
  extends Omit<ContractForm, WorkedOut>, Readonly<Pick<ContractForm, WorkedOut>>, RentChoices, CustomEntries {
  granted?: Granted
  feeChanges?: Change<ContractFee>[]
  lengthened?: Lengthened
  /** The terms that the stages or scattered periods were made for. */
  laidOutFor?: string
  entered: EnteredParties
}

const termFields = [
  ...(['beginTime', 'depositMonth', 'periodMonth', 'payPattern', 'payPatternValue', 'freePeriodPosition'] as const),
  ...(['rentalPeriodMode', 'zeroRentPeriod', 'otherExpenses', 'feeBearer', 'downPaymentBillDate'] as const),
  ...(['isProduceRentDeposit', 'isUseBook', 'isAllowApplyInvoice'] as const),
  ...(['contractMedium', 'templateId', 'certPlatform', 'sendFlg', 'signer', 'invoiceInfo'] as const),
  ...presetTexts,
] satisfies (keyof ContractForm)[]

/** What the form has a value for until somebody chooses one. */
export type ProposedTerms = RentTerms & Pick<ContractForm, (typeof termFields)[number]>

/** What the form keeps of a record, whose other fields are one more source of proposals. */
export function withoutProposed<Terms extends Partial<ContractForm>>(terms: Terms): Omit<Terms, keyof ProposedTerms> {
  const rest = { ...terms }
  for (const field of [...rentFields, ...termFields]) delete rest[field]
  return rest
}

export interface TermSources {
  /** What the form began with. */
  start: ContractForm
  /** What of that stays. */
  variant: Pick<FormVariant, 'follows' | 'goesOn' | 'keepsPayment'>
  /** It is a contract, and the form still has its houses. */
  isSameHouse: boolean
  /** Its fees that stay whatever the payment is. */
  carried: readonly ContractFee[]
  /** The department's settings. */
  fields: ContractFields
  /** The house's own terms for each payment period. */
  schemes: readonly RentScheme[]
}

type Settled = Pick<ContractForm, 'modelType' | 'deptId' | 'frameworkId' | 'beginTime' | 'endTime' | 'periodMonth'> &
  Pick<RentChoices, 'reservation'> & { granted?: Granted }

export function proposedPayment(
  { modelType, granted, reservation }: Pick<Settled, 'modelType' | 'granted' | 'reservation'>,
  { start, variant, isSameHouse, fields, schemes }: TermSources,
): Payment {
  const own = schemes.find(({ isDefault }) => isDefault)
  const usual = own ? { depositMonth: 1, periodMonth: own.periodMonth } : paymentsIn(fields.depositPeriodType).usual
  const otherwise =
    variant.keepsPayment || isSameHouse
      ? start
      : modelType === ContractModel.framework
        ? { depositMonth: AMOUNT_OF_ITS_OWN, periodMonth: 1 }
        : (usual ?? start)
  return {
    depositMonth: granted?.depositMonth ?? agreedDepositMonth(reservation ?? {}) ?? otherwise.depositMonth,
    periodMonth: granted?.periodMonth ?? (reservation?.agreePeriodMonth || otherwise.periodMonth),
  }
}

/**
 * The pairs that may be chosen and the one that was `agreed` before, each once, the shortest period first; undefined where
 * any may be.
 */
export function offeredPayments({ fields, schemes }: TermSources, agreed: Payment): Payment[] | undefined {
  const own = schemes.filter(({ isRentSchemeConfig }) => isRentSchemeConfig === 1)
  const { offered } = paymentsIn(
    fields.depositPeriodType,
    own.map(({ periodMonth }) => ({ depositMonth: 1, periodMonth })),
  )
  if (!offered) return undefined
  const unique = new Map(withAgreed(offered, agreed).map(payment => [paymentText(payment), payment]))
  return [...unique.values()].sort((one, other) => one.periodMonth - other.periodMonth)
}

/** A rent day that was agreed for one payment period has the usual number in another. */
export function proposedPayday(
  { granted, periodMonth }: Pick<Settled, 'granted' | 'periodMonth'>,
  { start, variant, fields }: TermSources,
): Payday {
  const options = fields.payPattern.payPatternList
  const agreed = granted?.payPattern ? granted : variant.keepsPayment ? start : undefined
  if (!agreed) return defaultPayday(options, periodMonth)
  return (agreed.periodMonth ?? periodMonth) === periodMonth
    ? pick(agreed, ['payPattern', 'payPatternValue'])
    : paydayForPeriod(agreed, options, periodMonth)
}

/** Who pays for those who move in under the contract. */
export function proposedBearer(
  { modelType, frameworkId, granted }: Pick<Settled, 'modelType' | 'frameworkId' | 'granted'>,
  { start, variant, fields }: TermSources,
): FeeBearer | undefined {
  if (granted) return granted.feeBearer
  if (start.frameworkId && !frameworkId) return undefined
  if (variant.keepsPayment || modelType === ContractModel.oneHouse) return start.feeBearer
  return (
    presetCode(fields.costBearer) ?? (modelType === ContractModel.framework ? FeeBearer.occupant : FeeBearer.tenant)
  )
}

export const usualFirstBill = (
  { customerType }: Pick<ContractForm['signer'], 'customerType'>,
  { initialBillMold, initialBillMoldFirm }: ContractFields,
): number | undefined => presetCode(customerType === CustomerType.enterprise ? initialBillMoldFirm : initialBillMold)

export const proposedTexts = ({ start, fields }: TermSources) =>
  Object.fromEntries(presetTexts.map(field => [field, presetOf(optionalFields(fields)[field], start[field])])) as Pick<
    ContractForm,
    (typeof presetTexts)[number]
  >

/** The fees of the contract that the form began with hold for their payment period; in any other, the house's and the department's do. */
export function proposedFees(form: Settled, sources: TermSources): ContractFee[] {
  const { start, variant, carried, fields, schemes } = sources
  const { frameworkId, periodMonth, deptId } = form
  const isSameFramework = frameworkId === start.frameworkId
  const granted = form.granted && frameworkLines(form.granted)
  if (granted && (granted.length || !isSameFramework)) return granted
  const scheme = schemeOf({ schemes }, periodMonth)
  const listed = joinFees(scheme?.otherExpensesList ?? [], configuredFees(fields.otherExpenses))
  const usual = withReservedFees(listed, feesAgreedIn(form.reservation ?? {}))
  if (!variant.follows) return usual
  const former = start.otherExpenses
  const besideUsual = () => joinFees(withSchemeFees(former, scheme), usual)
  if (!variant.keepsPayment) return fields.otherExpenses.length ? usual : besideUsual()
  if (!isSameFramework || (!frameworkId && periodMonth !== start.periodMonth)) return joinFees(carried, usual)
  return variant.goesOn || frameworkId || deptId === start.deptId ? former : besideUsual()
}

/**
 * A new contract begins with the department's layout as soon as its terms are whole, any other with that of the one before,
 * unless somebody picks a department that is neither that one's nor the house's.
 */
export function proposedLayout(
  form: Settled & Pick<ContractForm, 'houses' | 'price' | 'signType'>,
  { start, variant, fields }: TermSources,
): Pick<PeriodLayout, 'rentalPeriodMode' | 'zeroRentPeriod'> {
  const config = fields.rentalPeriodDefaultConfig
  const terms = pick(form, ['beginTime', 'endTime', 'price', 'periodMonth', 'signType'])
  const { state } = !variant.follows
    ? resolveRentalPeriodDefault({ config, form: terms })
    : [start, ...form.houses].some(({ deptId }) => deptId === form.deptId)
      ? resolveConfiguredEchoRentalPeriod({ source: { ...start, ...terms, custom: start.rentalPeriodMode }, config })
      : resolveRentalPeriodDefaultAfterDeptChange({ config, form: terms })
  const hasRoom = state?.mode !== PeriodMode.scattered || !isSameContractMonth(terms)
  return state && hasRoom
    ? { rentalPeriodMode: state.mode, zeroRentPeriod: state.zeroRentPeriod }
    : pick(evenLayout(), ['rentalPeriodMode', 'zeroRentPeriod'])
}
