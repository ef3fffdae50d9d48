/*
 * Checks that a usual number replaces the agreed one unless it is empty or 0.
 */
import { expect, it } from 'vitest'
import { PayPattern } from '../codes'
import { paydayForPeriod } from './payday'

const { dayOfMonth, daysBefore, daysAfter } = PayPattern

// A 0 is below the minimum for `dayOfMonth`; `daysBefore` allows it, but `||` passes over it.
it.each([
  [dayOfMonth, 8, 8],
  [dayOfMonth, 0, 5],
  [daysBefore, 0, 5],
  [daysAfter, '', 5],
])(
  'with pattern %i and the usual number %j, the 5 that was agreed becomes %i in another period',
  (type, usual, then) => {
    const payday = { payPattern: type, payPatternValue: 5 }
    expect(paydayForPeriod(payday, [{ type, checked: 1, default: usual }], 3).payPatternValue).toBe(then)
  },
)
