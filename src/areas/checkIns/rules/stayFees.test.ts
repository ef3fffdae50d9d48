/*
 * Checks the conversions between flat fees and grouped bills in both directions, then the reading
 * of a new check-in's bills from either shape.
 */
import { expect, it } from 'vitest'
import { parseDate } from '@/core/date'
import { feesOfPlan, planOfFees, readPlan } from './stayFees'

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
  // Fees come back in group order, so the second, alone in the lessee's group, ends up last.
  // Partial matching tolerates the fields that feesOfPlan fills in, such as payDate.
  expect(feesOfPlan(plan)).toMatchObject([fees[0], fees[2], fees[1]])
})

it('reads the bills of a new check-in in groups or fee by fee', () => {
  const fee = { id: '1', feeSubjectId: 'rent', feeSubjectName: '租金', feeDirection: 1, feeAmount: 140_000 } as const
  const groups = planOfFees([{ ...fee, beginDate: '2025-02-01', endDate: '2025-02-28' }])
  expect(readPlan(groups)).toEqual(groups)
  // Days sent as timestamps must read the same as days sent as text.
  const [begin, end] = ['2025-02-01', '2025-02-28'].map(day => parseDate(day)!.getTime())
  expect(readPlan([{ ...fee, beginDate: begin, endDate: end } as unknown as typeof fee])).toEqual(groups)
})
