/*
 * Checks which pairs of deposit and rent months paymentsIn offers, and which one it proposes.
 */
import { expect, it } from 'vitest'
import { paymentsIn } from './deposit'

const pair = (depositMonth: number, periodMonth: number) => ({ depositMonth, periodMonth })
const preset = (deposit?: number, periodType?: number, isUsual = 0) => ({ deposit, periodType, default: isUsual })

// Of several presets marked as default the last wins, here 0 and 1; with none marked, the first
// does. Kind 0 proposes from the second list and offers no fixed pairs.
it.each([
  [1, [preset(2, 3), preset(2, 6, 1)], { offered: [pair(2, 3), pair(2, 6)], usual: pair(2, 6) }],
  [1, [preset(2, 3), preset(2, 6)], { offered: [pair(2, 3), pair(2, 6)], usual: pair(2, 3) }],
  [1, [preset(2, 6, 1), preset(0, 1, 1)], { offered: [pair(2, 6), pair(0, 1)], usual: pair(0, 1) }],
  [1, [preset()], {}],
  [0, [preset(2, 3)], { usual: pair(1, 3) }],
])('takes the payments of a department from the list of its kind of choice (%i): %j', (kind, listed, payments) => {
  const setting = { depositPeriodTypeList_01: listed, depositPeriodTypeList_02: [preset(1, 3, 1)] }
  // toEqual ignores undefined keys, so {} stands for neither result.
  expect(paymentsIn({ depositPeriodTypeDiy: kind, ...setting })).toEqual(payments)
})
