import { formatDate, getMonthDays } from '@/core/date'
import { formatMoney, type Fen } from '@/core/money'
import type { DateBound, WalletFlowFilter } from '../api/statements'

interface Period {
  transactionTimeBegin?: DateBound
  transactionTimeEnd?: DateBound
}

const FIRST_YEAR = 2018
const yearOf = (day: string) => Number(day.slice(0, 4))
const daysOf = (period: Period) =>
  [period.transactionTimeBegin, period.transactionTimeEnd].map(bound => formatDate(bound || undefined)) as [
    string,
    string,
  ]

/** The part of the period between two days; all of them where it has none in common. */
function within(period: Period, first: string, last: string) {
  const [from, to] = daysOf(period)
  const [begin, end] = [from > first ? from : first, to && to < last ? to : last]
  return begin > end
    ? { transactionTimeBegin: first, transactionTimeEnd: last }
    : { transactionTimeBegin: begin, transactionTimeEnd: end }
}

const bounds = [
  ['transactionTimeBegin', 'start'],
  ['transactionTimeEnd', 'end'],
  ['completedTimeBegin', 'start'],
  ['completedTimeEnd', 'end'],
] as const

/** A bound counts by the second, so the last day of a filter has to reach to its end. */
export const wholeDays = <Filter extends WalletFlowFilter>(filter: Filter): Filter => ({
  ...filter,
  ...Object.fromEntries(
    bounds.flatMap(([name, edge]) => (filter[name] ? [[name, formatDate(filter[name], edge)]] : [])),
  ),
})

export function offeredYears(period: Period, today: string): number[] {
  const [from, to] = daysOf(period)
  const [first, last] = from && to ? [yearOf(from), Math.min(yearOf(to), yearOf(today))] : [FIRST_YEAR, yearOf(today)]
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => first + index)
}

export function limitToYear(period: Period, year: number, today: string) {
  const [from, to] = daysOf(period)
  const isOpenEnded = !(from && to) && year === yearOf(today)
  return within(period, `${year}-01-01`, isOpenEnded ? today : `${year}-12-31`)
}

const readMonth = (text: string) => /^(\d{4})\D+0?(\d{1,2})/.exec(text)?.slice(1)

export function monthTitle(text: string): string {
  const [year, month] = readMonth(text) ?? []
  return month ? `${year}年${month}月` : text
}

/** Undefined for a text that names no month. */
export function limitToMonth(period: Period, text: string) {
  const [year, month] = readMonth(text) ?? []
  if (!month) return undefined
  const prefix = `${year}-${month.padStart(2, '0')}`
  return within(period, `${prefix}-01`, `${prefix}-${getMonthDays(`${prefix}-01`)}`)
}

/** Whole yuan go without decimals. */
export const monthAmount = (fen: Fen): string => formatMoney(fen, { signed: true }).replace(/\.00$/, '')

/** From which padded maximum on the axis ends at a multiple of which step. */
const steps = [
  [10_000, 1000],
  [1000, 100],
  [100, 10],
  [10, 5],
  [1, 1],
  [0.1, 0.1],
  [0.01, 0.01],
] as const

/** Where the chart's axis ends, in yuan. */
export function axisEnd(values: readonly number[]): number {
  const padded = 1.05 * Math.max(0, ...values.filter(Number.isFinite))
  if (!padded) return 10
  const step = steps.find(([from]) => padded >= from)?.[1] ?? 0.001
  return Number((Math.ceil(Number((padded / step).toFixed(6))) * step).toFixed(3))
}

export function axisLabel(value: number): string {
  const size = Math.abs(value)
  if (size >= 10_000) return `${Number((value / 10_000).toFixed(1))}万`
  return String(Number(value.toFixed(size < 0.1 ? 3 : size < 1 ? 2 : 1)))
}
