/*
 * Lays out what differs between a contract and the one before it, as titled sections of rows with
 * a cell for each side. `diffSections` goes through the changed columns, finds the entry of
 * `diffFields` that covers each key, and lets it word the label and the text from each side's
 * values. Small factories such as `one`, `money` and `coded` build the common entries; fields that
 * only make sense together have text functions of their own. An empty text becomes a dash at the
 * very end, so the helpers return '' for nothing to show.
 */
import { FeeDirection } from '@/areas/bills/codes'
import { FreePosition, PAID_AT_ONCE, PayPattern, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { PayCycle } from '@/areas/fees/codes'
import { AccountKind, CustomerType } from '@/areas/people/codes'
import { timeTodate } from '@/core/date'
import { formatMoney, formatRent, formatYuan, type Fen } from '@/core/money'
import { getOptionLabel, payCycleText, type OptionList } from '@/core/options'
import { parseJsonSafe } from '@/core/text'
import type { ContractDiff, DiffValues } from '../api'
import { rentDayText } from './changes'

// What a contract says otherwise than the one before it, row by row. The contract's own fields
// have keys that begin with "contract", its signer's with "signer". Changes of terms are put into words in changes.ts.

interface DiffField {
  /** The keys that are compared and shown together. */
  keys: string[]
  /**
   * A function is called once for each side, so the two cells of a row can carry different labels.
   */
  label: string | ((values: DiffValues, isOwner: boolean) => string)
  /** The first key's value as it is, when left out. */
  text?: (values: DiffValues, isOwner: boolean) => string
  /** It needs more room, and stands at the end of its section. */
  isWide?: boolean
}

/**
 * The number 0 comes out empty, as null does, but the text "0" is kept.
 */
const plain = (value: unknown) => (value ? String(value) : '')
const option = (list: OptionList, value: unknown) => getOptionLabel(list, value as number)

/**
 * Without a formatter `text` stays undefined, which makes `diffSections` show the bare value.
 */
const one = (key: string, label: DiffField['label'], text?: (value: unknown) => string): DiffField => ({
  keys: [key],
  label,
  text: text && (values => text(values[key])),
})
/**
 * Amounts may arrive as texts, hence `Number`. Zero and whatever is not a number both give an
 * empty text.
 */
const money = (key: string, label: string) =>
  one(key, label, fen => (Number(fen) ? formatMoney(Number(fen), { plain: true }) : ''))
/**
 * The code is looked up as a text, so 1 and "1" find the same name, and an unknown code gives an
 * empty text.
 */
const coded = (key: string, label: string, names: Record<string, string>) =>
  one(key, label, code => names[String(code)] ?? '')
const sexes = { 1: '男', 2: '女' }
const byParty = (tenant: string, owner: string) => (_values: DiffValues, isOwner: boolean) => (isOwner ? owner : tenant)

/**
 * The kind of document serves as the label and its number as the text, so a change of kind shows
 * in the labels.
 */
const certificate = (typeKey: string, numberKey: string): DiffField => ({
  keys: [typeKey, numberKey],
  label: values => option('idTypeData', values[typeKey]) || '-',
  text: values => plain(values[numberKey]),
  isWide: true,
})

function account(prefix: 'signer' | 'signerPayee', label: DiffField['label']): DiffField {
  // The prefix makes keys such as `signerPaymentType`. The order of these names must match the
  // destructuring in `text` below.
  const keys = ['PaymentType', 'BankAccountType', 'PaymentNo', 'Bank', 'SubBank'].map(name => prefix + name)
  function text(values: DiffValues, isOwner: boolean) {
    const [kind, card, number, bank, branch] = keys.map(key => values[key])
    const namesCard = isOwner || prefix === 'signerPayee'
    // The bank counts only for a bank card, and the kind of card is named only for owners and
    // payees. Where it is not named, a false stands in the list until the filter below removes it.
    const ofBank = Number(kind) === AccountKind.bankCard ? [namesCard && option('bankAccountTypeData', card), bank] : []
    const lines = [
      [option('payData', kind), ...ofBank],
      [branch, number],
    ]
    // Empty parts vanish together with their slash. If a whole line is empty, `trim` removes the
    // line break that it leaves behind.
    return lines
      .map(line => line.filter(Boolean).join(' / '))
      .join('\n')
      .trim()
  }
  return { keys, label, text, isWide: true }
}

function contractPayment({ contractDepositMonth: months, contractPeriodMonth: period, contractDeposit }: DiffValues) {
  if (Number(period) === PAID_AT_ONCE) return '一次性付'
  // Zero months is a real answer and must show, whereas null or an empty text means that nothing
  // is known. With the special value for an amount of its own, the deposit itself takes the place
  // of the months.
  return months || months === 0
    ? `押 ${Number(months) === AMOUNT_OF_ITS_OWN ? formatYuan(contractDeposit as Fen) : months} 付 ${period ?? '-'}`
    : ''
}

function contractRentDay({ contractPayPattern, contractPayPatternValue }: DiffValues): string {
  // A missing pattern counts as 0, for which `rentDayText` returns an empty text.
  const payPattern = Number(contractPayPattern ?? 0) as PayPattern
  if (payPattern === PayPattern.dayOfMonthBefore) return `固定${contractPayPatternValue}号收租((每期提前一个月）)`
  const text = rentDayText({ payPattern, payPatternValue: contractPayPatternValue as number })
  return payPattern === PayPattern.dayOfMonth ? `${text}(每期第一个月)` : text
}

type FreeTime = Partial<Record<'freeYear' | 'freeMonth' | 'freeDays', unknown>>

function freeText(position: string, { freeYear, freeMonth, freeDays }: FreeTime = {}): string {
  // `parseInt` reads the leading number of each part, so "0天" and "undefined年" both drop out. No
  // years, 1 month and 15 days leave "1个月15天"; if nothing is left, the position is not written
  // either.
  const length = [`${freeYear}年`, `${freeMonth}个月`, `${freeDays}天`].filter(part => parseInt(part))
  return length.length ? position + length.join('') : ''
}

/**
 * Any position other than `after` reads as 内置, a missing one included.
 */
const tenantsFreeText = (values: DiffValues) =>
  freeText(Number(values.contractFreePeriodPosition) === FreePosition.after ? '外置：' : '内置：', {
    freeYear: values.contractFreeYear,
    freeMonth: values.contractFreeMonth,
    freeDays: values.contractFreeDays,
  })

/**
 * An owner's contract can have a free period of both kinds at once, so each is worded by itself
 * and the empty one is left out.
 */
function ownersFreeText(value: unknown): string {
  const { inFreePeriod, outFreePeriod } = (value ?? {}) as Record<string, FreeTime | undefined>
  return [freeText('内置：', inFreePeriod), freeText('外置：', outFreePeriod)].filter(Boolean).join('; ')
}

function feesText({ contractOtherExpenses }: DiffValues, isOwner: boolean): string {
  type Fee = { feeDirection?: number; feeSubjectName: string; periodMonth?: number; price?: Fen }
  // The fees come as JSON within a text. `plain` turns a missing value into an empty text before
  // it is parsed.
  const lines = parseJsonSafe<Fee[]>(plain(contractOtherExpenses), []).map(fee => {
    // A fee paid once or with the first bill is a plain sum; the others are worded as recurring
    // rent.
    const isOnce = [PayCycle.once, PayCycle.withFirstBill].some(cycle => cycle === Number(fee.periodMonth))
    const direction = !isOwner ? [] : Number(fee.feeDirection) === FeeDirection.receive ? ['收'] : ['支']
    const amount = isOnce ? formatYuan(fee.price) : formatRent(fee.price)
    return [...direction, fee.feeSubjectName, payCycleText(fee.periodMonth), amount]
  })
  // The headings must keep the order of the cells above, with the direction in front for owners
  // only.
  const columns = [...(isOwner ? ['收支类型'] : []), '费用项', '付款方式', '金额']
  return lines.length ? [columns, ...lines].map(cells => cells.join(' / ')).join('\n') : '暂无信息'
}

/**
 * An enterprise is labelled as such whichever party it is; only otherwise does the party decide.
 */
const signerNameLabel = ({ signerCustomerType }: DiffValues, isOwner: boolean) =>
  Number(signerCustomerType) === CustomerType.enterprise ? '企业名称' : isOwner ? '业主姓名' : '租客姓名'

/**
 * The first entry that lists a key is used for it. The order here does not set the order of the
 * rows, which follows the changed columns.
 */
export const diffFields: readonly DiffField[] = [
  money('contractPrimevalPrice', '房源出租价'),
  money('contractPrimevalBasePrice', '房源底价'),
  money('contractPrice', '合同租金'),
  money('contractDeposit', '合同押金'),
  { keys: ['contractDepositMonth', 'contractPeriodMonth'], label: '付款方式', text: contractPayment },
  one('contractDiscount', '签约折扣'),
  {
    keys: ['contractFreePeriodPosition', 'contractFreeDays', 'contractFreeMonth', 'contractFreeYear'],
    label: '免租期',
    text: tenantsFreeText,
  },
  one('rentFreePeriod', '免租期', ownersFreeText),
  coded('contractIsAllowApplyInvoice', '租客自助申请发票', { 0: '不允许', 1: '允许' }),
  {
    keys: ['contractPayPattern', 'contractPayPatternValue'],
    label: byParty('收租日设置', '付款日设置'),
    text: contractRentDay,
  },
  { keys: ['contractOtherExpenses'], label: '其他费用', text: feesText, isWide: true },
  coded('signerCustomerType', '客户类型', { 1: '个人', 2: '企业' }),
  one('signerName', signerNameLabel),
  one('signerPhone', byParty('租客电话', '业主电话')),
  coded('signerGender', '性别', sexes),
  certificate('signerCertificateType', 'signerCertificateNo'),
  account('signer', byParty('承租人收付款账号信息', '业主收款账号信息')),
  one('signerBirthday', '出生日期', day => timeTodate('Y年m月d日', day as string)),
  {
    keys: ['signerEducationId', 'signerEducationName'],
    label: '学历',
    // The id is among the keys so that a change of it finds this row, but only the name is shown.
    text: values => plain(values.signerEducationName),
  },
  one('signerEmail', '邮箱'),
  {
    keys: ['signerEmergencyType', 'signerEmergencyName'],
    label: '紧急联系人',
    text: values => plain(values.signerEmergencyName),
  },
  one('signerEmergencyPhone', '紧急联系人电话'),
  one('signerEmployer', '工作单位'),
  one('signerEmployerAddress', '工作地点'),
  one('signerInterest', '爱好'),
  {
    keys: ['signerNation', 'signerProvince', 'signerCity'],
    label: '籍贯',
    text: values => [values.signerNation, values.signerProvince, values.signerCity].filter(Boolean).join(' - '),
  },
  one('signerPostalAddress', byParty('联系地址', '通讯地址')),
  one('signerProfession', '职业', code => option('professionData', code)),
  one('signerManagerName', '姓名'),
  one('signerManagerPhone', '电话'),
  coded('signerPrincipalGender', '性别', sexes),
  certificate('signerPrincipalIdType', 'signerPrincipalIdNo'),
  one('signerPayeeName', '收款人姓名'),
  one('signerPayeePhone', '收款人电话'),
  certificate('signerPayeeIdType', 'signerPayeeIdNo'),
  account('signerPayee', '收款人账号信息'),
]

/** A key belongs to the last section that it fits. */
const sections: [title: string, keys: RegExp][] = [
  ['合同信息', /contract|^rentFreePeriod$/],
  ['个人信息', /signer/],
  ['委托签约人信息', /signerPrincipal|signerManager/],
  ['收款人信息', /signerPayee/],
  ['其他费用', /contractOther/],
]

export interface DiffSection {
  title: string
  /** The new contract's side first. */
  rows: { label: string; text: string }[][]
}

export function diffSections(diff: ContractDiff): DiffSection[] {
  const isOwner = diff.contractType === '2'
  const sides = isOwner ? [diff.ocDiffNew, diff.ocDiffOld] : [diff.rcDiffNew, diff.rcDiffOld]
  const entries = (diff.diffColumnList ?? []).map(column => {
    // Only what stands before the first "@" is the key: "contractPrice@x" looks up
    // `contractPrice`.
    const [key = ''] = column.split('@')
    // A key that no entry covers still gets a row, with an empty label and its bare value.
    const { label, text, isWide } = diffFields.find(({ keys }) => keys.includes(key)) ?? one(key, '')
    // A side that is undefined is read as empty, so its cells show dashes and the row keeps both
    // places.
    const row = sides.map((values = {}) => ({
      label: typeof label === 'string' ? label : label(values, isOwner),
      text: (text ? text(values, isOwner) : plain(values[key])) || '-',
    }))
    // `signerPayeeName` fits both 个人信息 and 收款人信息 and goes to the latter. A key that fits no
    // section gets none and is not shown.
    return { section: sections.findLast(([, keys]) => keys.test(key)), isWide, row }
  })
  // Wide rows go behind the others in reverse: columns A, W1, B, W2, with W1 and W2 wide, end up
  // as A, B, W2, W1.
  const ordered = [...entries.filter(({ isWide }) => !isWide), ...entries.filter(({ isWide }) => isWide).reverse()]
  // Sections keep the order of their table, and those without rows are dropped.
  return sections
    .map(section => ({
      title: section[0],
      rows: ordered.filter(entry => entry.section === section).map(({ row }) => row),
    }))
    .filter(({ rows }) => rows.length)
}
