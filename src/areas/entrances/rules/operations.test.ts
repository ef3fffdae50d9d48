/*
 * Checks which operations a pass offers in each of its five states, and on which day a term of
 * whole months ends.
 */
import { expect, it } from 'vitest'
import { marks } from '@/areas/devices/marks'
import { formatMoment, parseDate } from '@/core/date'
import type { PassStatus } from '../codes'
import { passEnd, passOperations } from './operations'

it.each<[PassStatus, string]>([
  [1, 'freeze delete'],
  [2, 'freeze enterAgain delete'],
  [3, 'delete'],
  [4, 'unfreeze delete'],
  [5, 'invite upload delete'],
])('offers for an authorization in state %i: %s', (authStatus, offered) => {
  // All marks are held, so only the state can hide an entry; the order is checked too.
  expect(passOperations({ authStatus }, new Set(marks)).map(({ type }) => type)).toEqual(offered.split(' '))
})

// In the last row 31 January plus one month is held to 28 February, and the day taken off gives
// the 27th.
it.each([
  ['2025-05-10 10:00', 3, '2025.08.09 10:00'],
  ['2025-11-10 10:00', 3, '2026.02.09 10:00'],
  ['2025-01-31 10:00', 1, '2025.02.27 10:00'],
])('ends a term from %s after %i months', (start, months, end) => {
  expect(formatMoment(passEnd(parseDate(start)!.getTime(), months))).toBe(end)
})
