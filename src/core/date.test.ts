/*
 * Pins down how days, months and terms are counted on China's calendar, whatever zone the machine
 * runs in. Most cases pass their dates in; those that ask for today set a fake clock first, in
 * UTC, so eight hours must be added to read them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  addMonthsWithinMonth,
  beforeMonths,
  daysBetween,
  formatDate,
  formatPeriod,
  friendlyDate,
  getDayStartTimestamp,
  getEndDayOfMonth,
  getEndDayOfWeek,
  getEndTimeByQuickMonth,
  getStartDayOfMonth,
  getStartDayOfWeek,
  nextDays,
  nextMonths,
  parseDate,
  timeTodate,
} from './date'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// 30 February would roll over into March, so the month no longer matches and the answer is empty.
// A long run of digits is taken as milliseconds.
test.each([
  ['2024-06-07', '2024.06.07 00:00'],
  ['2024/6/7 9:05', '2024.06.07 09:05'],
  ['2024.06.07T09:05:30', '2024.06.07 09:05'],
  ['2024-06-07T09:05:30.123', '2024.06.07 09:05'],
  [`${Date.UTC(2024, 5, 7, 1, 5)}`, '2024.06.07 09:05'],
  ['2024-02-30', ''],
  ['next week', ''],
  [undefined, ''],
])('reads %s as a time in China', (value, expected) => {
  expect(timeTodate('Y.m.d H:i', value)).toBe(expected)
})

test('a moment with its zone keeps it', () => {
  expect(parseDate('2024-06-07T00:00:00Z')?.getTime()).toBe(Date.UTC(2024, 5, 7))
})

// Nine hours are added before the 1991 limit: 15:00Z gives 00:00 and 16:00Z gives 01:00, both on 1
// June.
test.each(['1988-05-31T15:00Z', '1988-05-31T16:00Z'])(
  'a midnight from the years of summer time stays on its day: %s',
  moment => expect(formatDate(parseDate(moment))).toBe('1988-06-01'),
)

test('days, weeks and months follow the clock', () => {
  // 23:59 in China, the week's last minute.
  vi.setSystemTime(Date.UTC(2024, 1, 25, 15, 59)) // a Sunday
  expect([getStartDayOfWeek(), getEndDayOfWeek(), getStartDayOfMonth(), getEndDayOfMonth('end'), nextDays(5)]).toEqual([
    '2024-02-19',
    '2024-02-25',
    '2024-02-01',
    '2024-02-29 23:59:59',
    '2024-03-01',
  ])
  // Today counts as day 1, and 0 is raised to it, so 3 is two days on.
  expect([0, 1, 3].map(n => formatDate(getDayStartTimestamp(n)))).toEqual(['2024-02-25', '2024-02-25', '2024-02-27'])
  // One minute later it is Monday in China, though still Sunday in UTC.
  vi.setSystemTime(Date.UTC(2024, 1, 25, 16))
  expect([getStartDayOfWeek(), getEndDayOfWeek()]).toEqual(['2024-02-26', '2024-03-03'])
})

// 31 February 2024 runs on to 2 March, in 2023 to 3 March.
test('months run over, or stop at the month’s end', () => {
  expect([nextMonths('2024-01-31', 1), beforeMonths('2023-03-31', 1), nextMonths('2024-12-15', 2)]).toEqual([
    '2024-03-02',
    '2023-03-03',
    '2025-02-15',
  ])
  expect([
    addMonthsWithinMonth('2024-01-31', 1),
    addMonthsWithinMonth('2024-01-31', 13),
    addMonthsWithinMonth('2024-03-15', -3),
  ]).toEqual(['2024-02-29', '2025-02-28', '2023-12-15'])
})

// For 31 January 2023 the day is capped at 28 + 1, then one is taken off: 28 February. Zero months
// end the day before the start.
test.each([
  ['2024-03-15', 1, '2024-04-14'],
  ['2023-01-31', 1, '2023-02-28'],
  ['2023-01-28', 1, '2023-02-27'],
  ['2024-01-29', 1, '2024-02-28'],
  ['2024-03-31', 1, '2024-04-30'],
  ['2023-11-30', 3, '2024-02-29'],
  ['2024-02-29', 12, '2025-02-28'],
  ['2024-01-01', 12, '2024-12-31'],
  ['2024-03-01', 0, '2024-02-29'],
])('a term from %s of %i months ends on %s', (begin, months, end) => {
  expect(formatDate(getEndTimeByQuickMonth(begin, months))).toBe(end)
})

// Only 25 hours lie between these, but both are cut to midnight first, and 29 February counts.
test('counts days by the calendar', () => {
  expect([daysBetween('2024-02-28 23:00', '2024-03-01'), daysBetween('2024-03-01', '2024-02-28')]).toEqual([2, -2])
})

// A time still to come, -5, is raised to one second. Months have 30 days, so 400 days make 13
// months, hence one year.
test.each([
  [-5, '1 秒前'],
  [90, '1 分钟前'],
  [86_400 * 3, '3 天前'],
  [86_400 * 45, '1 月前'],
  [86_400 * 400, '1 年前'],
])('%i seconds ago reads %s', (seconds, expected) => {
  expect(friendlyDate(1_700_000_000_000 - seconds * 1000, 1_700_000_000_000)).toBe(expected)
})

// An end of 0 counts as missing, not as a day in 1970.
test.each([
  ['2024-03-05', '2025-03-04', {}, '2024.03.05 - 2025.03.04'],
  ['2024-03-05', undefined, {}, '2024.03.05起'],
  ['2024-03-05', 0, { openEnd: '****' }, '2024.03.05 - ****'],
  [undefined, '2025-03-04', { dashes: true }, '2025-03-04'],
  [undefined, undefined, {}, ''],
])('writes the period from %s to %s', (begin, end, form, text) => {
  expect(formatPeriod(begin, end, form)).toBe(text)
})
