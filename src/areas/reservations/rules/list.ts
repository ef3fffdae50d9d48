import {
  beforeMonths,
  formatDate,
  getEndDayOfMonth,
  getEndDayOfWeek,
  getNowDay,
  getStartDayOfMonth,
  getStartDayOfWeek,
  beforeDays,
  dateParts,
} from '@/core/date'

/** How figures elsewhere open the list. */
export type BookListQuery = {
  bookStatus?: number
  /** When it was submitted: 1 today, 2 this week, 3 this month. */
  submitType?: number
  isPractical?: number
  /** When the deposit came: 1 last month, 2 this month, 3 today. */
  practicalTime?: number
  /** With it, `timeType` says when the deposit came. */
  sourceCode?: string
  timeType?: 'today' | 'thisMonth'
  beginTime?: string
  endTime?: string
}

type Range = (string | undefined)[] | undefined

export function openingCriteria(query: Partial<Record<keyof BookListQuery, string>>) {
  const { bookStatus, isPractical, sourceCode, timeType, beginTime, endTime } = query
  const today = [getNowDay(), getNowDay()]
  const month = [getStartDayOfMonth(), getEndDayOfMonth()]
  const lastMonth = [formatDate(beforeMonths(getStartDayOfMonth(), 1)), beforeDays(dateParts().day)]
  const submitted: Range = [undefined, today, [getStartDayOfWeek(), getEndDayOfWeek()], month][Number(query.submitType)]
  const ofSource: Range =
    sourceCode && timeType ? { today: [beginTime, endTime], thisMonth: month }[timeType] : undefined
  const received: Range = ofSource ?? [undefined, lastMonth, month, today][Number(query.practicalTime)]
  return {
    bookStatus,
    isPractical,
    ...(submitted && { createTimeBegin: submitted[0], createTimeEnd: submitted[1] }),
    ...(received && { practicalTimeBegin: received[0], practicalTimeEnd: received[1] }),
  }
}
