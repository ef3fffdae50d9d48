/*
 * Pins down how a contract gets its mode of rent periods and the bounds of its odd ones. A
 * configuration is completed first; the default drawn from it then depends on the terms and the
 * kind of contract, and each decision carries a reason, whether it is still pending, and a state
 * if there is one to apply. Saved contracts are held against the same configuration.
 */
import { expect, test } from 'vitest'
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

/**
 * The term touches two calendar months. Ending it on March 28 leaves one, and mode 3 gives way to
 * mode 1.
 */
const terms = { beginTime: '2024-03-05', endTime: '2024-04-28', price: 3000, periodMonth: 1, signType: 1 }
const config = { customModeList: [1, 3], defaultMode: 3, zeroRentPeriod: 2 }

test('completes a configuration', () => {
  // '3' and 3 become one entry and the 9 is dropped. The default of 1 isn't among the modes left,
  // so the first of them, 3, takes its place.
  expect(normalizeRentalPeriodConfig({ customModeList: ['3', 3, 9, 2], defaultMode: 1, more: 'stays' })).toEqual({
    customModeList: [3, 2],
    defaultMode: 3,
    zeroRentPeriod: 1,
    more: 'stays',
  })
  expect(normalizeRentalPeriodConfig()).toEqual({ customModeList: [1, 2, 3], defaultMode: 1, zeroRentPeriod: 1 })
})

// A renewal gets no state, yet with a `periodMonth` of 99 it gets mode 1: paying at once is
// decided ahead of the kind of contract.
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

// A price of 0 counts as incomplete too. Unlike the pending row above, the decision has a state
// here.
test('another department gives its state even before the terms are complete', () => {
  const decision = resolveRentalPeriodDefaultAfterDeptChange({ config, form: { ...terms, price: 0 } })
  expect([decision.reason, decision.pending, decision.state?.zeroRentPeriod]).toEqual(['waitingContractTerms', true, 2])
})

test('a saved contract keeps its stages only where they are still offered', () => {
  // One stage is enough to make the saved mode 2, which `config` doesn't offer; without a
  // configuration all three modes are.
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
  // The first odd period ends with its month, or with the contract if that is sooner; the last
  // begins on the 1st, or with the contract if that is later.
  expect(['2024-05-20', '2024-02-20'].map(end => getScatteredBeforeEndTime('2024-02-10', end))).toEqual([
    '2024-02-29',
    '2024-02-20',
  ])
  expect(['2024-02-10', '2024-05-03'].map(begin => getScatteredAfterBeginTime(begin, '2024-05-20'))).toEqual([
    '2024-05-01',
    '2024-05-03',
  ])
  expect(['2024-7-01', '2024-13-01', '07/2024'].map(getContractYearMonth)).toEqual(['2024-07', '', ''])
  // Amounts are divided by 100, and a 0 stays a 0 instead of counting as missing.
  expect(
    getEchoRentalPeriodDetails({ scatteredInfoBefore: { amount: 550 }, scatteredInfoAfter: { amount: 0 } }),
  ).toEqual({ stagedList: [], scatteredInfoBefore: { amount: 5.5 }, scatteredInfoAfter: { amount: 0 } })
})
