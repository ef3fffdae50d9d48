/** A date as it may arrive: text ("2024-03-05", also with a time, "/" or "."), milliseconds, or a date. */
export type DateValue = string | number | Date
/** Writes the day with its first or last second behind it. */
export type DayEdge = 'start' | 'end'

const DATE_TEXT = /^(\d{4})[-/.](\d{1,2})(?:[-/.](\d{1,2}))?(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?$/
const two = (value: number) => String(value).padStart(2, '0')

/**
 * Reads texts as local time: the engines' own parser takes "2024-03-05" for UTC, and
 * some refuse "2024-03-05 10:00". Undefined for a day that no calendar has.
 */
export function parseDate(value: DateValue | null | undefined): Date | undefined {
  if (value === null || value === undefined || value === '') return undefined
  if (typeof value !== 'string') return Number.isNaN(Number(value)) ? undefined : new Date(value)
  const text = value.trim()
  if (/^\d{9,}$/.test(text)) return new Date(Number(text))
  const parts = DATE_TEXT.exec(text)
    ?.slice(1)
    .map(part => Number(part ?? 0))
  if (!parts) return /(Z|[+-]\d\d:?\d\d)$/.test(text) ? parseDate(Date.parse(text)) : undefined
  const [year = 0, month = 0, day = 0, hour, minute, second] = parts
  const date = new Date(year, month - 1, day || 1, hour, minute, second)
  return date.getMonth() === month - 1 ? date : undefined
}

/** "YYYY-MM-DD", as requests and inputs carry a day; empty when there is no date. */
export function formatDate(value: DateValue | null | undefined, edge?: DayEdge): string {
  const date = parseDate(value)
  if (!date) return ''
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
  if (!edge) return day
  return `${day} ${edge === 'start' ? '00:00:00' : '23:59:59'}`
}

/** Writes the time into a pattern such as "Y-m-d H:i:s"; each letter counts once. Empty when there is no time. */
export function timeTodate(pattern: string, value: DateValue | null | undefined): string {
  const date = parseDate(value)
  if (!date) return ''
  return pattern
    .replace('Y', String(date.getFullYear()))
    .replace('m', two(date.getMonth() + 1))
    .replace('d', two(date.getDate()))
    .replace('H', two(date.getHours()))
    .replace('i', two(date.getMinutes()))
    .replace('s', two(date.getSeconds()))
}

export interface DayForm {
  /** "2024-03-05" in place of "2024.03.05". */
  dashes?: boolean
  /** With the time of day behind it. */
  time?: 'minute' | 'second'
}

const CLOCK = { minute: ' H:i', second: ' H:i:s' }

/** A day as the user sees it: "2024.03.05"; empty when there is none. */
export const formatDay = (value: DateValue | null | undefined, { dashes, time }: DayForm = {}): string =>
  timeTodate((dashes ? 'Y-m-d' : 'Y.m.d') + (time ? CLOCK[time] : ''), value || undefined)

/** A moment as the user sees it: "2024.03.05 09:07". */
export const formatMoment = (value: DateValue | null | undefined, form: DayForm = {}): string =>
  formatDay(value, { time: 'minute', ...form })

export interface PeriodForm extends DayForm {
  separator?: string
  /** Stands for an end that is missing or not to be seen: "****", "长期". */
  openEnd?: string
}

/** A period as the user sees it: "2024.03.05 - 2025.03.04"; empty when it has neither end. */
export function formatPeriod(
  begin: DateValue | null | undefined,
  end: DateValue | null | undefined,
  { separator = ' - ', openEnd, ...form }: PeriodForm = {},
): string {
  const [first, last] = [formatDay(begin, form), formatDay(end, form)]
  if (!first) return last
  return last || openEnd ? `${first}${separator}${last || openEnd}` : `${first}起`
}

/** Local midnight, moved by whole days. */
function midnight(days = 0, from = new Date()): Date {
  return new Date(from.getFullYear(), from.getMonth(), from.getDate() + days)
}

export const getNowDay = (edge?: DayEdge): string => formatDate(midnight(), edge)
export const beforeDays = (days: number, edge?: DayEdge): string => formatDate(midnight(-days), edge)
export const nextDays = (days: number, edge?: DayEdge): string => formatDate(midnight(days), edge)

/** Milliseconds of local midnight on the n-th day from today, today being the first. */
export const getDayStartTimestamp = (n = 1): number => midnight(Math.max(n - 1, 0)).getTime()

/** Monday is 1, Sunday 7. */
const weekday = () => new Date().getDay() || 7
export const getStartDayOfWeek = (edge?: DayEdge): string => formatDate(midnight(1 - weekday()), edge)
export const getEndDayOfWeek = (edge?: DayEdge): string => formatDate(midnight(7 - weekday()), edge)

/** Days of the month that the date stands in; today's without one. */
export function getMonthDays(value: DateValue = new Date()): number {
  const date = parseDate(value) ?? new Date()
  return new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate()
}

export const getStartDayOfMonth = (edge?: DayEdge): string => formatDate(midnight(1 - new Date().getDate()), edge)
export const getEndDayOfMonth = (edge?: DayEdge): string =>
  formatDate(midnight(getMonthDays() - new Date().getDate()), edge)

/** Runs over: a day that the month lacks goes on into the next, so 31 January and one month make 3 March. */
export function nextMonths(value: DateValue, months: number): string {
  const date = parseDate(value)
  return date ? formatDate(new Date(date.getFullYear(), date.getMonth() + months, date.getDate())) : ''
}
export const beforeMonths = (value: DateValue, months: number): string => nextMonths(value, -months)

/** Stops at the month's end: 31 January and one month make 28 or 29 February. */
export function addMonthsWithinMonth(value: DateValue, months: number): string {
  const date = parseDate(value)
  if (!date) return ''
  const target = new Date(date.getFullYear(), date.getMonth() + months, 1)
  target.setDate(Math.min(date.getDate(), getMonthDays(target)))
  return formatDate(target)
}

/** The last day, in milliseconds, of a term of whole months: from 15 March, one month ends on 14 April. */
export function getEndTimeByQuickMonth(begin: DateValue, months = 0): number {
  const date = parseDate(begin)
  if (!date) return NaN
  const target = new Date(date.getFullYear(), date.getMonth() + months, 1)
  // A term from a day that the last month lacks ends with that month.
  return target.setDate(Math.min(date.getDate(), getMonthDays(target) + 1) - 1)
}

/** Whole days from one date to another, by the calendar; negative when the second is earlier. */
export function daysBetween(from: DateValue, to: DateValue): number {
  const dayNumber = (value: DateValue) => {
    const date = parseDate(value)
    return date ? Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000 : NaN
  }
  return dayNumber(to) - dayNumber(from)
}

/** How long ago a time was: "3 天前". */
export function friendlyDate(value: DateValue, now = Date.now()): string {
  const seconds = Math.floor((now - (parseDate(value)?.getTime() ?? now)) / 1000)
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  const months = Math.floor(days / 30)
  const steps = [
    [Math.floor(months / 12), '年'],
    [months, '月'],
    [days, '天'],
    [hours, '小时'],
    [minutes, '分钟'],
  ] as const
  const [count, unit] = steps.find(([count]) => count > 0) ?? [Math.max(seconds, 1), '秒']
  return `${count} ${unit}前`
}
