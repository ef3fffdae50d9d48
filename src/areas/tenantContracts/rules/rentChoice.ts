import { DiscountType } from '@/areas/fees/codes'
import type { RentScheme } from '@/areas/houses/api/houses'
import { agreedDepositMonth } from '@/areas/reservations/rules/record'
import { pick } from '@/core/copy'
import type { Fen } from '@/core/money'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { depositAfter, depositFor, depositStays } from '@/areas/billPlan/rules/deposit'
import type { ContractForm } from './convert'
import type { SignedReservation } from './entry'
import { departureText, frameworkDeposit, frameworkRent } from './framework'
import { normalizeOptions, resolveSchemeId, type Discount, type DiscountScheme } from './leaseDiscount'
import { discounted, DynamicPricing, noDiscount } from './rent'
import type { FormVariant } from './variant'

/** A rent agreed for one way to pay. Where the house has a price of its own for another one, that holds there. */
export interface AgreedRent {
  price?: Fen
  periodMonth: number
}

/** What somebody settled the rent by last. Without it, the rent is as proposed. `over`: what had settled it until then. */
export type RentChoice =
  | ({ by: 'typed' } & AgreedRent)
  /** What the houses are offered for. */
  | { by: 'listed' }
  /** `agreed`: what stood there before, beside the price list. */
  | { by: 'discount'; discount: Discount; schemeId?: string | null; agreed?: AgreedRent }
  | { by: 'preferential'; price: Fen; originalPrice?: Fen }
  /** `price`: by the company's price rules, once it has come. */
  | { by: 'dynamic'; price?: Fen; over?: RentChoice }
  | { by: 'framework'; over?: RentChoice }
  | { by: 'reservation' }

export const rentFields = [
  ...(['price', 'deposit', 'primevalPrice', 'discount', 'discountType', 'leaseDiscountSchemeId'] as const),
  ...(['isPreferential', 'originalPrice', 'isDynamicPricing'] as const),
] satisfies (keyof ContractForm)[]
export type RentTerms = Pick<ContractForm, (typeof rentFields)[number]>

/** What the rent follows from. */
export interface RentChoices {
  rentBy?: RentChoice
  /** Taken up, with the payment that it was taken up for. */
  reservation?: SignedReservation
}

/** What the form has been told about the rent, by the newest answers. */
export interface RentSources {
  /** The house's prices for each payment period. */
  schemes: readonly RentScheme[]
  /** What the houses are offered for, for whichever period. */
  regular?: Fen
  /** What the form began with, as long as it is about the same houses. */
  stored?: ContractForm
  /** The department's discounts. */
  discounts?: DiscountScheme
}

export interface RentRules extends Pick<FormVariant, 'discountsAgreed' | 'depositIsRent' | 'goesOn'> {
  showsDiscount: boolean
  /** The deposit is a number of rents, not of the houses' prices. */
  depositFollows: boolean
}

type Settled = RentChoices &
  Pick<ContractForm, 'frameworkId' | 'contractFeeBearerDetail' | 'periodMonth' | 'depositMonth'>

export const schemeOf = ({ schemes }: Pick<RentSources, 'schemes'>, periodMonth: number | undefined) =>
  schemes.find(scheme => scheme.periodMonth === periodMonth)

/** The one price list: what the houses are offered for when they are paid for in this way. */
export const listedPrice = (
  sources: Pick<RentSources, 'schemes' | 'regular'>,
  periodMonth: number | undefined,
): Fen | undefined => schemeOf(sources, periodMonth)?.actualPrice ?? sources.regular

/** The discount of a reservation; 0 means that none was agreed. */
export const reservedDiscount = ({
  leaseDiscountValue,
  discount,
}: Pick<SignedReservation, 'leaseDiscountValue' | 'discount'>): Discount => {
  const agreed = (leaseDiscountValue ?? '') === '' ? discount : leaseDiscountValue
  return Number(agreed) ? agreed : undefined
}

type Agreed = 'agreePrice' | 'agreeDeposit' | 'agreeDepositMonth' | 'leaseDiscountValue' | 'discount'

/** What a reservation settles for somebody who moves in without a contract, as it would settle it for one. */
export function reservedTerms(
  reservation: Pick<SignedReservation, Agreed>,
  listed: Fen | undefined,
): { price?: Fen; deposit?: Fen } {
  const { agreePrice, agreeDeposit: deposit, agreeDepositMonth: depositMonth = 0 } = reservation
  const discount = reservedDiscount(reservation)
  if (!discount || listed === undefined) return { price: agreePrice, deposit }
  const price = discounted(listed, discount)
  return { price, deposit: deposit && depositAfter({ deposit, depositMonth }, agreePrice, price) }
}

