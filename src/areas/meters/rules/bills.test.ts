import { expect, it } from 'vitest'
import type { FileRecord } from '@/core/api/files'
import { parseDate } from '@/core/date'
import { billsOf, linesOf, newBill, newDraft, rechargeBill, toBillSet } from './bills'

it('bills a recharge with the energy first, in whole fen', () => {
  const feeList = linesOf('electric', [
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

it("leaves the energy's line open where a recharge comes to surcharges alone", () => {
  const surcharge = { feeSubjectId: 's', feeSubjectName: '服务费', feeAmount: 0.1 }
  expect(linesOf('electric', [surcharge]).map(line => line.feeSubjectId)).toEqual(['', 's'])
})

it('sends the times of a reading back as they came, unless another day was chosen', () => {
  const timeOf = (text: string) => parseDate(text)!.getTime()
  const [beginTime, endTime] = [timeOf('2026-03-01 14:30'), timeOf('2026-03-31 09:10')]
  const payer = { bizId: 'c', houseId: 'h', name: '王芳', phone: '13800000001' }
  const line = { feeSubjectId: 's', feeSubjectName: '水费', feeAmount: 1234, beginTime, endTime }
  const [bill] = billsOf('2026-04-01', { bizType: 2, feeTotalAmount: 1234, feeList: [{ ...payer, ...line }] })
  const draft = newDraft('2026-04-01', [{ ...bill!, endTime: '2026-03-30' }])
  expect(toBillSet(draft, timeOf).billList[0]?.feeList).toEqual([{ ...line, endTime: timeOf('2026-03-30') }])
})

it('leaves the beginning open where there was no reading before', () => {
  const line = { feeSubjectId: 's', feeSubjectName: '电费', feeAmount: 1234, beginTime: 0, endTime: 1 }
  const payer = { bizId: 'c', houseId: 'h', name: '王芳', phone: '13800000001', feeList: [line] }
  const [bill] = billsOf('2026-04-01', { bizType: 2, feeTotalAmount: 1234, undertakerList: [payer] })
  expect(bill).toMatchObject({ beginTime: '', endTime: '1970-01-01' })
})

it("says a water bill's remark on its first line too", () => {
  const today = '2026-03-01'
  const feeList = [1, 2].map(feeAmount => ({ feeSubjectId: 's', feeSubjectName: '水费', feeAmount, description: '旧' }))
  const draft = { ...newDraft(today, [newBill(today, { feeList })]), comment: '新' }
  const { waterFeeBill } = rechargeBill('water', draft)
  expect(waterFeeBill).toMatchObject({ comment: '新', feeAmount: 0.03 })
  expect(waterFeeBill?.feeList.map(line => line.description)).toEqual(['新', '旧'])
})

it('sends nothing that was typed for a receipt or a bank and is out of sight by now', () => {
  const today = '2026-03-01'
  const receipt = { practicalTime: today, paymentNote: '微信转账', vouchers: [{ id: 'v' } as FileRecord] }
  const sent = (isPaid: 0 | 1, paymentAccountType: number) =>
    toBillSet({
      ...newDraft(today, [newBill(today, { isPaid, paymentAccountType, bankName: '招商银行' })]),
      ...receipt,
    })
  expect(sent(1, 1)).toMatchObject({
    ...{ practicalTime: expect.any(Number), paymentNote: '微信转账', voucherIdList: ['v'] },
    billList: [{ bankName: '招商银行' }],
  })
  const unpaid = sent(0, 2)
  expect([unpaid.practicalTime, unpaid.paymentNote]).toEqual([undefined, undefined])
  expect(unpaid).toMatchObject({ voucherIdList: [], billList: [{ bankName: '' }] })
})
