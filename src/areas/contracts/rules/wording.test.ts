/*
 * Checks the Chinese wording that `describeChange` and `diffSections` give for contract changes.
 * The first takes a JSON text of changed fields and a party, the second a `ContractDiff` with its
 * columns, and each expectation spells out the exact text. Amounts go in as fen and come out as
 * yuan.
 */
import { expect, test } from 'vitest'
import type { ContractDiff, DiffValues } from '../api'
import { describeChange } from './changes'
import { diffSections } from './differences'

/**
 * Builds the JSON text that `describeChange` takes, with `change` 1 where the two values differ
 * and 0 where they are equal. The comparison is `!==`, so it suits plain values only: two equal
 * objects would count as changed.
 */
const content = (fields: Record<string, [unknown, unknown]>) =>
  JSON.stringify(
    Object.entries(fields).map(([key, [original, newValue]]) => ({
      key,
      original,
      newValue,
      change: Number(original !== newValue),
    })),
  )

test('tells a change in sentences, and of an owner only term and rent', () => {
  const changed = content({
    beginTime: ['2024-01-01', '2024-02-01'],
    endTime: ['2024-12-31', '2025-01-31'],
    price: [300_000, 200_000],
    depositMonth: [1, 1],
    periodMonth: [3, 99],
    payPattern: [1, 1],
    payPatternValue: [5, 5],
  })
  const ofBoth = [
    '将合同周期「2024.01.01～2024.12.31」修改为「2024.02.01～2025.01.31」',
    '将月租金「3000元/月」修改为「2000元/月」',
  ]
  expect(describeChange(changed, 'owner').sentences).toEqual(ofBoth)
  expect(describeChange(changed, 'tenant').sentences).toEqual([
    ...ofBoth,
    '将默认收款方式「押1 付 3」修改为「一次性付」',
  ])
  // The sentence names both halves of the payment method even though only the deposit changed.
  // Deposit month 90 reads as a custom deposit, not as ninety months.
  expect(describeChange(content({ depositMonth: [1, 90], periodMonth: [3, 3] }), 'tenant').sentences).toEqual([
    '将默认收款方式「押1 付 3」修改为「押金自定义 付 3」',
  ])
  const [bearer] = describeChange(content({ feeBearer: [2, 1] }), 'tenant', true).terms
  expect(bearer).toMatchObject({
    before: [['费用承担方', '框架合同承担']],
    after: [['费用承担方', '单房合同承担']],
  })
  // Puts quotes around each run of digits that directly follows a colon, so `"original":300000`
  // becomes `"original":"300000"`. Dates stay as they are, since a quote already follows their
  // colon. Codes sent as texts must read just like numbers.
  const inTexts = changed.replace(/(?<=:)\d+/g, '"$&"')
  expect(describeChange(inTexts, 'tenant')).toEqual(describeChange(changed, 'tenant'))
})

// Each row gives a column, the values, and the label and text expected. An `@` joins two columns
// into one cell. A zero deposit month shows as 押 0, while a zero `contractDeposit` shows as a
// dash.
test.each<[string, DiffValues, string, string]>([
  [
    'contractDepositMonth@contractPeriodMonth',
    { contractDepositMonth: 90, contractPeriodMonth: 3, contractDeposit: 500_000 },
    '付款方式',
    '押 5000元 付 3',
  ],
  [
    'contractDepositMonth@contractPeriodMonth',
    { contractDepositMonth: 0, contractPeriodMonth: 1 },
    '付款方式',
    '押 0 付 1',
  ],
  ['contractDeposit', { contractDeposit: 0 }, '合同押金', '-'],
  [
    'contractPayPattern@contractPayPatternValue',
    { contractPayPattern: 3, contractPayPatternValue: 5 },
    '付款日设置',
    '固定5号收租((每期提前一个月）)',
  ],
  [
    'rentFreePeriod',
    { rentFreePeriod: { inFreePeriod: { freeMonth: '1', freeDays: '0' }, outFreePeriod: { freeDays: 10 } } },
    '免租期',
    '内置：1个月; 外置：10天',
  ],
  [
    'contractOtherExpenses',
    { contractOtherExpenses: '[{"feeDirection":1,"feeSubjectName":"服务费","periodMonth":1,"price":5000}]' },
    '其他费用',
    '收支类型 / 费用项 / 付款方式 / 金额\n收 / 服务费 / 月付 / 50元/月',
  ],
  ['signerName', { signerName: '澄川科技', signerCustomerType: '2' }, '企业名称', '澄川科技'],
  [
    'signerCertificateType@signerCertificateNo',
    { signerCertificateType: 2, signerCertificateNo: 'E123' },
    '护照',
    'E123',
  ],
])('shows %s', (column, values, label, text) => {
  const [section] = diffSections({ contractType: '2', ocDiffNew: values, diffColumnList: [column] })
  expect(section!.rows[0]![0]).toEqual({ label, text })
})

test('sorts the rows into sections, the wide ones last, and drops what fits none', () => {
  // `contractPrice` stands last here yet its section comes first, and `signerPhone` comes ahead of
  // the wider account row that was asked for before it.
  const diff: ContractDiff = {
    diffColumnList: ['signerPayeeBank', 'signerPaymentType', 'signerPhone', 'unknown', 'contractPrice'],
  }
  expect(diffSections(diff).map(({ title, rows }) => [title, ...rows.map(row => row[0]!.label)])).toEqual([
    ['合同信息', '合同租金'],
    ['个人信息', '租客电话', '承租人收付款账号信息'],
    ['收款人信息', '收款人账号信息'],
  ])
})
