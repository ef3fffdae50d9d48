import { flag } from '@/core/number'
import { AmountRule } from '@/areas/fees/codes'
import type { OtherFeeLine } from '@/areas/fees/flows/otherFees'
import { copyOf } from '@/core/copy'
import { addDays, formatDate } from '@/core/date'
import { formatYuan, toYuan, type Fen } from '@/core/money'
import { payCycleText } from '@/core/options'
import type { PriceRule } from '../api/view'
import { BasePriceType, CommissionMethod, PeriodType, PriceMode, SchemeRule } from '../codes'

// The prices of a house, a room or a room type. They are fen from the form to the back end.

export interface HouseFee extends OtherFeeLine {
  /** 1: the company has set it, and a new house neither changes nor removes it. */
  unEditable?: number
}

/** What the rent is when it is paid by so many months. */
export interface SchemeTerms {
  periodMonth: number
  isDefault: 0 | 1
  /** A `SchemeRule`. */
  type: number
  /** What is added or taken off. */
  price?: Fen
  percent?: number
  otherExpensesList: HouseFee[]
}

export interface Commission {
  /** A `CommissionMethod`. */
  settlementMethod: number
  amount?: Fen
  percent?: number
  redEnvelopeAmount?: Fen
}

export interface PricePeriod {
  timeType: number
  beginTime: string
  endTime: string
  price?: Fen
}

/** What goes with the rent. */
export interface RentTerms {
  isCommission: 0 | 1
  isCommissionImmediate: 0 | 1
  commissionSchemeForm: Commission
  otherExpenses: HouseFee[]
  rentSchemeList: SchemeTerms[]
}

export interface Prices extends RentTerms {
  priceMode: number
  /** By the month or by the square metre, as `priceMode` says. */
  actualPrice?: Fen
  basePriceType: number
  /** The lowest rent. While nobody has set one, it is the rent. */
  basePrice?: Fen
  priceRuleList: PricePeriod[]
  preferentialPrice?: Fen
}

export const blankTerms = (): RentTerms => ({
  isCommission: 0,
  isCommissionImmediate: 0,
  commissionSchemeForm: { settlementMethod: CommissionMethod.fixed },
  otherExpenses: [],
  rentSchemeList: [],
})

export const blankPrices = (): Prices => ({
  priceMode: PriceMode.monthly,
  actualPrice: undefined,
  basePriceType: BasePriceType.fixed,
  basePrice: undefined,
  priceRuleList: [],
  preferentialPrice: undefined,
  ...blankTerms(),
})

/** Prices as views give them. */
export interface StoredPrices {
  priceMode: number
  pricePerSquareMeter?: Fen
  basePriceType: number
  basePrice: Fen
  priceRuleList: PriceRule[]
  preferentialPrice?: Fen
  isCommission: 0 | 1
  isCommissionImmediate: 0 | 1
  commissionSchemeDTO?: Commission
  rentSchemeList: SchemeTerms[]
}

export const isPerSquareMeter = ({ priceMode }: { priceMode?: number }) => priceMode === PriceMode.perSquareMeter

export function pricesOf(
  stored: StoredPrices & { houseArea?: number; area?: number },
  rent: Fen,
  fees: HouseFee[] = [],
): Prices {
  const isByPeriod = stored.basePriceType === BasePriceType.byPeriod
  const asked = {
    priceMode: isPerSquareMeter(stored) ? PriceMode.perSquareMeter : PriceMode.monthly,
    actualPrice: isPerSquareMeter(stored) ? stored.pricePerSquareMeter : rent,
  }
  const isUsual = [rent, monthlyRent(asked, stored.houseArea ?? stored.area ?? 1)].includes(stored.basePrice)
  return copyOf({
    ...asked,
    basePriceType: isByPeriod ? BasePriceType.byPeriod : BasePriceType.fixed,
    basePrice: isUsual ? undefined : stored.basePrice,
    priceRuleList: (isByPeriod ? stored.priceRuleList : []).map(rule => ({
      ...rule,
      beginTime: formatDate(rule.beginTime),
      endTime: formatDate(rule.endTime),
    })),
    preferentialPrice: stored.preferentialPrice,
    isCommission: stored.isCommission,
    isCommissionImmediate: stored.isCommissionImmediate,
    commissionSchemeForm: stored.commissionSchemeDTO ?? blankTerms().commissionSchemeForm,
    otherExpenses: fees,
    rentSchemeList: stored.rentSchemeList.map(scheme => ({
      ...scheme,
      type: scheme.type || SchemeRule.percent,
      price: scheme.price ?? 0,
    })),
  })
}

/** A gateway may keep what it isn't sent, so what was emptied goes as null. What was never there stays out. */
const sentCommission = (commission: Commission): Commission => ({
  ...commission,
  ...Object.fromEntries(Object.entries(commission).map(([name, value]) => [name, value ?? null])),
})

/**
 * A form as it is sent: without a base price the rent is the lowest, a price by area also has its own name, and each scheme
 * says in yuan what the rent comes to.
 */
