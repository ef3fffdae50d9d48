/*
 * Calls the wallet rules directly and compares exact menu texts, amounts in fen, and dates. Two of
 * the tables lay each row over a set of defaults, so a row shows just what decides its outcome.
 * Today's date goes in as text, which keeps the statement cases independent of the clock.
 */
import { expect, it } from 'vitest'
import type { OpeningProgress } from '../api/opening'
import { Grant, HolderType, Platform, WalletStatus, WithdrawType } from '../codes'
import { actualPayAmount, isWithdrawalFree, mostToWithdraw, withdrawalFee } from './amounts'
import { cardRules, emptyCardForm, toCardBinding } from './cards'
import { openingStep } from './opening'
import { cleanAlias, operationButtons, settingsMenu } from './operations'
import { axisEnd, axisLabel, limitToMonth, limitToYear, offeredYears } from './statements'

const wallet = {
  id: 'w',
  platform: Platform.allinpay,
  status: WalletStatus.inUse,
  isOwner: 1,
  operationList: Object.values(Grant),
}

// Titles come in the order of the menu and then of the buttons, so reordering either breaks these
// rows. The fourth row holds two grants that its platform overrules; the third gets 收款码 by
// platform, without a grant.
it.each([
  [{}, '账户信息 交易流水 银行卡管理 账户授权 管理终端 解绑账号 停用钱包 充值 提现 转账'],
  [{ status: WalletStatus.disabled }, '账户信息 交易流水 启用钱包'],
  [
    { platform: Platform.yeepay, isOwner: 0, operationList: [Grant.withdraw, Grant.bankCard] },
    '账户信息 交易流水 银行卡管理 提现 收款码',
  ],
  [{ platform: Platform.lakala, isOwner: 0, operationList: [Grant.bankCard, Grant.terminal] }, '账户信息'],
  [{ isOwner: 0, operationList: undefined }, '账户信息 交易流水'],
])('offers what a wallet of %j allows', (change, titles) => {
  // An undefined in the row replaces the fixture's list, so the last case really runs without
  // grants.
  const one = { ...wallet, ...change }
  expect([...settingsMenu([one], one), ...operationButtons([one])].map(({ title }) => title).join(' ')).toBe(titles)
})

it('works fees out in fen, and leaves room for them when all is withdrawn', () => {
  const { quick, normal } = WithdrawType
  expect([100_000, 1000, 1].map(amount => withdrawalFee(amount, quick, 60))).toEqual([6, 1, 1])
  // 100_000 costs 600 here, which uses up 100_600 exactly. A single fen can't be withdrawn, as its
  // fee would need another.
  expect([100_600, 100_601, 1, 0].map(available => mostToWithdraw(available, quick, 6000))).toEqual([
    100_000, 100_001, 0, 0,
  ])
  expect(mostToWithdraw(100_600, normal, 6000)).toBe(100_600)
  expect(actualPayAmount({ amount: 10_000, serviceFee: 100, handlingFee: 50 })).toBe(9950)
})

// A missing list leaves the choice to holder and card kind; a list that is present decides
// instead, even when empty.
it.each([
  [HolderType.person, 0, undefined, true],
  [HolderType.person, 0, [], false],
  [HolderType.enterprise, 1, undefined, true],
  [HolderType.enterprise, 0, undefined, false],
  [HolderType.enterprise, 0, [3 as const], true],
])('lets holder %i withdraw to card kind %i under %j without a code: %s', (userType, isPublicAccount, list, isFree) => {
  const setting = { withdrawPwdFreeVerifyList: list }
  expect(isWithdrawalFree({ platform: Platform.yeepay, userType }, { isPublicAccount }, setting)).toBe(isFree)
})

it('asks of a card what its platform needs, and keeps a debit card’s security code to itself', () => {
  const at = (platform: number) => ({ id: 'w', platform, userType: HolderType.enterprise })
  // A field can have several rules; the Set names it once, at its first place.
  const fields = (platform: number, isPublic: boolean) =>
    [...new Set(cardRules(at(platform), emptyCardForm(isPublic)).map(rule => rule.field))].join(' ')
  expect(fields(Platform.allinpay, true)).toBe('bankCardNo bankName branchBankName branchNumber')
  expect(fields(Platform.adapay, false)).toBe('bankCardNo bankReservedPhone')
  expect(fields(Platform.yeepay, false)).toBe('cardholder bankReservedPhone idCardNo bankCardNo bankName verifyCode')
  expect(toCardBinding(at(Platform.adapay), { ...emptyCardForm(false), cvv2: '123' }).cvv2).toBe('')
  // Stripping comes before the search for the platform's name, so a space inside 易 宝 doesn't hide
  // it.
  expect(['城西 店-1', '我的易 宝'].map(typed => cleanAlias(typed, Platform.yeepay))).toEqual(['城西店1', ''])
})

const period = (transactionTimeBegin: string, transactionTimeEnd: string) => ({
  transactionTimeBegin,
  transactionTimeEnd,
})

it('keeps a statement within its month and its year', () => {
  const spring = period('2024-03-15', '2024-04-20')
  expect(limitToMonth(spring, '2024-03')).toEqual(period('2024-03-15', '2024-03-31'))
  expect(limitToMonth(spring, '2024年4月')).toEqual(period('2024-04-01', '2024-04-20'))
  // February shares no day with the period, so the whole month comes back, 29 days in a leap year.
  expect(limitToMonth(spring, '2024-02')).toEqual(period('2024-02-01', '2024-02-29'))
  expect(limitToMonth({}, '2024-10')).toEqual(period('2024-10-01', '2024-10-31'))
  const long = period('2020-06-01', '2021-03-31')
  expect(offeredYears(long, '2024-01-09')).toEqual([2020, 2021])
  expect(limitToYear(long, 2020, '2024-01-09')).toEqual(period('2020-06-01', '2020-12-31'))
  expect(limitToYear({}, 2024, '2024-01-09')).toEqual(period('2024-01-01', '2024-01-09'))
})

it('ends the chart’s axis on a round figure', () => {
  // 1234.5 is padded to 1296.225 and rises to the next 100, 1300; 9.6 becomes 10.08, which already
  // takes steps of 5 and ends at 15.
  expect([1234.5, 9.6, 0, 0.25].map(most => axisEnd([0, most]))).toEqual([1300, 15, 10, 0.3])
  expect([25_000, 1.5, 3, 0.06].map(axisLabel)).toEqual(['2.5万', '1.5', '3', '0.06'])
})

it.each([
  [WalletStatus.underReview, { phoneAuth: 1, emailAuth: 0 }, 'wait'],
  [WalletStatus.underReview, { phoneAuth: 1 }, 'changed'],
  [WalletStatus.underReview, {}, 'rest'],
  [WalletStatus.toSign, {}, 'wait'],
  [WalletStatus.toSign, { status: WalletStatus.inUse }, 'changed'],
])('follows an opening in state %i that answers %j: %s', (status, answer, step) => {
  // Under review, one 1 among the 2s gives 'changed', but a 0 beside it still gives 'wait'.
  const progress: OpeningProgress = { status, phoneAuth: 2, remitAuth: 2, emailAuth: 2, ...answer }
  expect(openingStep(status, progress)).toBe(step)
})
