import { formatDate, midnightOf, parseDate, dateParts, type DateValue } from '@/core/date'
import type { FieldSetting } from '@/core/fieldConfig'

export interface VisitSlot {
  /** The first and the last hour. */
  minValue: number | string
  maxValue: number | string
  /** 1: no more than `upperLimit` visits are booked into it on one day. */
  restriction?: number
  upperLimit?: number
}

export const VisitWindow = { any: 1, withinDays: 2, afterDays: 3 } as const

export interface VisitDateSetting extends FieldSetting {
  /** A `VisitWindow`; `value2` and `value3` are the days of the second and the third. */
  type?: number
  value2?: number | string
  value3?: number | string
  /** The weekdays that can be booked, Monday 1 to Sunday 7. */
  reservationPeriod?: (number | string)[]
}

export const usualSlots: VisitSlot[] = [
  { minValue: 9, maxValue: 13, restriction: 0 },
  { minValue: 13, maxValue: 18, restriction: 0 },
  { minValue: 18, maxValue: 22, restriction: 0 },
]

/** An hour as requests carry it: one digit becomes a text with a leading zero. */
export const wireHour = (hour: number | string) => (Number(hour) <= 9 ? `0${Number(hour)}` : hour)

export const slotText = (begin: number | string = '', end: number | string = ''): string =>
  end === '' ? '' : `${wireHour(begin)}:00 - ${wireHour(end)}:00`

/** The first and the last day that can be booked. */
export function visitWindow(
  { type, value2, value3 }: VisitDateSetting,
  today: DateValue,
): { start?: string; end?: string } {
  const { year, month, day } = dateParts(parseDate(today))
  const later = (years: number, days = 0) => formatDate(midnightOf(year + years, month, day + days))
  switch (Number(type)) {
    case VisitWindow.any:
      return { start: later(-10), end: later(20) }
    case VisitWindow.withinDays:
      return { start: later(0), end: later(0, Math.max(Number(value2) - 1, 0)) }
    case VisitWindow.afterDays:
      return { start: later(0, Number(value3)), end: later(20) }
    default:
      return {}
  }
}

export const isVisitDay = ({ reservationPeriod }: VisitDateSetting, day: DateValue): boolean =>
  !reservationPeriod?.length || reservationPeriod.map(Number).includes(dateParts(parseDate(day)).weekday)
