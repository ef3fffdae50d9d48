/*
 * Checks which moment requirePaidTime gives for a bare day, an hour gone by and one still to come.
 */
import { expect, it } from 'vitest'
import { formatMoment, parseDate } from '@/core/date'
import type { Store } from '../../store'
import { requirePaidTime } from './guards'

it.each([
  ['2027-03-05', '10:00', 'today means now'],
  ['2027-03-05 09:20', '09:20', 'the hour stays'],
  ['2027-03-05 11:00', '10:00', 'nothing is paid in the future'],
])('reads when money was paid: %s is %s, for %s', (sent, hour) => {
  // A store with nothing but a clock is enough here.
  const now = parseDate('2027-03-05 10:00')!.getTime()
  expect(formatMoment(requirePaidTime({ now: () => now } as Store, sent))).toBe(`2027.03.05 ${hour}`)
})
