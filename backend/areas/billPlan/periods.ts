import type { PlanTerms, RentStage, ScatteredPeriod } from '@/areas/billPlan/api'
import { PAID_AT_ONCE, Scattered } from '@/areas/billPlan/codes'
import {
  addDays,
  earlier,
  endOfLength,
  endOfWholeMonths,
  lengthOf,
  lengthUnits,
  monthsOf,
} from '@/areas/billPlan/rules/dates'
import { waivedRent } from '@/areas/billPlan/rules/stages'
import type { Fen } from '@/core/money'
import { fail } from '../../context'

export interface Period {
  begin: string
  end: string
  /** How many months it costs. */
  months: number
}

/** Periods of so many months. They are counted from the first day, so that a short month moves none of the later ones. */
export function splitPeriods(begin: string, end: string, periodMonth: number): Period[] {
  const step = periodMonth === PAID_AT_ONCE ? Infinity : periodMonth
  if (!(step >= 1)) fail('付款方式不正确')
  const periods: Period[] = []
  for (let from = begin, done = 0; from <= end; done += step) {
    const last = step === Infinity ? end : earlier(end, endOfWholeMonths(begin, done + step))
    periods.push({ begin: from, end: last, months: monthsOf(begin, last) - done })
    from = addDays(last, 1)
  }
  return periods
}

export function scatteredRent({ beginTime, endTime }: Pick<ScatteredPeriod, 'beginTime' | 'endTime'>, price: Fen) {
  if (!beginTime || !endTime || beginTime > endTime) fail('零散租期的开始日期不能晚于结束日期')
  const months = monthsOf(beginTime, endTime)
  return { amount: Math.round(price * months), ratio: Number(months.toFixed(4)) }
}

/** The scattered periods that the terms have switched on. */
export function scatteredSides({ zeroRentPeriod, beginTime, endTime, ...terms }: PlanTerms) {
  const side = (setting: number, period?: ScatteredPeriod) =>
    zeroRentPeriod === setting || zeroRentPeriod === Scattered.both
      ? (period ?? fail('请填写零散租期设置!'))
      : undefined
  const before = side(Scattered.before, terms.scatteredInfoBefore)
  const after = side(Scattered.after, terms.scatteredInfoAfter)
  const isOutside = (period?: ScatteredPeriod) => !!period && (period.beginTime < beginTime || period.endTime > endTime)
  if (isOutside(before)) fail('前置零散租期须在合同周期内')
  if (isOutside(after)) fail('后置零散租期须在合同周期内')
  if (before && after && before.endTime >= after.beginTime) fail('前后零散租期不能重叠')
  return { before, after }
}

type StageTerms = Pick<
  PlanTerms,
  'beginTime' | 'endTime' | 'price' | 'periodMonth' | 'freeYear' | 'freeMonth' | 'freeDays'
>

/**
 * Lays the stages end to end from the term's first day. What they leave over becomes further stages of at most a year;
 * where none is given, the first takes the rent-free time.
 */
export function splitStages(terms: StageTerms, given: readonly RentStage[] = []): RentStage[] {
  const { beginTime, endTime, price, periodMonth } = terms
  const free = { freeMonth: 12 * (terms.freeYear ?? 0) + (terms.freeMonth ?? 0), freeDays: terms.freeDays ?? 0 }
  const stages: RentStage[] = []
  for (let begin = beginTime; begin <= endTime;) {
    const own = given[stages.length]
    if (own && !lengthUnits(own)) fail('分阶时长不能为0')
    const end = earlier(endTime, endOfLength(begin, own ?? { year: 1, month: 0, day: 0 }))
    const stage = { price, periodMonth, ...(stages.length || own ? { freeMonth: 0, freeDays: 0 } : free), ...own }
    const periodNum = splitPeriods(begin, end, stage.periodMonth).length
    const periodNumValue = Math.min(own?.periodNumValue ?? 1, periodNum)
    stages.push({ ...stage, beginTime: begin, endTime: end, ...lengthOf(begin, end), periodNum, periodNumValue })
    begin = addDays(end, 1)
  }
  return stages
}

/** Stages that were laid out on the phone, with what their rent-free time waives worked out here. */
export const withCheckedWaivers = (stages: readonly RentStage[], thirtyDays = false): RentStage[] =>
  stages.map(stage => ({ ...stage, exemptMoney: waivedRent({ freeMonth: 0, freeDays: 0, ...stage }, thirtyDays) }))
