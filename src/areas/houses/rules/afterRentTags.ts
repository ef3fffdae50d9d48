import { TagType } from '../codes'
import { addMonthsWithinMonth, nextDays } from '@/core/date'

/** What a tenant has announced; a house carries one of them at a time, with the day on which it happens. */
export const afterRentTags = [
  { type: TagType.quit, name: '退租', flag: 'isQuitApplyUndone', time: 'quitApplyTime', rule: 'cancelRent' },
  { type: TagType.sublet, name: '转租', flag: 'isSubletApplyUndone', time: 'subletApplyTime', rule: 'subletRoom' },
  { type: TagType.roomChange, name: '换房', flag: 'isChangeApplyUndone', time: 'changeApplyTime', rule: 'changeRoom' },
  { type: TagType.extension, name: '续租', flag: 'isExtendApplyUndone', time: 'extendApplyTime', rule: 'contractAdd' },
] as const

export type AfterRentTagRow = (typeof afterRentTags)[number]

/** Which days may be chosen: any, those within `value2` days from today, or none before `value3` days from today. */
const DayLimit = { none: 1, within: 2, notBefore: 3 } as const

/** What the company asks of such a day. */
export interface TagRule {
  /** 1: a tag needs its day. */
  required?: number
  /** A `DayLimit`. */
  type?: number
  value2?: string | number
  value3?: string | number
}

export const defaultTagRule: TagRule = { required: 1, type: DayLimit.none }

/** The first and last day that may be chosen, as "YYYY-MM-DD"; the other rules leave it open. */
export function tagDays({ type, value2, value3 }: TagRule): { min?: string; max?: string } {
  if (type === DayLimit.within) return { min: nextDays(0), max: nextDays(Number(value2 || 1) - 1) }
  if (type !== DayLimit.notBefore) return {}
  const min = nextDays(Number(value3 ?? 0))
  return { min, max: addMonthsWithinMonth(min, 12) }
}
