import { expect, it } from 'vitest'
import { payeeRules } from '@/areas/people/rules/payee'
import type { BillEntry, BillFee } from '../api/bills'
import type { SplitPart } from '../api/regrouping'
import { BillParty } from '../codes'
import { newTerms, toAddRequest, type AddingForm } from './adding'
import { billPayeeLayout } from './payee'
import { remindDateOf, settlementTotals, toDraft, toSettleLines } from './settlement'
import { splitScope, toSavedParts, withAmount } from './split'

const draft = (feeDirection: 1 | 2, notOccurredMoney?: number, more = {}) => ({
  ...toDraft({ id: 'l', feeDirection, notOccurredMoney } as BillFee),
  ...more,
})

it('settles lines of both directions, with rests that are kept or waived', () => {
  const lines = [
    draft(1, 10_000, { money: 6000 }),
    draft(2, 3000, { solution: 2 }),
    draft(1, 500, { money: null, solution: 2 }),
    draft(1),
  ]
  expect(settlementTotals(lines, 1000)).toEqual({ open: 7500, now: 2000, kept: 4000, waived: 500 })
  expect(toSettleLines(lines).map(({ money, solution }) => [money, solution])).toEqual([
    [6000, 1],
    [3000, 1],
    [0, 2],
    [0, 1],
  ])
  expect([lines, lines.slice(1)].map(some => remindDateOf(some, undefined, 7))).toEqual([7, null])
})

it('offers to split what is open, the rent over its own days', () => {
  const line = (feeSubjectId: string, notOccurredMoney: number, beginTime = 3, endTime = 5) =>
    ({ feeSubjectId, notOccurredMoney, beginTime, endTime }) as BillFee
  const scopeOf = (...feeInfoList: BillFee[]) =>
    splitScope({ billName: '', beginTime: 1, endTime: 9, feeInfoList } as unknown as BillEntry, ['rent'])
  expect(scopeOf(line('rent', 100), line('water', 0))).toMatchObject({
    splitTypeList: [1],
    ...{ beginTime: 1, endTime: 9, rentalBeginTime: 3, rentalEndTime: 5 },
  })
  expect(scopeOf(line('rent', 0), line('water', 100)).splitTypeList).toEqual([2])

  const named = [{ ...line('rent', 100), feeSubjectName: '租金' }, line('water', 100)]
  const bill = { billName: '', beginTime: 1, endTime: 9, feeInfoList: named } as unknown as BillEntry
  expect(splitScope(bill, [])).toMatchObject({ splitTypeList: [1, 2], rentalBeginTime: 3 })
})

it.each([
  [[5000, 5000, 5000, 5000], 0, 10_000, [10_000, 3333, 3333, 3334]],
  [[100, 100, 100], 1, 999, [100, 200, 0]],
  [[100, undefined, 100], 0, 1, [1, undefined, 199]],
  [[100, undefined], 0, 1, [100, undefined]],
])('a fee split as %j, with part %i set to %i', (amounts, index, wanted, expected) => {
  const parts = amounts.map(amount => ({ otherFeeList: [], rentalFeeList: amount ? [{ feeId: 'f', amount }] : [] }))
  expect(
    withAmount(parts as unknown as SplitPart[], index, 'f', wanted).map(part => part.rentalFeeList[0]?.amount),
  ).toEqual(expected)
})

it('saves all that a split said of its parts, but for what is its own', () => {
  const part = { beginTime: 1, endTime: 2, totalDays: 400, rentalFeeList: [], otherFeeList: [], remark: '首期' }
  const said = { ...part, index: 0, timeDateList: [1], originYears: 1, originMonths: 1, originDays: 5 }
  expect(toSavedParts([said])).toEqual([{ ...part, year: 1, month: 1, days: 5 }])
})

const terms = newTerms('2025-03-15')
const joined = (ascriptionBillId: string, bizId: string) => ({
  ...{ ...terms, ascriptionBillId },
  scope: { bizType: BillParty.tenant, bizId },
})
const form: AddingForm = {
  bizType: 1,
  isBatch: false,
  target: { houseId: 'h' },
  batch: [],
  batchIds: [],
  payer: { payerName: '周师傅' },
  deptId: '',
  deptName: '',
  maintainerId: '',
  maintainerName: '',
  feeInfoList: [{ feeDirection: 2, originalMoney: 100 }],
  terms: { ...terms, joined: joined('left over', 'former') },
  files: [],
  payInfo: { paymentMethod: 'cash' },
  advance: { isOn: true, bizType: 3, target: { bizId: 'o' }, terms },
}

it.each<[Partial<AddingForm>, object]>([
  [
    { bizType: 2, target: { bizId: 'tenant' }, terms: { ...terms, joined: joined('first', 'tenant') } },
    { ascriptionBillId: 'first' },
  ],
  [
    { bizType: 2, target: { bizId: 'tenant' }, terms: { ...terms, joined: joined('first', 'former') } },
    { ascriptionBillId: '' },
  ],
  [
    {},
    {
      payerName: '周师傅',
      ascriptionBillId: '',
      payInfo: {},
      replacePayment: 1,
      replaceInfo: { bizType: 3, bizId: 'o' },
    },
  ],
  [
    { feeInfoList: [{ feeDirection: 2, isOccur: 1 }] },
    { replacePayment: 0, replaceInfo: undefined, payInfo: { paymentMethod: 'cash' } },
  ],
  [
    { payer: { paymentAccountType: 2, bankAccountType: 1, bankName: '招商银行' } },
    { paymentAccountType: 2, bankAccountType: '', bankName: '' },
  ],
  [
    { bizType: 9, advance: { ...form.advance, target: { bizId: 'o', name: '李月', fullAddress: '望京1号' } } },
    { replaceInfo: { fullAddress: '望京1号', currentfullAddress: '李月' } },
  ],
  [
    { isBatch: true, batchIds: ['a'] },
    { bizIdList: ['a'], houseId: '', replacePayment: 0 },
  ],
  [
    { bizType: 2, target: { bizId: 'c', rentContract: false, name: '李月', phone: '138****0002' } },
    { bizType: 6, bizId: 'c', payerName: '李月', payerPhone: '' },
  ],
  [{ bizType: 2, target: { bizId: 'c', name: '李月', payeeName: '周师傅' } }, { payerName: '李月' }],
  [{ bizType: 3, target: { bizId: 'c', name: '李月', payeeName: '周师傅' } }, { payerName: '周师傅' }],
  [{ bizType: 6, target: { bizId: 'c', name: '远山科技', phone: '', managerPhone: '139' } }, { payerPhone: '139' }],
])('a new bill sends only what its form shows: %j', (changes, sent) => {
  expect(toAddRequest({ ...form, ...changes })).toMatchObject(sent)
})

it('turns a company away from the agent payment, but not its licence number', () => {
  const company = { payeeType: 2, name: '杭州启明教育有限公司', phone: '13800000001', idNo: '91330108MA2H10007B' }
  const payee = { ...company, paymentAccountType: 1, bankCardNo: '6225880000010802', bankName: '招商银行' }
  const problems = payeeRules(payee, billPayeeLayout({ isAgentPayment: true, isLookedUp: false }))
  expect(problems.map(({ field }) => field)).toEqual(['payeeType'])
})
