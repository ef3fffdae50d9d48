/*
 * Turns the prices sent with a form into the Pricing that is stored, and a stored Pricing back
 * into what is shown. readPricing brings both ways of asking a rent down to one monthly price,
 * from which rentSchemes and storedPrices work out the rent for a payment period. Two optional
 * fields carry meaning by being there: squareMeterPrice marks a rent by area, and priceRules marks
 * a base price by period.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import type { RentScheme } from '@/areas/houses/api/houses'
import { BasePriceType, PriceMode, SchemeRule } from '@/areas/houses/codes'
import {
  blankPrices,
  blankTerms,
  isPerSquareMeter,
  lacksCommission,
  monthlyRent,
  periodsProblem,
  schemeRent,
  WHOLE,
  type Prices,
} from '@/areas/houses/rules/prices'
import { filled } from '@/areas/houses/rules/records'
import { joinFees } from '@/areas/tenantContracts/rules/fees'
import { parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import { flag } from '../../queries'
import type { Pricing } from './model'

export const noPricing = (): Pricing => ({ price: 0, basePrice: 0, preferentialPrice: 0, terms: blankTerms() })

/** Checks the prices that a form has sent for a place of this size. */
export function readPricing(sent: Partial<Prices>, area: number): Pricing {
  const form = filled(blankPrices(), sent)
  // A missing amount counts as 0, which is also the lowest one allowed.
  const amount = (value: Fen | null | undefined, name: string) => requireAmount(value ?? 0, name, { min: 0 })
  // Checked in both modes, though it is stored as sent only where the rent goes by square meter.
  const asked = amount(form.actualPrice, '出租价格')
  // Undefined and not an empty list where the base price doesn't go by period, because
  // storedPrices reads basePriceType from whether the rules exist. Rules sent along with another
  // type are dropped.
  const periods = form.basePriceType === BasePriceType.byPeriod ? form.priceRuleList : undefined
  // A problem with the periods is reported before a missing commission.
  const problem = periodsProblem(periods ?? []) || (lacksCommission(form) && '请输入佣金')
  if (problem) fail(problem)
  // Covers the fees of the house and those inside each payment scheme, flattened into one list.
  for (const fee of [form.otherExpenses, ...form.rentSchemeList.map(scheme => scheme.otherExpensesList)].flat())
    amount(fee.price, '其他费用')

  return {
    price: monthlyRent(form, area),
    squareMeterPrice: isPerSquareMeter(form) ? asked : undefined,
    basePrice: amount(form.basePrice, '租金底价'),
    priceRules: periods?.map(({ timeType, beginTime, endTime, price }) => ({
      timeType,
      beginTime: parseDate(beginTime)?.getTime(),
      endTime: parseDate(endTime)?.getTime(),
      price: amount(price, '租金底价'),
    })),
    preferentialPrice: amount(form.preferentialPrice, '优惠价'),
    terms: filled(blankTerms(), form),
  }
}

/**
 * Thirteen periods: 1 to 12 months, and payment at once.
 */
const payPeriods = [...Array.from({ length: 12 }, (_, index) => index + 1), PAID_AT_ONCE]

/** One for each payment period: with fees of its own and the house's. Where none was configured, the house's rent holds. */
export const rentSchemes = ({ price, terms }: Pricing, basePrice: Fen): RentScheme[] =>
  payPeriods.map(periodMonth => {
    const configured = terms.rentSchemeList.find(scheme => scheme.periodMonth === periodMonth)
    const usual = { type: SchemeRule.percent, percent: WHOLE, periodMonth, isDefault: 0 } as const
    // The scheme is spread first so that the fields below replace its own: the fees joined with
    // those of the house, and the rent worked out from the current price.
    return {
      ...(configured ?? usual),
      otherExpensesList: joinFees(configured?.otherExpensesList ?? [], terms.otherExpenses),
      isRentSchemeConfig: flag(configured),
      // A house may have no price yet.
      actualPrice: configured ? schemeRent(price, configured) : price,
      basePrice,
    }
  })

/** Who may not see the lowest rent learns none for the periods either. */
export const storedPrices = (pricing: Pricing, seesBasePrice: boolean) => ({
  priceMode: pricing.squareMeterPrice === undefined ? PriceMode.monthly : PriceMode.perSquareMeter,
  pricePerSquareMeter: pricing.squareMeterPrice,
  basePriceType: flag(pricing.priceRules),
  basePrice: seesBasePrice ? pricing.basePrice : 0,
  priceRuleList: (seesBasePrice && pricing.priceRules) || [],
  preferentialPrice: pricing.preferentialPrice || undefined,
  isCommission: flag(pricing.terms.isCommission),
  isCommissionImmediate: flag(pricing.terms.isCommissionImmediate),
  commissionSchemeDTO: pricing.terms.commissionSchemeForm,
  rentSchemeList: pricing.terms.rentSchemeList.map(scheme => ({
    ...scheme,
    currentPrice: schemeRent(pricing.price, scheme),
  })),
})
