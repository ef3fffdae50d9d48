import {
  addDays,
  addMonthsWithinMonth,
  daysBetween,
  formatDate,
  getEndTimeByQuickMonth,
  getMonthDays,
} from '@/core/date'
import type { RentFree } from '../api'
import { FreePosition } from '../codes'

// The calendar of contracts. Days are "YYYY-MM-DD", so that they compare as texts; a term includes both its ends.
export { addDays }

export interface Length {
  year: number
  month: number
  day: number
}

export const earlier = (one: string, other: string | undefined) => (other && other < one ? other : one)
export const later = (one: string, other: string | undefined) => (other && other > one ? other : one)

/** What follows on a stay begins here: the day of leaving is still paid for, and nobody leaves before the day they came. */
export const dayAfterLeaving = (leaving: string, came: string): string => addDays(later(leaving, came), 1)

/** That day of the same month, or its last one. */
export const withDayOfMonth = (day: string, dayOfMonth: number): string =>
  `${day.slice(0, 8)}${String(Math.min(Math.max(dayOfMonth, 1), getMonthDays(day))).padStart(2, '0')}`

export const endOfWholeMonths = (begin: string, months: number): string =>
  formatDate(getEndTimeByQuickMonth(begin, months))

export const endOfLength = (begin: string, { year, month, day }: Length): string =>
  addDays(endOfWholeMonths(begin, 12 * year + month), day)

export function lengthOf(begin: string, end: string): Length {
  if (!begin || !end || end < begin) return { year: 0, month: 0, day: 0 }
  let months = Math.floor((daysBetween(begin, end) + 1) / 31)
  while (endOfWholeMonths(begin, months + 1) <= end) months++
  return { year: Math.floor(months / 12), month: months % 12, day: daysBetween(endOfWholeMonths(begin, months), end) }
}

/** How many months' rent the days cost: whole months, and the rest by the days of the month in which it begins. */
export function monthsOf(begin: string, end: string): number {
  const { year, month, day } = lengthOf(begin, end)
  return 12 * year + month + (day && Math.min(day / getMonthDays(addDays(end, 1 - day)), 1))
}

/** "1年0月5日", "3月", "1年". */
export const durationText = ({ year, month, day }: Length): string =>
  (year ? `${year}年` : '') + (month || day ? `${month}月` : '') + (day ? `${day}日` : '')

/** "1年2个月7天"; empty for no time at all. */
export const lengthText = ({ year, month, day }: Length): string =>
  (year ? `${year}年` : '') + (month ? `${month}个月` : '') + (day ? `${day}天` : '')

/** For comparing lengths, whenever they begin: a month counts 31 days. */
export const lengthUnits = ({ year, month, day }: Length): number => 31 * (12 * year + month) + day

export const freeLength = ({ freeYear, freeMonth, freeDays }: Partial<RentFree>): Length => ({
  year: freeYear ?? 0,
  month: freeMonth ?? 0,
  day: freeDays ?? 0,
})

/** The end that a term had before this length was added to it. */
export const endWithout = (end: string, { year, month, day }: Length): string =>
  addDays(addMonthsWithinMonth(addDays(end, 1 - day), -(12 * year + month)), -1)

/** The last day of a term before and after a rent-free time was added to it. */
export interface Lengthened {
  from: string
  to: string
}

/** The end of a term without the rent-free time that lengthens it. Months differ in length, so one that is known counts. */
export function ownEnd(
  term: Partial<RentFree> & {
    beginTime?: string
    endTime: string
    freePeriodPosition?: number
    lengthened?: Lengthened
  },
): string {
  const { beginTime = '', endTime, freePeriodPosition, lengthened } = term
  const free = freeLength(term)
  if (!endTime || freePeriodPosition !== FreePosition.after || !lengthUnits(free)) return endTime
  if (lengthened?.to === endTime) return lengthened.from
  const end = endWithout(endTime, free)
  const { year, month } = lengthOf(beginTime, end)
  if (!year && !month) return end
  // Several last days of a month lead to the same end; a term of whole months is the likeliest.
  const whole = endOfWholeMonths(beginTime, 12 * year + month)
  return endOfLength(addDays(whole, 1), free) === endTime ? whole : end
}
