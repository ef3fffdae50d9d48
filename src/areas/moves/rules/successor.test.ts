import { expect, it } from 'vitest'
import { emptyForm } from '@/areas/tenantContracts/rules/convert'
import { successorOf } from './successor'

it('charges a fee deposit anew that the contract before held, and lets it be changed', () => {
  const terms = { type: 1, price: 20_000, unEditable: 1 }
  const otherExpenses = [
    { feeSubjectId: 'held', ...terms, isNotCalculate: 1 },
    { feeSubjectId: 'fixed', ...terms },
  ]
  const old = { ...emptyForm('2026-01-01'), otherExpenses }
  const next = successorOf('change', old, { contractPid: 'c1', beginTime: '2026-03-01', today: '2026-02-28' })
  expect(next.otherExpenses.map(fee => [fee.isNotCalculate, fee.unEditable])).toEqual([
    [undefined, undefined],
    [undefined, 1],
  ])
})
