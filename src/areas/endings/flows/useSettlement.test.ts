import { expect, it, vi } from 'vitest'
import { Handling } from '../codes'
import { useSettlement } from './useSettlement'

vi.mock('@/core/session', () => ({ hasMark: () => true }))

it.each([
  [Handling.badDebt, 1, Handling.badDebt],
  [Handling.apply, 2, undefined],
])('keeps way %i, or asks again, when the net changes its sign', (chosen, feeDirection, kept) => {
  const side = useSettlement(() => ({ allowed: [1, 2, 3] }))
  side.lines = [{ feeDirection, amount: 100 }]
  side.handling = chosen
  side.lines = [{ feeDirection: 3 - feeDirection, amount: 100 }]
  expect(side.handling).toBe(kept)
})
