import { expect, it } from 'vitest'
import { SplitDimension } from '../codes'
import type { SplitConfig, SplitPeriod } from '../api/split'
import {
  followDimension,
  followEnds,
  followTerm,
  INCOMPLETE,
  movePeriod,
  newPeriod,
  newRule,
  newSplit,
  splitFromView,
  splitProblem,
} from './split'

const term = { beginTime: '2025-01-01', endTime: '2026-12-31' }
const rule = { ...newRule(), value: 8000 }
const period = (beginDate: string, endDate: string, own: Partial<SplitPeriod> = {}): SplitPeriod => ({
  ...newPeriod(),
  beginDate,
  endDate,
  isWholeAllocation: 1,
  costAllocationList: [rule],
  ...own,
})
const first = (own: Partial<SplitPeriod> = {}) => period('2025-01-01', '2025-12-31', own)

it.each<[string, Partial<SplitConfig>, string]>([
  ['periods that follow each other', { allocationDetailList: [first(), period('2026-01-01', '2026-12-31')] }, ''],
  [
    'periods that share a day',
    { allocationDetailList: [first(), period('2025-12-31', '2026-12-31')] },
    '分账周期有误!',
  ],
  [
    'a period beyond the term',
    { allocationDetailList: [period('2025-01-01', '2027-01-01')] },
    '分账周期不得超过合同结束日期',
  ],
  ['a rule without its fee', { allocationDetailList: [first({ isWholeAllocation: 0 })] }, INCOMPLETE],
  [
    'a gain without its months',
    { allocationDetailList: [first({ costAllocationList: [{ ...rule, isGain: 1, gainJump: 0, divideMoney: 0 }] })] },
    INCOMPLETE,
  ],
  [
    'a management fee of nothing',
    { allocationDetailList: [first({ isApartmentManage: 1, apartmentManageDetail: { type: 2, value: 0 } })] },
    INCOMPLETE,
  ],
  ['a commission without its value', { isApartmentCommission: 1 }, INCOMPLETE],
  [
    'bills without their day',
    { allocationMode: 2, delaySetting: { type: 2, isCustomize: 1 } },
    '请输入延时分账账单付款日!',
  ],
])('judges a split with %s', (_name, own, problem) => {
  expect(splitProblem({ ...newSplit(), allocationDetailList: [first()], ...own }, term, 1)).toBe(problem)
})

it('keeps the guarantee inside a period that is moved', () => {
  const moved = first({ ownerMoneyDetail: { beginDate: '2025-02-01', endDate: '2025-11-30' } })
  movePeriod(moved, '2025-03-01', '2025-08-31')
  expect(moved).toMatchObject({ mon: 6, ownerMoneyDetail: { beginDate: '2025-03-01', endDate: '2025-08-31' } })
})

it('guarantees an amount for the whole period until it was given days of its own', () => {
  const whole = first({ ownerMoneyDetail: { beginDate: '2025-01-01', endDate: '2025-12-31' } })
  movePeriod(whole, '2025-01-01', '2025-03-31')
  movePeriod(whole, '2025-01-01', '2025-06-30')
  expect(whole.ownerMoneyDetail.endDate).toBe('2025-06-30')

  const half = first({ ownerMoneyDetail: { beginDate: '2025-01-01', endDate: '2025-06-30' } })
  followTerm({ ...newSplit(), allocationDetailList: [half] }, { beginTime: '2025-01-01', endTime: '2025-12-30' })
  expect(half).toMatchObject({ endDate: '2025-12-30', ownerMoneyDetail: { endDate: '2025-06-30' } })
})

it('lets the outer ones of several periods reach as far as the term, unless they ended elsewhere', () => {
  const to = { beginTime: '2025-02-01', endTime: '2027-06-30' }
  const daysAfter = (last: string) => {
    const config = {
      ...newSplit(),
      isMultiCycle: 1 as const,
      allocationDetailList: [first(), period('2026-01-01', last)],
    }
    followEnds(config, term, to)
    return config.allocationDetailList.flatMap(({ beginDate, endDate }) => [beginDate, endDate])
  }
  expect(daysAfter('2026-12-31')).toEqual(['2025-02-01', '2025-12-31', '2026-01-01', '2027-06-30'])
  expect(daysAfter('2026-10-31')).toEqual(['2025-02-01', '2025-12-31', '2026-01-01', '2026-10-31'])
})

it('asks anew for a threshold in percent when the split becomes monthly', () => {
  const gain = { ...rule, isGain: 1 as const, month: 1, gainType: 2, gainJump: 3000, divideMoney: 5000 }
  const config = {
    ...newSplit(),
    allocationDimension: SplitDimension.byMonth,
    allocationDetailList: [first({ costAllocationList: [gain] })],
  }
  followDimension(config, term)
  expect(config.allocationDetailList[0]!.costAllocationList).toMatchObject([{ gainType: 1, gainJump: undefined }])
  expect(splitProblem(config, term, 1)).toBe(INCOMPLETE)
})

it('takes a stored split for one of several periods where it has them, also if it does not say so', () => {
  const days = { beginDate: '2025-01-01', endDate: '2025-12-31' }
  const kinds = [[days], [days, days]].map(allocationDetail => splitFromView({ allocationDetail })?.isMultiCycle)
  expect(kinds).toEqual([0, 1])
})
