/*
 * Puts a contract's change record into words. `describeChange` parses the record's JSON, splits
 * its fields into a `Side` before and a `Side` after the change, and picks the topics worth
 * telling for the party. Short topics become one sentence that holds both sides, longer ones
 * become label and value lines for each side. Which keys call up a topic and how it is worded
 * stands in the two topic tables, so a new topic is an entry there and not a new branch.
 */
import { type PayPattern, PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { paydayText, type Payday } from '@/areas/billPlan/rules/payday'
import { depositText } from '@/areas/billPlan/rules/payment'
import { DiscountType, FeeBearer, FrameworkAmount } from '@/areas/fees/codes'
import type { FrameworkFee } from '@/areas/fees/flows/checkInFees'
import type { CheckInDiscount, FeeShare } from '@/areas/tenantContracts/api/record'
import { BearerSide } from '@/areas/tenantContracts/codes'
import { feeAmountText } from '@/areas/billPlan/rules/fees'
import { frameworkBearers, frameworkLines } from '@/areas/tenantContracts/rules/framework'
import { formatDay } from '@/core/date'
import { formatRent, formatYuan, type Fen } from '@/core/money'
import { getOptionLabel } from '@/core/options'
import { orDash, parseJsonSafe } from '@/core/text'
import type { ChangedField } from '../api'
import type { Party } from '../codes'

// A change record in words.

/** The fields of a record on one side of the change. */
interface Side {
  beginTime?: number
  endTime?: number
  predictBeginTime?: number
  predictEndTime?: number
  price?: Fen
  depositMonth?: number
  periodMonth?: number
  payPattern?: PayPattern
  payPatternValue?: number | string
  feeBearer?: number
  notSelectFeeBearer?: number
  smartDeviceFeeBearer?: number
  feeSubjectBearerDetailList?: FeeShare[]
  checkInOtherFeeList?: FrameworkFee[]
  checkInDiscountList?: CheckInDiscount[]
}

export type TermLine = readonly [label: string, value: string]

/** Terms that are too long for a sentence: each side is looked at by itself. */
export interface ChangedTerms {
  name: string
  before: TermLine[]
  after: TermLine[]
}

/**
 * A day that formats to nothing shows as a dash, so a missing end reads as the begin followed by
 * "～-".
 */
const span = (begin?: number, end?: number) => `${formatDay(begin) || '-'}～${formatDay(end) || '-'}`

/**
 * Payment at once is recognised by `periodMonth` alone and leaves the deposit out of the text.
 */
const changedPayment = ({ depositMonth, periodMonth }: Side) =>
  periodMonth === PAID_AT_ONCE ? '一次性付' : `${depositText(depositMonth)} 付 ${orDash(periodMonth)}`

/**
 * `payPattern` is the index into the list: 1 with day 5 gives "提前5天收租". For 0 or a missing pattern
 * the result is the empty text, which `??` lets through; only a pattern outside the list goes on
 * to `paydayText`. The order of the list is therefore part of the rule.
 */
export function rentDayText({ payPattern, payPatternValue: day }: Payday): string {
  const texts = ['', `提前${day}天收租`, `固定${day}号收租`, `固定${day}号收租(每期提前一个月)`, '提前1个月收租']
  return texts[payPattern ?? 0] ?? paydayText({ payPattern, payPatternValue: day })
}

/** Who bears what; of a framework contract, which of the two contracts. The shares count only where they are set one by one. */
export function bearingLines(terms: Side, isFramework = false): TermLine[] {
  const [tenant, occupant] = isFramework ? ['框架合同', '单房合同'] : ['承租人', '入住人']
  const { feeBearer, feeSubjectBearerDetailList = [], notSelectFeeBearer, smartDeviceFeeBearer } = terms
  // A framework contract has its own names for the bearers, so its code is not looked up in the
  // general option list.
  const bearer = isFramework
    ? frameworkBearers.find(({ id }) => id === feeBearer)?.name
    : getOptionLabel('costBearingData', feeBearer)
  const lines: TermLine[] = [['费用承担方', bearer || '-']]
  // A bearer that is set and is not the custom one settles everything. A missing one goes on to
  // the shares, just as the custom one does.
  if (feeBearer && feeBearer !== FeeBearer.custom) return lines
  const side = (which: number) => (which === BearerSide.tenant ? tenant! : occupant!)
  for (const { feeSubjectName = '', amountType, tenantFeePercent = 0 } of feeSubjectBearerDetailList) {
    // Unless the amount is fixed, the number counts hundredths of a percent: 2550 reads "25.5%".
    const share = amountType === FrameworkAmount.fixed ? formatYuan(tenantFeePercent) : `${tenantFeePercent / 100}%`
    lines.push([feeSubjectName, `${tenant}承担${share}`])
  }
  if (notSelectFeeBearer) lines.push(['其余费用', side(notSelectFeeBearer)])
  if (smartDeviceFeeBearer) lines.push(['智能设备费用', side(smartDeviceFeeBearer)])
  return lines
}

export const checkInFeeLines = ({ checkInOtherFeeList }: Side): TermLine[] =>
  frameworkLines({ checkInOtherFeeList: checkInOtherFeeList ?? [] }).map(fee => {
    // A fee without a cycle label would end in a space, which the `trim` below takes off.
    const cycle = getOptionLabel('checkIntPayData', fee.periodMonth)
    return [fee.feeSubjectName ?? '', `${feeAmountText(fee, '签约时填写')} ${cycle}`.trim()]
  })

/**
 * In tenths, a value of 850 reads "8.5折", and zero or no value means that the fee is waived. With
 * other discount types the value is an amount that is taken off.
 */
export const discountLines = ({ checkInDiscountList }: Side): TermLine[] =>
  (checkInDiscountList ?? []).map(({ feeSubjectName, discountType, discountValue }) => [
    feeSubjectName,
    discountType !== DiscountType.tenths
      ? `减${formatYuan(discountValue)}`
      : discountValue
        ? `${discountValue / 100}折`
        : '全免',
  ])

interface Topic<Text> {
  name: string
  keys: (keyof Side)[]
  /**
   * Gets a whole side, not just the values of `keys`, and has to cope with fields that the record
   * lacks.
   */
  text: (side: Side, isFramework?: boolean) => Text
  /** It is told also where nothing of it has changed. */
  isAlwaysTold?: boolean
  ofOwnersToo?: boolean
}

const always = { isAlwaysTold: true, ofOwnersToo: true }

const sentences: Topic<string>[] = [
  { name: '合同周期', keys: ['beginTime', 'endTime'], text: side => span(side.beginTime, side.endTime), ...always },
  { name: '月租金', keys: ['price'], text: side => formatRent(side.price), ...always },
  { name: '默认收款方式', keys: ['depositMonth', 'periodMonth'], text: changedPayment },
  { name: '默认收租日设置', keys: ['payPattern', 'payPatternValue'], text: rentDayText },
  {
    name: '预计入离日期',
    keys: ['predictBeginTime', 'predictEndTime'],
    text: side => span(side.predictBeginTime, side.predictEndTime),
    isAlwaysTold: true,
  },
]

const tables: Topic<TermLine[]>[] = [
  {
    name: '费用承担方',
    keys: ['feeBearer', 'notSelectFeeBearer', 'smartDeviceFeeBearer', 'feeSubjectBearerDetailList'],
    text: bearingLines,
  },
  { name: '入住其他费用', keys: ['checkInOtherFeeList'], text: checkInFeeLines },
  { name: '入住优惠', keys: ['checkInDiscountList'], text: discountLines },
]

/** No endpoint's type reaches into this text, and a gateway may write its numbers as texts there too. */
const withNumbers = (_name: string, value: unknown) =>
  typeof value === 'string' && /^-?\d+(\.\d+)?$/.test(value) ? Number(value) : value

export function describeChange(
  content: string,
  party: Party,
  isFramework = false,
): { sentences: string[]; terms: ChangedTerms[] } {
  const fields = parseJsonSafe<ChangedField[]>(content, [], withNumbers)
  // `?? undefined` turns null into undefined, because only undefined lets defaults such as the
  // empty share list in `bearingLines` take effect; a null there would break its loop. If a key
  // comes twice, the later field wins.
  const [before, after] = (['original', 'newValue'] as const).map((side): Side =>
    Object.fromEntries(fields.map(field => [field.key, field[side] ?? undefined])),
  ) as [Side, Side]
  // Owners' contracts tell only the topics marked for them. Beyond that, one field of the topic
  // must be in the record, and it must have `change` 1 unless the topic is told always: `price`
  // with `change` 0 still gives a sentence, `depositMonth` with 0 does not by itself.
  const isTold = ({ keys, isAlwaysTold, ofOwnersToo }: Topic<unknown>) =>
    (party === 'tenant' || ofOwnersToo) &&
    fields.some(({ key, change }) => keys.includes(key as keyof Side) && (isAlwaysTold || change === 1))
  return {
    sentences: sentences.filter(isTold).map(({ name, text }) => `将${name}「${text(before)}」修改为「${text(after)}」`),
    terms: tables
      .filter(isTold)
      .map(({ name, text }) => ({ name, before: text(before, isFramework), after: text(after, isFramework) })),
  }
}
