import type { Period } from '@/areas/analysis/api/scope'
import { midnightOf, dateParts, startOfDay, type DateValue } from '@/core/date'
import { addDays, DAY } from '../../clock'
import { fail } from '../../context'

/** Midnights; both days belong to it. */
export interface Span {
  begin: number
  end: number
}

/** Undefined for what is no day. */
export const dayOf = (value: DateValue | null | undefined): number | undefined => startOfDay(value || undefined)

const [LONG_AGO, FAR_AHEAD] = [dayOf('1971-01-01')!, dayOf('2999-12-31')!]

export const spanOf = ({ beginTime, endTime }: Period): Span => ({
  begin: dayOf(beginTime) ?? LONG_AGO,
  end: dayOf(endTime) ?? FAR_AHEAD,
})

/** The month of a moment, or one that lies so many months from it. */
export function monthOf(time: number, offset = 0): Span {
  const { year, month } = dateParts(time)
  return { begin: midnightOf(year, month + offset, 1), end: midnightOf(year, month + offset + 1, 0) }
}

export const monthAsked = (time?: DateValue): Span => monthOf(dayOf(time) ?? fail('请选择月份'))

/** From Monday to Sunday. */
export function weekOf(day: number, offset = 0): Span {
  const begin = addDays(day, 7 * offset + 1 - dateParts(day).weekday)
  return { begin, end: addDays(begin, 6) }
}

/** What two spans share; its begin lies after its end where that is nothing. */
export const overlap = (one: Span, other: Span): Span => ({
  begin: Math.max(one.begin, other.begin),
  end: Math.min(one.end, other.end),
})

export const daysIn = ({ begin, end }: Span): number => (begin > end ? 0 : (end - begin) / DAY + 1)

/** The span, cut at the ends of the months. */
export function monthsOf(span: Span): Span[] {
  const months: Span[] = []
  for (let month = monthOf(span.begin); month.begin <= span.end; month = monthOf(month.begin, 1))
    months.push(overlap(month, span))
  return months
}

export const isIn = ({ begin, end }: Span, time: number): boolean => time >= begin && time < end + DAY

/** With two decimals; 0 of nothing. */
export const percent = (part: number, whole: number): number => (whole ? Math.round((part / whole) * 10_000) / 100 : 0)
