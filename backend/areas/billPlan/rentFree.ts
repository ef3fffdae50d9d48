import type { PlanTerms } from '@/areas/billPlan/api'
import { FreePosition } from '@/areas/billPlan/codes'
import { addDays, earlier, endOfLength, endWithout, freeLength, later, lengthUnits } from '@/areas/billPlan/rules/dates'
import { daysBetween } from '@/core/date'
import { splitPeriods } from './periods'

type Span = [begin: string, end: string]
type Terms = Pick<PlanTerms, 'beginTime' | 'endTime' | 'freePeriodPosition' | 'customizeInfoList'> & Partial<PlanTerms>

/** When no rent is charged. */
export function rentFreeSpans(terms: Terms): Span[] {
  const { beginTime, endTime, customizeInfoList: stages = [], freePeriodPosition = FreePosition.inside } = terms
  if (!stages.length) {
    const free = freeLength(terms)
    if (!lengthUnits(free)) return []
    if (freePeriodPosition === FreePosition.inside) return [[beginTime, endOfLength(beginTime, free)]]
    return [[addDays(endWithout(endTime, free), 1), endTime]]
  }
  return stages.flatMap((stage): Span[] => {
    const free = freeLength(stage)
    if (stage.cycleFree) return [[stage.beginTime, stage.endTime]]
    if (!lengthUnits(free)) return []
    if (stage.periodBeginTime) return [[stage.periodBeginTime, stage.periodEndTime ?? stage.endTime]]
    const periods = splitPeriods(stage.beginTime, stage.endTime, stage.periodMonth)
    const begin = (periods[(stage.periodNumValue ?? 1) - 1] ?? periods[0]!).begin
    return [[begin, endOfLength(begin, free)]]
  })
}

/** How many of the days from `begin` to `end` lie in the spans. */
export const daysWithin = (spans: readonly Span[], begin: string, end: string): number =>
  spans.reduce((sum, [from, to]) => sum + Math.max(daysBetween(later(begin, from), earlier(end, to)) + 1, 0), 0)
