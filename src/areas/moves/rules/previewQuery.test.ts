/*
 * Checks when `previewQuery` sends the carry-over flags, by kind of move, direction of the line
 * and `mayCarry`.
 */
import { expect, it } from 'vitest'
import { FeeDirection } from '@/areas/bills/codes'
import type { QuitLine } from '@/areas/endings/api'
import { emptyForm, toPayload } from '@/areas/tenantContracts/rules/convert'
import { fieldDefaults } from '@/areas/tenantContracts/rules/fields'
import { previewQuery } from './previewQuery'

const line = (feeDirection: number): QuitLine => ({
  feeSubjectId: 's',
  feeSubjectName: '租金',
  feeDirection,
  amount: 100,
})
const [owed, refund] = [line(FeeDirection.receive), line(FeeDirection.pay)]

// A change with 100 owed has a refund of 0 and sends neither flag, while a sublet sends them
// whatever its line says.
it.each([
  ['change', refund, true, { isChangeRoom: 1, isBreakDeduct: 1 }],
  ['change', refund, false, { isChangeRoom: 1 }],
  ['change', owed, true, {}],
  ['sublet', owed, true, { isChangeRoom: 1, isBreakDeduct: 1 }],
] as const)('asks a %s for the carry-over of a refund only', (kind, quitLine, mayCarry, flags) => {
  const form = emptyForm('2026-01-01')
  const payload = toPayload(form, fieldDefaults(form.modelType), [])
  const asked = previewQuery(kind, payload, { quitBillDetailList: [quitLine], isBreakDeduct: 1 }, mayCarry)
  const { isChangeRoom, isBreakDeduct } = asked
  // `toEqual` takes an undefined flag for a missing one, so the rows name only those that are set.
  expect({ isChangeRoom, isBreakDeduct }).toEqual(flags)
})
