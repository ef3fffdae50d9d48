import { addDays, later } from '@/areas/billPlan/rules/dates'
import { addMonthsWithinMonth } from '@/core/date'
import { DayOption } from '../codes'

// Days are "YYYY-MM-DD", so that they compare as texts.

export interface DaySettings {
  selectedList?: readonly (number | string)[]
  canBeforeCurrent?: number | string | null
  canLaterCurrent?: number | string | null
}

export interface DayWindow {
  min: string
  max: string
}

/** The days on which a quit may be dated. `applied`: the day that the tenant has asked for. */
export function quitDateWindow(
  { selectedList = Object.values(DayOption), canBeforeCurrent, canLaterCurrent }: DaySettings,
  { today, begin, applied }: { today: string; begin: string; applied?: string },
): DayWindow {
  const has = (option: number) => selectedList.map(Number).includes(option)
  const away = (days: DaySettings['canLaterCurrent'], sign: number) =>
    (days ?? '') !== '' && addDays(today, sign * Number(days))
  const sorted = (...days: (string | false | undefined)[]) => days.flatMap(day => day || []).sort()
  const first = `${today.slice(0, 8)}01`
  const earliest = sorted(
    !has(DayOption.beforeApplied) && applied,
    !has(DayOption.beforeMonth) && first,
    has(DayOption.daysBefore) && away(canBeforeCurrent, -1),
    begin,
  )
  const latest = sorted(
    !has(DayOption.afterApplied) && applied,
    !has(DayOption.afterMonth) && addDays(addMonthsWithinMonth(first, 1), -1),
    has(DayOption.daysAfter) && away(canLaterCurrent, 1),
  )
  const min = earliest.at(-1)!
  // Who leaves before the term has begun does so on its first day, also where that lies beyond the last one allowed.
  return { min, max: later(min, latest[0] ?? addMonthsWithinMonth(today, 20 * 12)) }
}

export const isInWindow = (day: string, { min, max }: DayWindow): boolean => min <= day && day <= max
