// Days and times are China's, wherever the phone or machine is. No other file asks a `Date` for its local time.

/** A date as it may arrive: text ("2024-03-05", also with a time, "/" or "."), milliseconds, or a date. */
export type DateValue = string | number | Date
/** Writes the day with its first or last second behind it. */
export type DayEdge = 'start' | 'end'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

const OFFSET = 8 * HOUR
/**
 * Until then China's clocks stood an hour ahead in summer, and birthdays may come as such a midnight.
 * With an hour more, that and the usual midnight both fall on their day.
 */
const END_OF_SUMMER_TIME = Date.UTC(1991, 8, 15)

/** A date whose UTC fields are what China's calendar and clock show. */
function shift(value: number | Date): Date {
  const time = Number(value)
  return new Date(time + (time < END_OF_SUMMER_TIME ? OFFSET + HOUR : OFFSET))
}

const DATE_TEXT = /^(\d{4})[-/.](\d{1,2})(?:[-/.](\d{1,2}))?(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?$/
const two = (value: number) => String(value).padStart(2, '0')

/** Undefined for a day that no calendar has. */
export function parseDate(value: DateValue | null | undefined): Date | undefined {
  if (value === null || value === undefined || value === '') return undefined
  if (typeof value !== 'string') return Number.isNaN(Number(value)) ? undefined : new Date(value)
  const text = value.trim()
  // Those before 1970 are negative, and may be short.
  if (/^(-\d+|\d{9,})$/.test(text)) return new Date(Number(text))
  const parts = DATE_TEXT.exec(text)
    ?.slice(1)
    .map(part => (part ? Number(part) : undefined))
  if (!parts) return /(Z|[+-]\d\d:?\d\d)$/.test(text) ? parseDate(Date.parse(text)) : undefined
  const [year = 0, month = 0, day = 1, hour = 0, minute = 0, second = 0] = parts
  const time = Date.UTC(year, month - 1, day, hour, minute, second)
  return new Date(time).getUTCMonth() === month - 1 ? new Date(time - OFFSET) : undefined
}

export interface DateParts {
  year: number
  /** January is 1. */
  month: number
  day: number
  /** Monday is 1, Sunday 7. */
  weekday: number
  hour: number
  minute: number
}

/** What the calendar and the clock show, now or at another time. */
export function dateParts(time: number | Date = Date.now()): DateParts {
  const date = shift(time)
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
    weekday: date.getUTCDay() || 7,
    hour: date.getUTCHours(),
    minute: date.getUTCMinutes(),
  }
}

/** Midnight of a day, in milliseconds. What runs over counts on: month 13 is the next January, day 0 the day before the first. */
export const midnightOf = (year: number, month: number, day: number): number => Date.UTC(year, month - 1, day) - OFFSET

/** Midnight of the day that the date stands in, in milliseconds. */
export function startOfDay(value: DateValue | null | undefined): number | undefined {
  const date = parseDate(value)
  return date && Math.floor(shift(date).getTime() / DAY) * DAY - OFFSET
}

/** The last millisecond of the day. */
export function endOfDay(value: DateValue | null | undefined): number | undefined {
  const start = startOfDay(value)
  return start === undefined ? undefined : start + DAY - 1
}

/** Midnight in UTC of a day, in milliseconds: some requests carry days so. */
export function startOfUtcDay(value: DateValue | null | undefined): number | undefined {
  const midnight = startOfDay(value)
  return midnight === undefined ? undefined : midnight + OFFSET
}

/** When the present hour began, in milliseconds. */
export const startOfHour = (): number => Math.floor(Date.now() / HOUR) * HOUR

/** For Vant's wheels, which read the local time of the phone: a date that shows them the day in China. */
export function wheelDate(value: DateValue | null | undefined): Date | undefined {
  const date = parseDate(value)
  if (!date) return undefined
  const { year, month, day } = dateParts(date)
  return new Date(year, month - 1, day)
}

