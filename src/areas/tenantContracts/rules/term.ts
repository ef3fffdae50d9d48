import type { Stamp } from '@/core/endpoint'
import type { RentFree } from '@/areas/billPlan/api'
import { addDays, earlier, endOfWholeMonths, later, lengthUnits, type Length } from '@/areas/billPlan/rules/dates'
import { formatDate } from '@/core/date'
import type { FormVariant } from './variant'

export interface Term extends RentFree {
  beginTime: string
  endTime: string
  predictBeginTime?: string
  predictEndTime?: string
}

/** Which first days the company allows. */
export interface BeginRules {
  periods?: number[]
  beforeDays?: number | string | null
  afterDays?: number | string | null
}

const BeginRule = { notAfterToday: 1, notTooEarly: 2, notBeforeToday: 3, notTooLate: 4 }

/** How far the contract with the owner lets a tenant's reach, as the back end tells it. */
export interface OwnerTimeLimit {
  beginTime: Stamp
  endTime: Stamp
  /** 0: no check-in may outlast it. */
  isAllowExceed?: number
  isEarlyBegin: 0 | 1
  earlyBeginDate?: Stamp
  earlyBeginDay?: number
  isLateEnd: 0 | 1
  lateEndDate?: Stamp
  lateEndDay?: number
}

export interface TermLimits {
  begin?: string
  end?: string
  earlyBeginDay?: number
  lateEndDay?: number
}

export const NO_RENT_FREE: RentFree = { freeYear: 0, freeMonth: 0, freeDays: 0 }

export const limitsOf = (
  reply: OwnerTimeLimit | undefined,
  { endsWithOwner }: Pick<FormVariant, 'endsWithOwner'> = {},
): TermLimits => ({
  ...(reply?.isEarlyBegin === 1 && { begin: formatDate(reply.earlyBeginDate), earlyBeginDay: reply.earlyBeginDay }),
  ...(reply?.isLateEnd === 1 &&
    (endsWithOwner
      ? { end: formatDate(reply.endTime) }
      : { end: formatDate(reply.lateEndDate), lateEndDay: reply.lateEndDay })),
})

/** The number 0 says that no days are set; the text "0" sets none. */
const daysOf = ({ periods = [] }: BeginRules, rule: number, days: BeginRules['beforeDays']) =>
  periods.includes(rule) && days ? Number(days) : undefined

/** Why the contract can't begin on that day; empty when it can. */
export function checkBegin(date: string, rules: BeginRules, today: string): string {
  const [first] = rules.periods ?? []
  const before = daysOf(rules, BeginRule.notTooEarly, rules.beforeDays)
  const after = daysOf(rules, BeginRule.notTooLate, rules.afterDays)
  if (first === BeginRule.notAfterToday && date > today) return '开始日期仅可早于当前操作日所有日期'
  if (first === BeginRule.notBeforeToday && date < today) return '开始日期仅可晚于当前操作日所有日期'
  if (before !== undefined && date < addDays(today, -before)) return `开始日期不可早于当前日期${before}天`
  return after !== undefined && date > addDays(today, after) ? `开始日期不晚于当前日期${after}天` : ''
}

export function earliestBegin(rules: BeginRules, today: string, limits: TermLimits = {}): string | undefined {
  if (rules.periods?.[0] === BeginRule.notBeforeToday) return today
  const before = daysOf(rules, BeginRule.notTooEarly, rules.beforeDays)
  return before === undefined ? limits.begin : addDays(today, -before)
}

export function latestBegin(rules: BeginRules, today: string): string | undefined {
  if (rules.periods?.[0] === BeginRule.notAfterToday) return today
  const after = daysOf(rules, BeginRule.notTooLate, rules.afterDays)
  return after === undefined ? undefined : addDays(today, after)
}

/** What a proposed first day gives way to. */
export const allowedBegin = (date: string, rules: BeginRules, today: string): string =>
  earlier(later(date, earliestBegin(rules, today)), latestBegin(rules, today))

/** In months. */
export const quickTerms: readonly number[] = [1, 3, 6, 12]

/** The quick term that has exactly this length. */
export const quickTermOf = ({ year, month, day }: Length): number | undefined =>
  day ? undefined : quickTerms.find(months => months === 12 * year + month)

const beginning = (beginTime: string) => ({ beginTime, predictBeginTime: beginTime })
const ending = (endTime: string) => ({ endTime, predictEndTime: endTime })
/** The owner's contract may be over by the first day: then there is no last one. */
const endingFrom = (begin: string, end: string) => ending(end < begin ? '' : end)

export function pickBegin(
  term: Term,
  picked: string,
  quickMonth: number | undefined,
  limits: TermLimits,
  { keepsEnd }: Pick<FormVariant, 'keepsEnd'> = {},
): Partial<Term> {
  const begin = later(picked, limits.begin)
  if (begin === term.beginTime) return { beginTime: begin }
  const moves = quickMonth && !(keepsEnd && term.endTime)
  const end = moves ? earlier(endOfWholeMonths(begin, quickMonth), limits.end) : term.endTime
  return { ...beginning(begin), ...endingFrom(begin, end), ...NO_RENT_FREE }
}

export function pickEnd(term: Term, picked: string, limits: TermLimits): Partial<Term> {
  const end = earlier(picked, limits.end)
  if (end === term.endTime) return { endTime: end }
  return { ...endingFrom(term.beginTime, end), ...(end === picked && NO_RENT_FREE) }
}

export function pickQuick(term: Term, months: number, limits: TermLimits): Partial<Term> {
  const end = earlier(endOfWholeMonths(term.beginTime, months), limits.end)
  return { ...beginning(term.beginTime), ...endingFrom(term.beginTime, end), ...(end !== term.endTime && NO_RENT_FREE) }
}

const inDays = (days: number | undefined) => (days ? `${days}天` : '')
export const lateEndText = ({ lateEndDay }: TermLimits) =>
  `租客合同结束时间不得晚于业主合同结束时间${inDays(lateEndDay)}`
const earlyBeginText = ({ earlyBeginDay }: TermLimits) =>
  `租客合同开始时间不得早于业主合同开始时间${inDays(earlyBeginDay)}`

/** Brings a term that was there before the house within its limits; without a notice nothing has moved. */
export function applyOwnerLimits(
  term: Pick<Term, 'beginTime' | 'endTime'>,
  limits: TermLimits,
): { patch: Partial<Term>; notice: string } {
  const end = term.endTime && earlier(term.endTime, limits.end)
  const begin = term.beginTime && later(term.beginTime, limits.begin)
  const [isLate, isEarly] = [end !== term.endTime, begin !== term.beginTime]
  return {
    patch: { ...(isLate && ending(end)), ...(isEarly && beginning(begin)) },
    notice: isEarly ? earlyBeginText(limits) : isLate ? lateEndText(limits) : '',
  }
}

/** For a rent-free time within a term of that length. */
export const checkRentFree = (free: Length, term: Length): string =>
  lengthUnits(free) > lengthUnits(term) ? '免租期不能超过合同周期' : ''

export const checkPredictedBegin = (date: string, beginTime: string): string =>
  date > addDays(beginTime, -31) ? '' : '开始时间不能小于31天'
