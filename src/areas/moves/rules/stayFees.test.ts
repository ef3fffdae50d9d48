/*
 * Checks that planOfFees groups fee rows into named entries with bills, and that feesOfPlan turns
 * them back.
 */
import { expect, it } from 'vitest'
import { feesOfPlan, planOfFees } from './stayFees'

it('shows the fees that a gateway lists as bills, and sends them back as they came', () => {
  const rent = { feeSubjectId: 'rent', feeSubjectName: '租金', feeDirection: 1 } as const
  const fees = [
    { ...rent, id: '1', feeAmount: 140_000, occurredMoney: 5000, unchangeable: 1 },
    { ...rent, id: '2', feeAmount: 3000, feeBearer: 2 } as const,
    { ...rent, id: '3', feeAmount: 140_000, beginDate: '2025-02-01', isOccur: 1 },
  ]
  const plan = planOfFees(fees)
  expect(plan.map(({ name, bills }) => [name, bills.map(bill => bill.totalAmount)])).toEqual([
    ['租金', [140_000, 140_000]],
    ['租金（承租方承担）', [3000]],
  ])
  // Rows come back entry by entry: the first and third share one, and the second, with its
  // feeBearer, follows.
  expect(feesOfPlan(plan)).toMatchObject([fees[0], fees[2], fees[1]])
})