export function withSentPrices<Form extends Prices & { houseArea?: number }>(form: Form) {
  const rent = monthlyRent(form, form.houseArea ?? 1)
  return {
    ...form,
    basePrice: form.basePrice ?? rent,
    priceRuleList: form.basePriceType === BasePriceType.byPeriod ? form.priceRuleList : [],
    pricePerSquareMeter: isPerSquareMeter(form) ? form.actualPrice : undefined,
    commissionSchemeForm: sentCommission(form.commissionSchemeForm),
    rentSchemeList: form.rentSchemeList.map(scheme => ({
      ...scheme,
      price: scheme.price ?? 0,
      calcMoney: toYuan(schemeRent(rent, scheme)),
    })),
  }
}

export const monthlyRent = (prices: Pick<Prices, 'priceMode' | 'actualPrice'>, area: number): Fen =>
  Math.round((prices.actualPrice ?? 0) * (isPerSquareMeter(prices) ? area : 1))

export const feeText = ({ type, price, percent, periodMonth }: HouseFee): string =>
  `${type === AmountRule.percentOfRent ? `租金的${percent ?? 0}%` : formatYuan(price)} ${payCycleText(periodMonth)}`

export const commissionText = ({ settlementMethod, amount, percent }: Commission): string =>
  settlementMethod === CommissionMethod.fixed ? formatYuan(amount) : `单月租金的${percent ?? 0}%`

// Rent schemes

export const WHOLE = 100
const TEN_YUAN = 1000

export const limitPercent = (percent: number | undefined): number => Math.min(percent || WHOLE, 1000)

/** A percentage other than the whole is rounded down to ten yuan. */
export function schemeRent(
  rent: Fen | undefined,
  { type, price = 0, percent }: Pick<SchemeTerms, 'type' | 'price' | 'percent'>,
): Fen {
  if (!rent) return 0
  if (type === SchemeRule.plus) return rent + price
  if (type === SchemeRule.minus) return Math.max(rent - price, 0)
  const share = limitPercent(percent)
  return share === WHOLE ? rent : TEN_YUAN * Math.floor(Math.round((rent * share) / WHOLE) / TEN_YUAN)
}

/** Adds the period's scheme or takes it away; one of the schemes is always the default. */
export function toggleScheme(schemes: readonly SchemeTerms[], periodMonth: number): SchemeTerms[] {
  const others = schemes.filter(scheme => scheme.periodMonth !== periodMonth)
  const added = {
    periodMonth,
    isDefault: flag(false),
    type: SchemeRule.percent,
    percent: WHOLE,
    price: 0,
    otherExpensesList: [],
  }
  const all = others.length < schemes.length ? others : [...others, added].sort((a, b) => a.periodMonth - b.periodMonth)
  return all.some(scheme => scheme.isDefault)
    ? all
    : all.map((scheme, index) => ({ ...scheme, isDefault: flag(!index) }))
}

// Base prices by period: each dated one begins the day after the one before ends

const MOST_DATED = 9

export const isDated = ({ timeType }: PricePeriod) => timeType === PeriodType.dated
const periodFrom = (beginTime: string): PricePeriod => ({ timeType: PeriodType.dated, beginTime, endTime: '' })

/** At least one dated period, and last the price for all other times. */
export function startPeriods(periods: readonly PricePeriod[], today: string): PricePeriod[] {
  if (!periods.length) return [periodFrom(today), { timeType: PeriodType.other, beginTime: '', endTime: '' }]
  const dated = periods.filter(isDated)
  return [...(dated.length ? dated : [periodFrom(today)]), ...periods.filter(period => !isDated(period))]
}

/** The dated periods up to `index` stay; where more followed, one new period takes their place. */
export function restartAfter(
  periods: readonly PricePeriod[],
  index: number,
  goesOn = periods.filter(isDated).length > index + 1,
): PricePeriod[] {
  const next = goesOn ? [periodFrom(addDays(periods[index]!.endTime, 1))] : []
  return [...periods.slice(0, index + 1), ...next, ...periods.filter(period => !isDated(period))]
}

export function removePeriod(periods: readonly PricePeriod[], index: number): PricePeriod[] {
  const rest = periods.toSpliced(index, 1)
  return index ? restartAfter(rest, index - 1) : rest
}

/** Why no further period can be added; empty when one can. */
export function periodRefusal(periods: readonly PricePeriod[]): string {
  const dated = periods.filter(isDated)
  if (dated.length >= MOST_DATED) return '最多添加10个时段'
  if (dated.some(({ endTime }) => !endTime)) return '请完善结束时间'
  return dated.some(({ price }) => !price) ? '请完善底价' : ''
}

export function periodsProblem(periods: readonly PricePeriod[]): string {
  if (periods.some(period => isDated(period) && !period.endTime)) return '请完善结束时间'
  return periods.some(({ price }) => (price ?? '') === '') ? '请完善底价' : ''
}

export function lacksCommission({ isCommission, commissionSchemeForm: scheme }: RentTerms): boolean {
  const value = scheme.settlementMethod === CommissionMethod.fixed ? scheme.amount : scheme.percent
  return isCommission === 1 && (value ?? '') === ''
}
