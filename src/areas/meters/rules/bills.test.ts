import { expect, it } from 'vitest'
import { linesOf, newBill, newDraft, rechargeBill } from './bills'

it('bills a recharge with the energy first, in whole fen', () => {
  const feeList = linesOf([
    { feeSubjectId: 's', feeSubjectName: '服务费', feeAmount: 0.1, isElectricFee: 0 },
    { feeSubjectId: 'e', feeSubjectName: '电费', feeAmount: 12.35, isElectricFee: 1 },
  ])
  const today = '2026-03-01'
  const { electricFeeBill } = rechargeBill('electric', newDraft(today, [newBill(today, { feeList })]))
  expect(electricFeeBill?.billList[0]?.feeList).toMatchObject([
    { feeSubjectId: 'e', feeAmount: 1235, isElectricFee: 1, beginTime: today },
    { feeSubjectId: 's', feeAmount: 10, isElectricFee: 0, endTime: today },
  ])
})
