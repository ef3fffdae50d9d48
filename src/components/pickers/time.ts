import type { PickerOption } from 'vant'
import { formatDate, midnightOf, parseDate, dateParts, timeTodate, type DateValue } from '@/core/date'

export interface TimeOptions {
  title?: string
  /** A day, or a day with hour and minute. */
  showType?: 'date' | 'yearToMinute'
  /** Where the wheels stand at first; now when left out. */
  time?: DateValue | null
  /** For what is still to come: the wheels stand at the next full hour then, and not at a minute that is about to pass. */
  ahead?: boolean
  /** The first and last day, "YYYY-MM-DD", and the times on them, "HH:mm:ss". */
  beginDate?: string
  endDate?: string
  beginTime?: string
  endTime?: string
  /** The first time of every day, "HH:mm:ss". */
  dayBegin?: string
  /** The work behind the confirming button. The wheels stay for another try unless it answers true. */
  submit?(time: PickedTime): Promise<boolean>
}

export interface PickedTime {
  year: number
  month: number
  day: number
  hour: number
  minute: number
  /** In milliseconds. */
  time: number
  /** "YYYY-MM-DD" */
  key: string
  /** For showing, to the minute where that was asked. */
  value: string
}

export function toPickedTime(date: Date, showType: TimeOptions['showType']): PickedTime {
  const { weekday: _weekday, ...parts } = dateParts(date)
  return {
    ...parts,
    time: date.getTime(),
    key: formatDate(date),
    value: timeTodate(showType === 'yearToMinute' ? 'Y-m-d H:i' : 'Y-m-d', date),
  }
}

const units: Record<string, string> = { year: '年', month: '月', day: '日', hour: '时', minute: '分' }
export const dateFormatter = (type: string, option: PickerOption): PickerOption => ({
  ...option,
  text: `${option.text}${units[type] ?? ''}`,
})

const yearsFromNow = (years: number) => new Date(midnightOf(dateParts().year + years, 1, 1))

/** The first and last moment that can be chosen. */
export function timeLimits({
  dayBegin = '00:00:00',
  beginDate,
  endDate,
  beginTime = dayBegin,
  endTime = '23:59:59',
}: TimeOptions): { min: Date; max: Date } {
  return {
    min: parseDate(beginDate && `${beginDate} ${beginTime}`) ?? yearsFromNow(-10),
    max: parseDate(endDate && `${endDate} ${endTime}`) ?? yearsFromNow(21),
  }
}