/** Rent and deposit, from what was chosen and what is known by now: it doesn't matter what came first. */
export function rentOf(form: Settled, sources: RentSources, rules: RentRules): RentTerms {
  const { rentBy, reservation, frameworkId, contractFeeBearerDetail: detail, periodMonth, depositMonth } = form
  const { stored, discounts } = sources
  const { showsDiscount } = rules
  const listed = listedPrice(sources, periodMonth)
  /** What was agreed for one payment period holds for another that costs the same. */
  const holds = (agreed: { periodMonth?: number }) =>
    agreed.periodMonth === periodMonth || listedPrice(sources, agreed.periodMonth) === listed
  const isReservedPeriod = holds({ periodMonth: reservation?.agreePeriodMonth || periodMonth })

  const plain = (price: Fen | undefined): RentTerms => ({
    price,
    isPreferential: 0,
    isDynamicPricing: DynamicPricing.off,
  })
  const agreedAt = (price: Fen | undefined): RentTerms => {
    const discount = frameworkId ? departureText(price ?? 0, listed ?? 0) : undefined
    return { ...plain(price), ...(discount && { discount, discountType: DiscountType.tenths, primevalPrice: price }) }
  }
  const granted = (): RentTerms => {
    if (listed === undefined) return plain(stored?.price)
    const { price, discount } = frameworkRent(detail, listed)
    return { ...plain(price), discount, primevalPrice: listed }
  }
  const lessBy = (discount: Discount | false, schemeId?: string | null, base = listed): RentTerms =>
    base === undefined || !discount || !Number(discount)
      ? plain(base)
      : {
          ...plain(discounted(base, discount)),
          discount,
          leaseDiscountSchemeId: schemeId,
          primevalPrice: base,
        }

  function storedRent(terms: ContractForm): RentTerms {
    const isRuled = terms.isPreferential === 1 || terms.isDynamicPricing === DynamicPricing.on
    // Another tenancy has its discount under the scheme that grants it by now.
    const leaseDiscountSchemeId = rules.goesOn
      ? terms.leaseDiscountSchemeId
      : resolveSchemeId(terms.discount, normalizeOptions(discounts))
    if (!isRuled && !holds(terms))
      return frameworkId ? granted() : lessBy(showsDiscount && terms.discount, leaseDiscountSchemeId)
    return { ...pick(terms, rentFields), leaseDiscountSchemeId, ...(!showsDiscount && !frameworkId && noDiscount) }
  }

  function proposed(): RentTerms {
    if (stored) return storedRent(stored)
    if (frameworkId) return granted()
    const usual = discounts?.defaultDiscountValue
    return lessBy(usual, discounts?.schemeId ?? resolveSchemeId(usual, normalizeOptions(discounts)))
  }

  function rent(): RentTerms {
    switch (rentBy?.by) {
      case 'typed':
        return frameworkId || holds(rentBy) ? agreedAt(rentBy.price) : plain(listed)
      case 'listed':
        return plain(listed)
      case 'discount': {
        const { discount, schemeId, agreed } = rentBy
        const isAgreed = agreed && (rules.discountsAgreed ? holds(agreed) : listed === undefined)
        return lessBy(showsDiscount && discount, schemeId, isAgreed ? agreed.price : listed)
      }
      case 'preferential':
        return { ...plain(rentBy.price), isPreferential: 1, originalPrice: rentBy.originalPrice }
      case 'dynamic':
        return { ...plain(rentBy.price ?? listed), isDynamicPricing: DynamicPricing.on }
      case 'framework':
        return granted()
      case 'reservation': {
        if (!reservation) return proposed()
        const { agreePrice, leaseDiscountSchemeId } = reservation
        const discount = showsDiscount && !frameworkId ? reservedDiscount(reservation) : undefined
        // It was promised for the contract to come, so it is taken off what the houses are offered for by now. The rent of the
        // reservation itself is the one without it.
        if (discount) return lessBy(discount, leaseDiscountSchemeId)
        if (!agreePrice) return proposed()
        return frameworkId || isReservedPeriod ? agreedAt(agreePrice) : plain(listed)
      }
      default:
        return proposed()
    }
  }

  /** The reservation's, or what stood there before. */
  function agreedDeposit({ price, discount }: RentTerms): Fen | undefined {
    if (reservation?.agreeDeposit) {
      const { agreeDeposit: deposit, agreePrice } = reservation
      const isProposed = !rentBy || rentBy.by === 'reservation'
      // Beside a discount, it was agreed for the rent without that.
      const isForThisRent = isProposed && !discount && isReservedPeriod
      const agreed = { deposit, depositMonth: agreedDepositMonth(reservation) ?? depositMonth, price: agreePrice }
      if (depositStays(agreed, depositMonth, isForThisRent)) return deposit
    }
    if (!stored) return undefined
    const isSameRent = price === stored.price || (!rules.depositFollows && holds(stored))
    const isRenewed = rentBy?.by === 'framework' && frameworkId === stored.frameworkId
    const mayBeOwn = rules.depositFollows || depositMonth === AMOUNT_OF_ITS_OWN
    return depositStays(stored, depositMonth, isSameRent || isRenewed, mayBeOwn) ? stored.deposit : undefined
  }

  function depositAt(terms: RentTerms): Fen | undefined {
    const { price } = terms
    const grant = frameworkId ? frameworkDeposit(detail, price ?? 0, depositMonth)?.deposit : undefined
    const agreed = grant === undefined || !rentBy ? agreedDeposit(terms) : undefined
    if (agreed !== undefined || grant !== undefined) return agreed ?? grant
    const housePrice = rules.depositIsRent ? (listed ?? price) : listed
    if (depositMonth === AMOUNT_OF_ITS_OWN && rules.depositIsRent) return housePrice
    return depositFor(rules.depositFollows ? price : housePrice, depositMonth)
  }

  const terms = rent()
  return { ...terms, deposit: depositAt(terms) }
}

/** The rent that was agreed beside the price list, before any discount: what a discount stands on. */
export function agreedBeneath(
  { rentBy, reservation, periodMonth }: Settled,
  stored?: ContractForm,
): AgreedRent | undefined {
  switch (rentBy?.by) {
    case undefined:
      return stored && { price: stored.primevalPrice ?? stored.price, periodMonth: stored.periodMonth }
    case 'typed':
      return rentBy
    case 'discount':
      return rentBy.agreed
    case 'reservation': {
      const { agreePrice: price, agreePeriodMonth } = reservation ?? {}
      return price && !reservedDiscount(reservation!)
        ? { price, periodMonth: agreePeriodMonth || periodMonth }
        : undefined
    }
    default:
      return undefined
  }
}
