/*
 * Holds the option lists, defaults and rules for how the money of an owner's contract is split
 * between owner and company. A stored setting comes in through `splitFromView`, which fills its
 * gaps from the same factories that make a new one. The form then hands that one object to the
 * follow, keep, drop and preset functions, which change it in place as term, dimension or customer
 * type change. `splitProblem` judges the result before saving and answers a message, or an empty
 * string. Dates are compared as strings throughout, so they need a format that sorts by date, such
 * as 2026-01-31.
 */
import { earlier, later, lengthOf } from '@/areas/billPlan/rules/dates'
import { CustomerType } from '@/areas/people/codes'
import { SERVICE_GROUP, type FeeSubject } from '@/areas/fees/rules/subjects'
import { copyOf, update } from '@/core/copy'
import { formatDate } from '@/core/date'
import { formatYuan } from '@/core/money'
import { flag } from '@/core/number'
import type { Allocation, OfSubject, SplitConfig, SplitPeriod, SplitRule, StoredSplit } from '../api/split'
import { CommissionBearer, Delay, Payout, ShareType, SplitDimension } from '../codes'

interface Term {
  beginTime: string
  endTime: string
}

export const feeBearers = [
  { id: 1, name: '各自承担自己所得' },
  { id: 3, name: '公寓承担100%' },
  { id: 2, name: '业主承担100%' },
]
export const shareTypes = [
  { id: ShareType.amount, name: '固定金额' },
  { id: ShareType.percent, name: '百分比' },
]
export const payouts = [
  { id: Payout.atOnce, name: '实时分账' },
  { id: Payout.delayed, name: '延时分账' },
]
export const delays = [
  { id: Delay.afterCheck, name: '核实后打款' },
  { id: Delay.byBill, name: '生成付款账单' },
]
export const dimensions = [
  { id: SplitDimension.byBill, name: '按账单' },
  { id: SplitDimension.byMonth, name: '按月汇总' },
]
/**
 * The ids come from the position, 新签 being 1 and 转租 4. A name put in anywhere but at the end
 * shifts the ids after it, and stored codes would then show as another kind.
 */
export const commissionKinds = ['新签', '续签', '换签', '转租'].map((name, index) => ({ id: index + 1, name }))

export const PAYOUT_TIP =
  '采用实时分账时，当线上收款后，系统自动打款给业主，线下收款以及需要核实后打款给业主可以选择延时分账'
export const DELAYED_FOR_ENTERPRISES = '企业业主暂不支持实时分账，已切换为延时分账'
export const INCOMPLETE = '请完善分账信息!'

/**
 * Only null and undefined give the dash; 0 is shown as a value. Percentages are held in
 * hundredths, so 1250 reads 12.5%.
 */
export const shareText = (type: number, value: number | null | undefined): string =>
  (value ?? null) === null ? '-' : type === ShareType.amount ? formatYuan(value) : `${value! / 100}%`

/**
 * The names come in the order of `commissionKinds`, whatever the order of the codes: [2, 1] gives
 * 新签、续签. Unknown codes are left out.
 */
export const signTypesText = (codes: readonly number[]): string =>
  commissionKinds.flatMap(({ id, name }) => (codes.includes(id) ? name : [])).join('、')

/**
 * Built anew on each call, as are the period and the whole setting, because rules are changed in
 * place and a shared object would carry edits from one to another.
 */
export const newRule = (): SplitRule => ({
  type: ShareType.percent,
  isGain: 0,
  gainType: ShareType.amount,
  divideType: ShareType.percent,
})

export const newPeriod = (): SplitPeriod => ({
  isWholeAllocation: 0,
  costAllocationList: [newRule()],
  isOwnerMoney: 0,
  ownerMoneyDetail: {},
  isApartmentManage: 0,
  apartmentManageDetail: { type: ShareType.percent },
})

export const newSplit = (): SplitConfig => ({
  allocationMode: Payout.atOnce,
  delaySetting: { type: Delay.afterCheck, isCustomize: 0 },
  allocationDimension: SplitDimension.byBill,
  isMultiCycle: 0,
  allocationDetailList: [newPeriod()],
  isApartmentCommission: 0,
  commissionDetail: { type: ShareType.percent, feeBearer: CommissionBearer.owner, signTypeList: [] },
  isApartmentFirst: 0,
  apartmentDetail: {},
  isOwnerExtraHandlingFee: 0,
  handlingFeeBearer: 1,
  airAllocationHandlingFeeBearType: 1,
})

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What is given, and the usual for whatever is missing in it or in the records that it holds. */
const withoutGaps = <Whole extends object>(whole: Whole, given: object): Whole => ({
  ...whole,
  ...Object.fromEntries(
    Object.entries(given)
      .filter(([, value]) => value !== null && value !== undefined)
      .map(([name, value]: [string, unknown]) => {
        // Merging goes deeper only where both sides are plain records. A given array replaces the
        // usual one whole, and a name that has no usual is kept as given.
        const usual = whole[name as keyof Whole]
        return [name, isRecord(usual) && isRecord(value) ? withoutGaps(usual, value) : value]
      }),
  ),
})

