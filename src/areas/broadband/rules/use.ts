/*
 * Writes a period of use as one line, adding its length only when both dates exist.
 */
import { lengthOf } from '@/areas/billPlan/rules/dates'
import { formatDate, formatDay } from '@/core/date'
import type { BroadbandRow } from '../api'

/** "2024.01.15 ~ 2024.03.20（2月6天）", both days counted. */
export function periodOfUse({
  beginUseTime: begin,
  overdueTime: end,
}: Pick<BroadbandRow, 'beginUseTime' | 'overdueTime'>): string {
  const period = `${formatDay(begin) || '-'}${end ? ` ~ ${formatDay(end)}` : ''}`
  if (!begin || !end) return period
  const { year, month, day } = lengthOf(formatDate(begin), formatDate(end))
  // Zero parts drop out: 0, 2 and 6 give 2月6天, while three zeros fall back to 0天.
  return `${period}（${[year && `${year}年`, month && `${month}月`, day && `${day}天`].filter(Boolean).join('') || '0天'}）`
}
