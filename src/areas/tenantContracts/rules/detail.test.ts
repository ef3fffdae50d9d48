/*
 * Checks what the detail of a contract derives from its record: its tabs, the text of its
 * discount, the days offered for a longer term, the bills of a quit and the automatic rules. The
 * cases sit at the borders of the rules, such as empty ids, the last allowed millisecond and
 * settings left as null.
 */
import { expect, test } from 'vitest'
import { DAY, parseDate } from '@/core/date'
import { allMarks, noMarks } from '@/core/menu.fixtures'
import { ruleProblem, rulesOf, ruleText } from './autoRules'
import { detailTabs, discountText, isLetWhole } from './detail'
import { durationChoices, extensionRefusal, snapshotOf } from './operations'

// Both the kind of contract and the held marks count. Several houses bring `rooms`, but `checkIns`
// only with its mark, while a framework contract has `checkIns` without one and never `property`.
test.each([
  [{ modelType: 1 }, noMarks, 'contract property records rules'],
  [{ modelType: 2, auditBreakInstanceId: 'a' }, noMarks, 'contract property records rooms approvals rules'],
  [{ modelType: 2 }, allMarks, 'contract bill property devices tenent records rooms checkIns rules'],
  [{ modelType: 3 }, noMarks, 'contract records checkIns rules'],
])('the tabs of %o', (contract, marks, expected) => {
  expect(detailTabs(contract, marks).map(({ id }) => id)).toEqual(expected.split(' '))
})

// 100,000 against 120,000 is 1 − 0.8333, so 16.7% less. The stored discount of 9 is passed over in
// the second case, because the two prices are equal.
test('under a framework contract the discount follows from the price of the house', () => {
  expect(discountText({ frameworkId: 'f', price: 100_000 }, 120_000)).toBe('下调16.7%')
  expect(discountText({ frameworkId: 'f', price: 100_000, discount: 9 }, 100_000)).toBe('无折扣')
})

// The last row guards the comparison of ids: two empty ones are equal, yet they name no house.
test.each([
  [{ houseType: 1, houseId: '', housePid: '' }, true],
  [{ houseType: 2, houseId: 'r1', housePid: 'h1' }, false],
  [{ houseType: 3, houseId: 'r1', housePid: 'r1' }, true],
  [{ houseId: '', housePid: '' }, false],
] as const)('whether the house of %o is let whole', (contract, expected) => {
  expect(isLetWhole(contract)).toBe(expected)
})

// A month after 31 January is cut to the last day of February. The limit of an extension is
// inclusive: 31 days to the millisecond pass, one more millisecond doesn't.
test('lengthens by the calendar, and extends for a month after the end', () => {
  const end = parseDate('2025-01-31')!.getTime()
  expect(durationChoices(end)[0]!.day).toBe('2025-02-28')
  expect(extensionRefusal(end, end + 31 * DAY)).toBe('')
  expect(extensionRefusal(end, end + 31 * DAY + 1)).toBe('延期时间最长为31天')
})

test('finds the bills of a quit with the contract that followed it', () => {
  expect(snapshotOf('checkOut', { id: 'c', status: 12, signType: 2 })).toEqual({
    billType: 12,
    query: { contractPid: 'c' },
  })
  expect(snapshotOf('checkOut', { id: 'c', status: 6, signType: 2 }).billType).toBe(11)
})

/**
 * The rules are addressed by position below, so this relies on `rulesOf` giving the same order
 * with and without a stored decision.
 */
const marks = rulesOf([], true).map(({ mark }) => mark)

test('takes what a rule leaves open as null for its usual setting', () => {
  const value = '{"overdays":3,"isAllFeeSubject":null,"feeSubjectList":null}'
  const rules = rulesOf([{ mark: marks[2]!, onOff: 1, operationConfig: 1, value }], true)
  expect(ruleText(rules[2]!)).toBe('任一费用逾期3天后执行')
  expect(rules.map(({ isEdit }) => isEdit)).toEqual([1, 1, 0, 1, 1, 0])
})

// Mode 0 accepts empty settings where mode 1 asks for them. An overdue reminder needs its days,
// and `isAllFeeSubject` 0 needs a list of subjects.
test.each<[number, number, object, string]>([
  [0, 0, {}, ''],
  [0, 1, {}, '请完善配置项'],
  [0, 1, { renter: { isAdvance: true, advanceDays: 0 }, housekeeper: { isOverdue: true } }, '请输入逾期天数'],
  [1, 1, { overdays: 3 }, '设置逾期天数'],
  [2, 1, { overdays: 3, isAllFeeSubject: 0 }, '请选择指定费用科目'],
  [4, 1, {}, '设置必填项'],
  [
    5,
    1,
    { enableSpecialConfig: true, monthWaterUseAllow: 1, monthElecUseAllow: 1, specialConfig: [{ elecAllow: 0 }] },
    '请完善数据',
  ],
])('automatic rule %i in mode %i with %o', (index, operationConfig, settings, expected) => {
  const decision = { mark: marks[index]!, onOff: 1, operationConfig, value: JSON.stringify(settings) }
  expect(ruleProblem(rulesOf([decision], true)[index]!)).toBe(expected)
})