/** What a stored period counts with where it doesn't say. */
const storedPeriod = (): SplitPeriod => ({
  ...newPeriod(),
  ownerMoneyDetail: { month: 1 },
  apartmentManageDetail: { type: ShareType.amount },
})

/** The whole setting from what a view tells of it; none without periods. */
export function splitFromView(stored: StoredSplit | undefined): SplitConfig | undefined {
  const { allocationDetail = [], ...rest } = copyOf(stored ?? {})
  // An empty list of rules is passed on as undefined, so that `withoutGaps` drops it and the
  // period keeps the one default rule.
  const allocationDetailList = allocationDetail.map(({ costAllocationList: rules = [], ...period }) =>
    withoutGaps(storedPeriod(), {
      ...period,
      costAllocationList: rules.length ? rules.map(rule => withoutGaps(newRule(), rule)) : undefined,
      beginDate: formatDate(period.beginDate),
      endDate: formatDate(period.endDate),
    }),
  )
  // The number of periods decides `isMultiCycle` only where the stored setting doesn't give it,
  // since `rest` is laid over these defaults.
  const usual = { ...newSplit(), isMultiCycle: flag(allocationDetail.length > 1) }
  return allocationDetail.length ? withoutGaps(usual, { ...rest, allocationDetailList }) : undefined
}

/** The guarantee is as long as its period, unless it was given days of its own. Those stay inside. */
export function movePeriod(period: SplitPeriod, beginDate: string, endDate: string): void {
  const { year, month: mon, day } = lengthOf(beginDate, endDate)
  const guarantee = period.ownerMoneyDetail
  const { beginDate: from = '', endDate: to = '' } = guarantee
  // Has to be read before the period gets its new dates, or the comparison would be with those. A
  // guarantee and a period that both still lack dates count as equal, so a new guarantee takes the
  // period's days.
  const isWhole = from === (period.beginDate ?? '') && to === (period.endDate ?? '')
  update(period, { beginDate, endDate, year, mon, day })
  // A guarantee from 2026-02-01 to 2026-06-30 in a period moved to 2026-03-01 until 2026-12-31
  // becomes 2026-03-01 to 2026-06-30. If the period begins on 2026-07-01 instead, nothing is left
  // of it and it takes the whole period.
  const own = { beginDate: later(from, beginDate), endDate: earlier(to, endDate) }
  update(guarantee, isWhole || own.beginDate > own.endDate ? { beginDate, endDate } : own)
}

/** A single period is as long as the contract. Several keep their days, which `splitProblem` holds against the term. */
export function followTerm(config: SplitConfig, { beginTime, endTime }: Term): void {
  const [period] = config.allocationDetailList
  // As long as either end of the term is empty, the period keeps the days it has.
  if (!config.isMultiCycle && period && beginTime && endTime) movePeriod(period, beginTime, endTime)
}

/** Of several periods, the outer ones that reached to the ends of the term still do. */
export function followEnds({ isMultiCycle, allocationDetailList: periods }: SplitConfig, from: Term, to: Term): void {
  if (!isMultiCycle) return
  const [first, last] = [periods[0]!, periods.at(-1)!]
  const stretch = (period: SplitPeriod, beginDate = '', endDate = '') => {
    // A move that would end a period before it begins is left undone. The period then still
    // reaches outside the new term, and `splitProblem` reports it.
    if (beginDate <= endDate) movePeriod(period, beginDate, endDate)
  }
  // The comparison is with the term before the change, so `from` must hold the old days. A period
  // whose outer end was set to another day stays where it is.
  if (first.beginDate === from.beginTime) stretch(first, to.beginTime, first.endDate)
  if (last.endDate === from.endTime) stretch(last, last.beginDate, to.endTime)
}

export function keepFirstPeriod(config: SplitConfig, term: Term): void {
  // Cleared first, because `followTerm` leaves a setting with several periods alone.
  config.isMultiCycle = 0
  config.allocationDetailList.splice(1)
  followTerm(config, term)
}

/** By the month, a threshold in percent would count as an amount. */
export function dropPercentThresholds({ costAllocationList }: SplitPeriod): void {
  // A cleared threshold makes a rule with `isGain` incomplete for `hasWholeRules` until an amount
  // is entered.
  for (const rule of costAllocationList)
    if (rule.gainType !== ShareType.amount) update(rule, { gainType: ShareType.amount, gainJump: undefined })
}

export function followDimension(config: SplitConfig, term: Term): void {
  // The new dimension must already stand in the config. A change either way leaves one period, so
  // the thresholds of the first are all there is to check.
  keepFirstPeriod(config, term)
  if (config.allocationDimension === SplitDimension.byMonth) dropPercentThresholds(config.allocationDetailList[0]!)
}

