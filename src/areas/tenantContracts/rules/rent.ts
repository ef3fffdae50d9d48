import type { HouseEntry, RentScheme } from '@/areas/houses/api/houses'
import { formatMoney, toFen, toYuan, type Fen } from '@/core/money'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { PriceFloor } from '../codes'
import { calculatePrice, type Discount } from './leaseDiscount'
import { paymentText, type Payment } from '@/areas/billPlan/rules/payment'

export const DynamicPricing = { off: 1, on: 2 } as const

/** What the houses are offered for, and the least that they may be let for. */
export interface HousePrices {
  housePrice?: Fen
  basePrice?: Fen
}

export interface Rent {
  price?: Fen
  primevalPrice?: Fen
  discount?: string | number
  leaseDiscountSchemeId?: string | null
  isPreferential?: number
  originalPrice?: Fen
  isDynamicPricing?: number
}

export const noDiscount = { discount: undefined, leaseDiscountSchemeId: undefined }
export const discounted = (price: Fen, discount: Discount): Fen => toFen(calculatePrice(toYuan(price), discount))

/**
 * What a stored rent was before its discount. The record's own `primevalPrice` is the house's price when the contract
 * was signed: often the same, but not where the rent was agreed otherwise or that price was corrected.
 */
export function rentBeforeDiscount({ price = 0, discount, primevalPrice: housePrice }: Rent): Fen | undefined {
  if (!discount) return undefined
  const share = Number(discount) / 10
  // Under a framework contract the discount is a text about the house's price.
  if (!(share > 0) || (housePrice !== undefined && discounted(housePrice, discount) === price)) return housePrice
  return Math.round(price / share)
}

export const floorOf = (priceType: number, { housePrice, basePrice }: HousePrices): Fen =>
  (priceType === PriceFloor.housePrice ? housePrice : priceType === PriceFloor.basePrice ? basePrice : 0) ?? 0

export const floorText = (floor: Fen) => `租金不可低于${formatMoney(floor, { plain: true })}`

/** What a contract can be saved with. The company's own discounts and price rules may go below the floor. */
export const leastRent = ({ discount, isPreferential, isDynamicPricing }: Rent, floor: Fen): Fen =>
  discount || isPreferential || isDynamicPricing === DynamicPricing.on ? 0 : floor

export const applyFloor = (price: Fen | undefined, floor: Fen): { price: Fen | undefined; notice: string } =>
  (price ?? 0) < floor ? { price: floor, notice: floorText(floor) } : { price, notice: '' }

/** The deposit for so many months: of the agreed rent where it `follows` that, else of the house's price. */
export function depositFor(
  form: { price?: Fen; deposit?: Fen; depositMonth: number },
  follows: boolean,
  housePrice?: Fen,
): Fen | undefined {
  if (form.depositMonth === AMOUNT_OF_ITS_OWN) return form.deposit
  const base = follows ? form.price : housePrice
  return base === undefined ? undefined : base * form.depositMonth
}

interface Deposit {
  deposit?: Fen
  depositMonth: number
}

/** The deposit was agreed by itself, and outlives another rent. Otherwise it is so many rents. */
export const isOwnDeposit = ({ deposit, depositMonth }: Deposit, rent: Fen | undefined): boolean =>
  depositMonth === AMOUNT_OF_ITS_OWN || (deposit !== undefined && deposit !== (rent ?? 0) * depositMonth)

/**
 * An agreed deposit stays for its months: beside the rent that it was agreed for, and where it was agreed by itself, beside
 * any. Of one that follows the houses' prices (`mayBeOwn` is false), nothing tells that it was.
 */
export const depositStays = (
  agreed: Deposit & { price?: Fen },
  depositMonth: number,
  isSameRent: boolean,
  mayBeOwn = true,
): boolean => agreed.depositMonth === depositMonth && (isSameRent || (mayBeOwn && isOwnDeposit(agreed, agreed.price)))

/** For the contract after one whose rent rose. */
export const depositAfter = (terms: Deposit, firstRent: Fen | undefined, lastRent: Fen): Fen | undefined =>
  isOwnDeposit(terms, firstRent) ? terms.deposit : lastRent * terms.depositMonth

/** Unknown until there is a rent or a subsidy. */
export const payable = (price: Fen | undefined, subsidy: Fen | undefined): Fen | undefined =>
  (price ?? subsidy) === undefined ? undefined : (price ?? 0) + (subsidy ?? 0)

/** The house's own pairs and the company's, each once, the shortest period first. */
export function mergePresets(schemes: readonly RentScheme[], presets: readonly Payment[]): Payment[] {
  const own = schemes
    .filter(scheme => scheme.isRentSchemeConfig === 1)
    .map(({ periodMonth }) => ({ depositMonth: 1, periodMonth }))
  const unique = new Map([...own, ...presets].map(payment => [paymentText(payment), payment]))
  return [...unique.values()].sort((one, other) => one.periodMonth - other.periodMonth)
}

/** What the houses are offered for together, each price only where one of them has it. */
export function pricesOf(houses: readonly HouseEntry[]): { regular?: Fen; preferential?: Fen } {
  const sum = (priceOf: (house: HouseEntry) => Fen | undefined) =>
    houses.reduce((total, house) => total + (priceOf(house) ?? 0), 0)
  return {
    regular: houses.some(house => house.actualPrice !== undefined) ? sum(house => house.actualPrice) : undefined,
    preferential: houses.some(house => house.preferentialPrice)
      ? sum(house => house.preferentialPrice || house.actualPrice)
      : undefined,
  }
}
