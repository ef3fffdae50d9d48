import { toFen, toYuan, type Yuan } from '@/core/money'

/** A discount in tenths of the rent, as it is spoken of: 9.5 leaves 95 percent. Empty for none. */
export type Discount = number | string | null | undefined

/** The discounts that a store grants. */
export interface DiscountScheme {
  schemeId?: string | null
  defaultDiscountValue?: Discount
  options?: { value: number | string; schemeId?: string | null }[]
}

export interface DiscountOption {
  label: string
  value: string
  schemeId: string | null
}

export interface ChosenDiscount {
  discount: Discount
  leaseDiscountSchemeId: string | null
}

const isSet = (discount: Discount) => discount !== null && discount !== undefined && discount !== ''

/** "无折扣" always comes first, and is all that is left where the discounts can't be had. */
export function normalizeOptions(scheme?: DiscountScheme | null): DiscountOption[] {
  const options = (scheme?.options ?? []).map(({ value, schemeId }) => ({
    label: `${value}折`,
    value: String(value),
    schemeId: schemeId ?? scheme?.schemeId ?? null,
  }))
  return [{ label: '无折扣', value: '', schemeId: null }, ...options]
}

/** The agreed discounts that a store offers no more, as options: they can be gone back to after another one was tried. */
export function formerOptions(
  offered: readonly DiscountOption[],
  agreed: readonly Partial<ChosenDiscount>[],
): DiscountOption[] {
  const options = agreed.flatMap(({ discount, leaseDiscountSchemeId: schemeId = null }) =>
    Number(discount) ? [{ label: `${discount}折`, value: String(discount), schemeId }] : [],
  )
  const isFirst = ({ value }: DiscountOption, index: number) =>
    options.findIndex(option => option.value === value) === index
  return options.filter(isFirst).filter(({ value }) => !offered.some(option => option.value === value))
}

export const resolveSchemeId = (discount: Discount, options: readonly DiscountOption[]): string | null =>
  options.find(option => option.value === String(discount ?? ''))?.schemeId ?? null

/** The monthly rent after the discount, to the fen. */
export const calculatePrice = (price: Yuan | string, discount: Discount): Yuan =>
  toYuan(isSet(discount) ? Math.round((toFen(price) * Number(discount)) / 10) : toFen(price))

/** Without a discount there is no scheme either. */
export const createSubmitData = (discount: Discount, schemeId?: string | null): ChosenDiscount =>
  isSet(discount)
    ? { discount, leaseDiscountSchemeId: schemeId ?? null }
    : { discount: '', leaseDiscountSchemeId: null }