/** True when the setting had to be changed, which the user is to be told. */
export function delayForEnterprise(config: SplitConfig, customerType: number): boolean {
  const isBarred = customerType === CustomerType.enterprise && config.allocationMode === Payout.atOnce
  if (isBarred) config.allocationMode = Payout.delayed
  return isBarred
}

/** What names no subject yet gets the usual one; what the company takes first counts as its management fee. */
export function presetSubjects(config: SplitConfig, subjects: readonly FeeSubject[]): void {
  const service = (...names: string[]) =>
    subjects.findLast(({ parentLable, name }) => parentLable === SERVICE_GROUP && names.includes(name))
  function preset(detail: OfSubject, usual: FeeSubject | undefined) {
    // A subject already chosen keeps its id and gets its current name. If the list doesn't have
    // it, the detail stays untouched and doesn't fall back to the usual one.
    const subject = detail.feeSubjectId ? subjects.find(({ id }) => id === detail.feeSubjectId) : usual
    if (subject) update(detail, { feeSubjectId: subject.id, feeSubjectName: subject.name })
  }
  const management = service('管理', '管理费')
  for (const period of config.allocationDetailList) preset(period.apartmentManageDetail, management)
  preset(config.commissionDetail, service('佣金'))
  preset(config.apartmentDetail, management)
}

/**
 * Zero counts as set, which a plain truth test would deny.
 */
const isSet = (value: unknown) => (value ?? '') !== ''

export const hasWholeRules = ({ costAllocationList, isWholeAllocation }: SplitPeriod): boolean =>
  costAllocationList.length > 0 &&
  costAllocationList.every(
    rule =>
      (isWholeAllocation || rule.feeSubjectId) &&
      isSet(rule.value) &&
      (!rule.isGain || (rule.month && isSet(rule.gainJump) && isSet(rule.divideMoney))),
  )

/**
 * The guarantee's amount may be 0, but its month and the management value are tested for truth, so
 * 0 counts as missing there.
 */
export function isWholePeriod(period: SplitPeriod): boolean {
  const { beginDate, endDate, ownerMoneyDetail: guarantee } = period
  return Boolean(
    beginDate &&
    endDate &&
    hasWholeRules(period) &&
    (!period.isOwnerMoney || (isSet(guarantee.amount) && guarantee.month)) &&
    (!period.isApartmentManage || period.apartmentManageDetail.value),
  )
}

/** Why the setting can't be saved; empty when it can. */
export function splitProblem(config: SplitConfig, term: Term, customerType: number): string {
  const { allocationDetailList: periods, apartmentDetail: first, delaySetting: delay } = config
  // Completeness comes first because the checks below rely on at least one period and on dates in
  // all of them.
  const isWhole =
    periods.length > 0 &&
    periods.every(isWholePeriod) &&
    (!config.isApartmentCommission || isSet(config.commissionDetail.value)) &&
    (!config.isApartmentFirst || (isSet(first.amount) && first.validDate && first.feeSubjectId)) &&
    (!config.isOwnerExtraHandlingFee || isSet(config.ownerExtraHandlingFeeRate))
  if (!isWhole) return INCOMPLETE
  // Looking at the last period is enough: the order check below makes the earlier ones end before
  // it begins.
  if (periods.at(-1)!.endDate! > term.endTime) return '分账周期不得超过合同结束日期'
  // After a period that ends on 2026-03-31, the next may begin on 2026-04-01 or later, so gaps
  // pass, but a shared day doesn't. The first may begin after the term does, not before.
  const isOutOfOrder = ({ beginDate = '', endDate = '' }: SplitPeriod, index: number) =>
    beginDate > endDate || (index ? beginDate <= periods[index - 1]!.endDate! : beginDate < term.beginTime)
  if (periods.some(isOutOfOrder)) return '分账周期有误!'
  if (customerType === CustomerType.enterprise && config.allocationMode === Payout.atOnce && !config.allocationWalletId)
    return '请选择收款钱包!'
  // A payment day is asked for only when all three choices that use it are made: delayed payout,
  // by bill, with a day of its own.
  const lacksDay =
    config.allocationMode === Payout.delayed && delay.type === Delay.byBill && delay.isCustomize && !delay.payPattern
  return lacksDay ? '请输入延时分账账单付款日!' : ''
}

/** From when on the company can take its amount first: today, within the term. */
export const earliestValidDate = ({ beginTime, endTime }: Term, today: string): string =>
  earlier(later(today, beginTime), endTime)

export function allocationProblem({
  isWholeAllocation,
  wholeAllocationPercent,
  costAllocation,
}: Omit<Allocation, 'handlingFeeBearType'>): string {
  // A whole percentage of 0 is refused like a missing one, whereas a row's value of 0 passes.
  if (isWholeAllocation) return wholeAllocationPercent ? '' : '请填写分账金额!'
  return costAllocation.every(row => row.feeSubjectId && isSet(row.allocationValue)) ? '' : '请填写完整的分账设置!'
}