/** "YYYY-MM-DD", as requests and inputs carry a day; empty when there is no date. */
export function formatDate(value: DateValue | null | undefined, edge?: DayEdge): string {
  const day = timeTodate('Y-m-d', value)
  return day && edge ? `${day} ${edge === 'start' ? '00:00:00' : '23:59:59'}` : day
}

/** The moment for a day that was picked. On the day that stood there before, its moment stays to the millisecond. */
export const momentOn = (day: string, before: number | undefined): number =>
  before !== undefined && formatDate(before) === day ? before : parseDate(day)!.getTime()

/** Writes the time into a pattern such as "Y-m-d H:i:s"; each letter counts once. Empty when there is no time. */
export function timeTodate(pattern: string, value: DateValue | null | undefined): string {
  const parsed = parseDate(value)
  if (!parsed) return ''
  const date = shift(parsed)
  return pattern
    .replace('Y', String(date.getUTCFullYear()))
    .replace('m', two(date.getUTCMonth() + 1))
    .replace('d', two(date.getUTCDate()))
    .replace('H', two(date.getUTCHours()))
    .replace('i', two(date.getUTCMinutes()))
    .replace('s', two(date.getUTCSeconds()))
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

/** Today's midnight, moved by whole days. */
const midnight = (days = 0) => startOfDay(Date.now())! + days * DAY

export const getNowDay = (edge?: DayEdge): string => formatDate(midnight(), edge)
export const beforeDays = (days: number, edge?: DayEdge): string => formatDate(midnight(-days), edge)
export const nextDays = (days: number, edge?: DayEdge): string => formatDate(midnight(days), edge)

/** Milliseconds of midnight on the n-th day from today, today being the first. */
export const getDayStartTimestamp = (n = 1): number => midnight(Math.max(n - 1, 0))

export const getStartDayOfWeek = (edge?: DayEdge): string => nextDays(1 - dateParts().weekday, edge)
export const getEndDayOfWeek = (edge?: DayEdge): string => nextDays(7 - dateParts().weekday, edge)

const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month, 0)).getUTCDate()

/** Days of the month that the date stands in; today's without one. */
export function getMonthDays(value?: DateValue): number {
  const { year, month } = dateParts(parseDate(value))
  return daysIn(year, month)
}

export const getStartDayOfMonth = (edge?: DayEdge): string => nextDays(1 - dateParts().day, edge)
export const getEndDayOfMonth = (edge?: DayEdge): string => nextDays(getMonthDays() - dateParts().day, edge)

export function addDays(value: DateValue, days: number): string {
  const date = parseDate(value)
  return date ? formatDate(date.getTime() + days * DAY) : ''
}

/** Runs over: a day that the month lacks goes on into the next, so 31 January and one month make 3 March. */
export function nextMonths(value: DateValue, months: number): string {
  const date = parseDate(value)
  if (!date) return ''
  const { year, month, day } = dateParts(date)
  return formatDate(midnightOf(year, month + months, day))
}
export const beforeMonths = (value: DateValue, months: number): string => nextMonths(value, -months)

/** Stops at the month's end: 31 January and one month make 28 or 29 February. */
export function addMonthsWithinMonth(value: DateValue, months: number): string {
  const date = parseDate(value)
  if (!date) return ''
  const { year, month, day } = dateParts(date)
  return formatDate(midnightOf(year, month + months, Math.min(day, daysIn(year, month + months))))
}

/** The last day, in milliseconds, of a term of whole months: from 15 March, one month ends on 14 April. */
export function getEndTimeByQuickMonth(begin: DateValue, months = 0): number {
  const date = parseDate(begin)
  if (!date) return NaN
  const { year, month, day } = dateParts(date)
  // A term from a day that the last month lacks ends with that month.
  return midnightOf(year, month + months, Math.min(day, daysIn(year, month + months) + 1) - 1)
}

/** Whole days from one date to another, by the calendar; negative when the second is earlier. */
export const daysBetween = (from: DateValue, to: DateValue): number =>
  ((startOfDay(to) ?? NaN) - (startOfDay(from) ?? NaN)) / DAY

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
