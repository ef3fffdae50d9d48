import { nextDays } from '@/core/date'
import { ClueStatus } from '../codes'
import type { LeadListQuery } from '../screens'

/** When somebody wants to view, in days from today. */
export const seeSpans: [label: string, first: number, last: number][] = [
  ['今日', 0, 0],
  ['明日', 1, 1],
  ['未来7天', 1, 7],
]

/** The filters that a list opens with. */
export function leadPresets({ status, seeTimeType }: { [Key in keyof LeadListQuery]?: unknown }) {
  const span = seeSpans[Number(seeTimeType) - 1]
  return {
    ...(status ? { status: ClueStatus.open } : {}),
    ...(span && { seeTimeBegin: nextDays(span[1]), seeTimeEnd: nextDays(span[2]) }),
  }
}
