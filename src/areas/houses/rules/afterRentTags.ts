import { addMonthsWithinMonth, nextDays } from '@/core/date'

/** What a tenant has announced; a house carries one of them at a time, with the day on which it happens. */
export const afterRentTags = [
  { type: 1, name: '退租', flag: 'isQuitApplyUndone', time: 'quitApplyTime', rule: 'cancelRent' },
  { type: 2, name: '转租', flag: 'isSubletApplyUndone', time: 'subletApplyTime', rule: 'subletRoom' },
  { type: 3, name: '换房', flag: 'isChangeApplyUndone', time: 'changeApplyTime', rule: 'changeRoom' },
  { type: 4, name: '续租', flag: 'isExtendApplyUndone', time: 'extendApplyTime', rule: 'contractAdd' },
] as const

export type AfterRentTagRow = (typeof afterRentTags)[number]

/** What the company asks of such a day. */
export interface TagRule {
  /** 1: a tag needs its day. */
  required?: number
  /** 1 any day, 2 within `value2` days from today, 3 not before `value3` days from today. */
  type?: number
  value2?: string | number
  value3?: string | number
}

export const defaultTagRule: TagRule = { required: 1, type: 1 }

/** The first and last day that may be chosen, as "YYYY-MM-DD"; the other rules leave it open. */
export function tagDays({ type, value2, value3 }: TagRule): { min?: string; max?: string } {
  if (type === 2) return { min: nextDays(0), max: nextDays(Number(value2 ?? 1) - 1) }
  if (type === 3) return { min: nextDays(Number(value3 ?? 0)), max: addMonthsWithinMonth(nextDays(0), 12) }
  return {}
}
