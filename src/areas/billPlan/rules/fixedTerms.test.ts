/*
 * Checks when a department's settings leave no choice of the rent day.
 */
import { expect, it } from 'vitest'
import { PayPattern } from '../codes'
import { isBillTermFixed, isPaydayFixed } from './fixedTerms'

// A lock alone isn't enough: with the number blank or 0, the day stays open to be filled in.
it.each([
  [1, 15, true],
  [1, '', false],
  [1, 0, false],
  [0, 15, false],
])('with unEditable %j and the number %j, the rent day is fixed: %j', (unEditable, number, isFixed) => {
  const payPatternList = [{ type: PayPattern.dayOfMonth, checked: 1, default: number }]
  expect(isPaydayFixed({ unEditable, payPatternList }, 3)).toBe(isFixed)
})

it('keeps a rent day a month ahead only while rent is paid monthly', () => {
  const payday = { payPattern: PayPattern.monthBefore }
  const payPatternList = [{ type: PayPattern.monthBefore, checked: 1 }]
  const isFixed = (periodMonth: number) =>
    isBillTermFixed('payPattern', { payPattern: { payPatternList } }, payday, () => periodMonth)
  // Nothing is locked here, so 3 months gives true only because this pattern isn't offered for
  // that period.
  expect([1, 3].map(isFixed)).toEqual([false, true])
})
