import { addMonthsWithinMonth } from '@/core/date'
import { PayPattern } from '../codes'
import { addDays, withDayOfMonth } from './dates'

export interface Payday {
  payPattern?: PayPattern
  payPatternValue?: number | string
}

/** One pattern as the company offers it. */
export interface PaydayOption {
  type: PayPattern
  checked?: number | boolean
  default?: number | string | null
  /** Other numbers for some payment periods. */
  configList?: { periodType: number; default?: number | string | null }[]
}

/** form: a tenant's contract · short: one about several houses · owner: the company pays. */
export type PaydayWords = 'form' | 'short' | 'owner'

const texts: Record<PayPattern, [before: string, after?: string]> = {
  [PayPattern.daysBefore]: ['账单开始前，提前', '天收租'],
  [PayPattern.dayOfMonth]: ['固定', '号收租'],
  [PayPattern.dayOfMonthBefore]: ['固定', '号收租(每期提前一个月)'],
  [PayPattern.monthBefore]: ['提前1个月收租'],
  [PayPattern.dayOfMonthAfter]: ['账单结束后，固定', '号收租'],
  [PayPattern.daysAfter]: ['账单结束后', '天内收租'],
}

/** What stands before the number and behind it; a pattern without a number has only the first. */
export function paydayParts(pattern: PayPattern, words: PaydayWords = 'form'): [before: string, after?: string] {
  const [before = '', after] = texts[pattern] ?? []
  const begin = words !== 'form' && pattern === PayPattern.daysBefore ? '提前' : before
  return words === 'owner' ? [begin.replace('收租', '付款'), after?.replace('收租', '付款')] : [begin, after]
}

/** A month ahead needs none, and may come without. */
export const hasNumber = ({ payPattern, payPatternValue }: Payday): boolean =>
  payPattern === PayPattern.monthBefore || (payPatternValue ?? '') !== ''

export function paydayText(payday: Payday | undefined, words?: PaydayWords): string {
  if (!payday?.payPattern || !hasNumber(payday)) return '请设置'
  const [before, after] = paydayParts(payday.payPattern, words)
  return after ? `${before}${payday.payPatternValue}${after}` : before
}

export const numberRange = (pattern: PayPattern): { min: number; max: number } =>
  pattern === PayPattern.daysBefore || pattern === PayPattern.daysAfter ? { min: 0, max: 365 } : { min: 1, max: 31 }

export const offeredPatterns = (options: readonly PaydayOption[], periodMonth: number | undefined): PayPattern[] =>
  options
    .filter(({ type, checked }) => checked && (type !== PayPattern.monthBefore || periodMonth === 1))
    .map(({ type }) => type)

export function defaultNumber(options: readonly PaydayOption[], pattern?: PayPattern, periodMonth?: number) {
  if (pattern === PayPattern.monthBefore) return 1
  const option = options.find(({ type }) => type === pattern)
  const number = option?.configList?.find(({ periodType }) => periodType === periodMonth)?.default || option?.default
  // No month has a day 0: none is set then.
  return !option || (number ?? '') === '' || Number(number) < numberRange(option.type).min ? undefined : Number(number)
}

/** None where a month ahead is all that is offered: nobody gets that unasked. */
export function defaultPayday(options: readonly PaydayOption[], periodMonth?: number): Payday {
  const [payPattern] = offeredPatterns(options, undefined)
  return { payPattern, payPatternValue: defaultNumber(options, payPattern, periodMonth) }
}

/** The rent day after the payment period has changed. */
export function paydayForPeriod(payday: Payday, options: readonly PaydayOption[], periodMonth: number): Payday {
  const { payPattern, payPatternValue } = payday
  if (payPattern === PayPattern.monthBefore && periodMonth !== 1) return defaultPayday(options, periodMonth)
  // A usual number of 0 takes the place of none that was agreed.
  return { payPattern, payPatternValue: defaultNumber(options, payPattern, periodMonth) || payPatternValue }
}

export const isPaidAfterwards = ({ payPattern }: Payday): boolean =>
  payPattern === PayPattern.dayOfMonthAfter || payPattern === PayPattern.daysAfter

/** When the bill over these days is due. */
export function dueDay({ payPattern, payPatternValue }: Payday, begin: string, end: string): string {
  const number = Number(payPatternValue) || 0
  switch (payPattern) {
    case PayPattern.dayOfMonth:
      return withDayOfMonth(begin, number)
    case PayPattern.dayOfMonthBefore:
      return withDayOfMonth(addMonthsWithinMonth(begin, -1), number)
    case PayPattern.monthBefore:
      return addMonthsWithinMonth(begin, -1)
    case PayPattern.dayOfMonthAfter:
      return withDayOfMonth(addMonthsWithinMonth(end, 1), number)
    case PayPattern.daysAfter:
      return addDays(end, number)
    default:
      return addDays(begin, -number)
  }
}
