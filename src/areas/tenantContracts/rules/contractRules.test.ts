import { describe, expect, test } from 'vitest'
import { calculatePrice, normalizeOptions, resolveSchemeId, selectDiscount } from './leaseDiscount'
import { refusalOf } from './newContract'
import { isOccupancyExceeded } from '@/areas/checkIns/rules/occupancy'
import {
  getContractYearMonth,
  getEchoRentalPeriodDetails,
  getScatteredAfterBeginTime,
  getScatteredBeforeEndTime,
  normalizeRentalPeriodConfig,
  resolveConfiguredEchoRentalPeriod,
  resolveRentalPeriodDefault,
  resolveRentalPeriodDefaultAfterDeptChange,
} from './rentalPeriod'

describe('rent periods', () => {
  const terms = { beginTime: '2024-03-05', endTime: '2024-04-28', price: 3000, periodMonth: 1, signType: 1 }
  const config = { customModeList: [1, 3], defaultMode: 3, zeroRentPeriod: 2 }

  test('completes a configuration', () => {
    expect(normalizeRentalPeriodConfig({ customModeList: ['3', 3, 9, 2], defaultMode: 1, more: 'stays' })).toEqual({
      customModeList: [3, 2],
      defaultMode: 3,
      zeroRentPeriod: 1,
      more: 'stays',
    })
    expect(normalizeRentalPeriodConfig()).toEqual({ customModeList: [1, 2, 3], defaultMode: 1, zeroRentPeriod: 1 })
  })

  test.each([
    ['complete terms', terms, {}, 'applied', false, 3],
    ['within one month', { ...terms, endTime: '2024-03-28' }, {}, 'sameMonthScatteredFallback', false, 1],
    ['without a price', { ...terms, price: '' }, {}, 'waitingContractTerms', true, undefined],
    ['a renewal', { ...terms, signType: 2 }, {}, 'notNewTenantContract', false, undefined],
    ['a reset', terms, { contractResetStatus: 'x' }, 'notNewTenantContract', false, undefined],
    ['paid at once', { ...terms, signType: 2, periodMonth: 99 }, {}, 'oncePay', false, 1],
  ])('a new contract with %s', (_, form, context, reason, pending, mode) => {
    const decision = resolveRentalPeriodDefault({ config, form, context })
    expect([decision.reason, decision.pending, decision.state?.mode]).toEqual([reason, pending, mode])
  })

  test('another department gives its state even before the terms are complete', () => {
    const decision = resolveRentalPeriodDefaultAfterDeptChange({ config, form: { ...terms, price: 0 } })
    expect([decision.reason, decision.pending, decision.state?.zeroRentPeriod]).toEqual([
      'waitingContractTerms',
      true,
      2,
    ])
  })

  test('a saved contract keeps its stages only where they are still offered', () => {
    const source = { ...terms, stagedList: [{}] }
    expect(resolveConfiguredEchoRentalPeriod({ source, config })).toMatchObject({
      reason: 'echoModeUnavailable',
      shouldKeepDetails: false,
      state: { mode: 3, zeroRentPeriod: 2 },
    })
    expect(resolveConfiguredEchoRentalPeriod({ source })).toMatchObject({
      reason: 'echoModeAvailable',
      shouldKeepDetails: true,
      state: { mode: 2 },
    })
  })

  test('odd periods stay within the contract', () => {
    expect(['2024-05-20', '2024-02-20'].map(end => getScatteredBeforeEndTime('2024-02-10', end))).toEqual([
      '2024-02-29',
      '2024-02-20',
    ])
    expect(['2024-02-10', '2024-05-03'].map(begin => getScatteredAfterBeginTime(begin, '2024-05-20'))).toEqual([
      '2024-05-01',
      '2024-05-03',
    ])
    expect(['2024-7-01', '2024-13-01', '07/2024'].map(getContractYearMonth)).toEqual(['2024-07', '', ''])
    expect(
      getEchoRentalPeriodDetails({ scatteredInfoBefore: { amount: 550 }, scatteredInfoAfter: { amount: 0 } }),
    ).toEqual({ stagedList: [], scatteredInfoBefore: { amount: 5.5 }, scatteredInfoAfter: { amount: 0 } })
  })
})

describe('occupancy', () => {
  const limit = { userLimit: 3, userSurplus: 3, breakUserTotal: 0, value: 0 }
  test.each([
    ['3 more beside a tenant', limit, { togetherList: 3 }, true],
    ['2 more beside a tenant', limit, { togetherList: 2 }, false],
    ['2 for 1 place', { ...limit, userSurplus: 1 }, { togetherList: 2 }, true],
    ['the same on a contract form', { ...limit, userSurplus: 1 }, { togetherList: 2, isAdd: false }, false],
    ['two leave', { ...limit, breakUserTotal: 2 }, { togetherList: 4 }, false],
    [
      'one place, an enterprise with one occupant',
      { ...limit, userLimit: 1, userSurplus: 1 },
      { togetherList: 1, customerType: 2 },
      false,
    ],
    ['no limit', { ...limit, userLimit: 0 }, { togetherList: 9 }, false],
    ['the limit is off', { ...limit, value: 1 }, { togetherList: 9 }, false],
    ['no answer', undefined, { togetherList: 9 }, false],
  ])('%s', (_, known, people, expected) => {
    expect(isOccupancyExceeded(known, people)).toBe(expected)
  })
})

test('names the contract before the check-in that holds a house', () => {
  const held = { renterContractIdList: ['c'], houseCheckIdList: ['i'] }
  expect([
    refusalOf('reserveAdd', held),
    refusalOf('changeRoom', { houseCheckIdList: ['i'] }),
    refusalOf('contractAdd', {}),
  ]).toEqual(['所选房源已有租客合同，无法新增预定', '所选房源已有入住信息，无法换房', ''])
  expect(refusalOf('reserveAdd', { ...held, allowOperationList: ['reserveAdd'] })).toBe('')
})

test('discounts', () => {
  const options = normalizeOptions({ schemeId: 's', options: [{ value: 9.5 }, { value: 8, schemeId: 't' }] })
  expect(options.map(option => option.label)).toEqual(['无折扣', '9.5折', '8折'])
  expect([resolveSchemeId(9.5, options), resolveSchemeId('8', options), resolveSchemeId('', options)]).toEqual([
    's',
    't',
    null,
  ])
  expect([calculatePrice('3333.33', 9.5), calculatePrice(3000, ''), calculatePrice(3000, undefined)]).toEqual([
    3166.66, 3000, 3000,
  ])
  expect(selectDiscount({ hasHistoricalValue: true, historicalValue: '', defaultDiscountValue: 9 })).toEqual({
    discount: '',
    leaseDiscountSchemeId: null,
  })
  expect(selectDiscount({ hasHistoricalValue: false, defaultDiscountValue: 9, optionSchemeId: 's' })).toEqual({
    discount: 9,
    leaseDiscountSchemeId: 's',
  })
})
