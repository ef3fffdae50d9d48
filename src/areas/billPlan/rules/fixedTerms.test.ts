import { expect, it } from 'vitest'
import { PayPattern } from '../codes'
import { isPaydayFixed } from './fixedTerms'

it.each([
  [1, 15, true],
  [1, '', false],
  [1, 0, false],
  [0, 15, false],
])('with unEditable %j and the number %j, the rent day is fixed: %j', (unEditable, number, isFixed) => {
  const payPatternList = [{ type: PayPattern.dayOfMonth, checked: 1, default: number }]
  expect(isPaydayFixed({ unEditable, payPatternList }, 3)).toBe(isFixed)
})
