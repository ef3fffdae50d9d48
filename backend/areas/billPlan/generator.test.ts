// @vitest-environment node
import { expect, it } from 'vitest'
import type { PlanTerms } from '@/areas/billPlan/api'
import type { PayPattern } from '@/areas/billPlan/codes'
import { lengthOf } from '@/areas/billPlan/rules/dates'
import { planBills, type PlanOptions } from './generator'
import { splitStages } from './periods'

const year: PlanTerms = {
  beginTime: '2027-03-10',
  endTime: '2028-03-09',
  price: 310_000,
  deposit: 310_000,
  periodMonth: 3,
  payPattern: 1,
  payPatternValue: 15,
}
const group = (name: string, terms: Partial<PlanTerms>, options?: PlanOptions) =>
  planBills({ ...year, ...terms }, options).find(one => one.name === name)?.bills ?? []
const amounts = (...args: Parameters<typeof group>) => group(...args).map(bill => bill.totalAmount)
const before = { beginTime: '2027-03-10', endTime: '2027-03-31', isMerge: 0 } as const
const after = { beginTime: '2028-03-01', endTime: '2028-03-09', isMerge: 0 } as const
const stages = splitStages(year, [
  { ...year, year: 0, month: 6, day: 0, price: 200_000, freeMonth: 1, periodNumValue: 2 },
])

it.each<[string, Partial<PlanTerms>, number[]]>([
  ['quarters', {}, [930_000, 930_000, 930_000, 930_000]],
  ['a free week of March', { freeDays: 7 }, [860_000, 930_000, 930_000, 930_000]],
  ['more free months than a period has', { freeMonth: 4 }, [620_000, 930_000, 930_000]],
  [
    'a free week after the term',
    { endTime: '2028-03-16', freeDays: 7, freePeriodPosition: 2 },
    [930_000, 930_000, 930_000, 930_000],
  ],
  ['at once, with ten days more', { endTime: '2028-03-19', periodMonth: 99 }, [3_820_000]],
  ['from a 31st', { beginTime: '2027-01-31', endTime: '2027-04-30', periodMonth: 1 }, [310_000, 310_000, 310_000]],
  [
    'scattered ends',
    { zeroRentPeriod: 3, scatteredInfoBefore: before, scatteredInfoAfter: after },
    [220_000, 930_000, 930_000, 930_000, 620_000, 90_000],
  ],
  [
    'a merged beginning',
    { zeroRentPeriod: 1, scatteredInfoBefore: { ...before, isMerge: 1 } },
    [1_150_000, 930_000, 930_000, 710_000],
  ],
  ['stages', { customizeInfoList: stages }, [600_000, 400_000, 930_000, 930_000]],
  ['no rent bills', { isProduceRentDeposit: 0 }, []],
])('bills the rent: %s', (_, terms, expected) => expect(amounts('租金', terms)).toEqual(expected))

it('takes every month for thirty days where the company has decided so', () => {
  const free = (terms: Partial<PlanTerms>) => amounts('租金', { freeDays: 6, ...terms }, { hasThirtyDayMonths: true })
  expect(free({ price: 300_000 })[0]).toBe(840_000)
  expect(free({ price: 300_000, freePeriodPosition: 2 }).at(-1)).toBe(840_000)
})

it.each<[PayPattern, number, string, string]>([
  [1, 15, '2027-03-10', '2027-05-26'],
  [2, 31, '2027-03-10', '2027-06-30'],
  [3, 5, '2027-03-10', '2027-05-05'],
  [4, 1, '2027-03-10', '2027-05-10'],
  [5, 5, '2027-07-05', '2027-10-05'],
  [6, 0, '2027-06-09', '2027-09-09'],
])('lets bills fall due by pattern %i', (payPattern, payPatternValue, ...days) => {
  expect(
    group('租金', { payPattern, payPatternValue })
      .slice(0, 2)
      .map(bill => bill.billDate),
  ).toEqual(days)
})

it('bills other fees by their own cycle, and deposits with the deposit', () => {
  const otherExpenses = [
    { feeSubjectId: 'service-1', type: 2, percent: 3.333, periodMonth: 6 },
    { feeSubjectId: 'service-2', type: 1, price: 5000, periodMonth: 100 },
    { feeSubjectId: 'ad529d66773648fe89ce063267b069b6-2', type: 1, price: 10_000, periodMonth: 99 },
    { feeSubjectId: 'ad529d66773648fe89ce063267b069b6-3', type: 1, price: 7000, isNotCalculate: 1 },
  ]
  expect(['管理费', '服务费', '押金'].map(name => amounts(name, { otherExpenses }))).toEqual([
    [61_994, 61_994],
    [15_000, 15_000, 15_000, 15_000],
    [320_000],
  ])
  expect(amounts('管理费', { otherExpenses, customizeInfoList: stages })).toEqual([39_996, 61_994])
  const withRent = [{ feeSubjectId: 'service-1', type: 1, price: 5000, periodMonth: 100 }]
  const from30th = { beginTime: '2027-01-30', endTime: '2027-04-29', periodMonth: 1, otherExpenses: withRent }
  expect(amounts('管理费', from30th)).toEqual([5000, 5000, 5000])
})

it('takes what was paid before off the first bills, and gives back what is over', () => {
  const credits = [{ name: '定金抵扣', amount: 400_000 }]
  expect([amounts('押金', {}, { credits }), amounts('租金', {}, { credits })[0]]).toEqual([[0], 840_000])
  expect([amounts('押金', {}, { depositHeld: 350_000 }), amounts('退款', {}, { depositHeld: 350_000 })]).toEqual([
    [],
    [-40_000],
  ])
})

it('refuses periods that no longer fit the term', () => {
  expect(() => planBills({ ...year, endTime: '2028-04-09', customizeInfoList: stages })).toThrow('不一致')
  expect(() => planBills({ ...year, beginTime: '2027-03-11', zeroRentPeriod: 1, scatteredInfoBefore: before })).toThrow(
    '前置零散租期',
  )
})

it.each([
  ['2023-01-31', '2023-02-28', [0, 1, 0]],
  ['2024-02-29', '2025-02-28', [1, 0, 0]],
  ['2024-03-10', '2025-03-14', [1, 0, 5]],
  ['2024-03-10', '2024-03-10', [0, 0, 1]],
])('measures %s to %s', (begin, end, length) => expect(Object.values(lengthOf(begin, end))).toEqual(length))
