import type { HouseEntry } from '@/areas/houses/api/houses'
import { formatMoney, toFen, toYuan, type Fen } from '@/core/money'
import { PriceFloor } from '../codes'
import { calculatePrice, type Discount } from './leaseDiscount'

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

/** Unknown until there is a rent or a subsidy. */
export const payable = (price: Fen | undefined, subsidy: Fen | undefined): Fen | undefined =>
  (price ?? subsidy) === undefined ? undefined : (price ?? 0) + (subsidy ?? 0)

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
