import { getEndDayOfMonth, getEndDayOfWeek, getStartDayOfMonth, getStartDayOfWeek, nextDays } from '@/core/date'
import type { FilterOption } from './types'

/** Options that many filters offer. Days are worked out whenever the list is asked for, so they stay right in an app that is open for weeks. */

export const all: FilterOption = { label: '全部' }
export const custom: FilterOption = { label: '自定义' }

/** From one day to another, counted from today: -2 is the day before yesterday. */
export const days = (label: string, first: number, last = first): FilterOption => ({
  label,
  value: () => [nextDays(first), nextDays(last)],
})
export const thisWeek = (label = '本周'): FilterOption => ({
  label,
  value: () => [getStartDayOfWeek(), getEndDayOfWeek()],
})
export const thisMonth = (label = '本月'): FilterOption => ({
  label,
  value: () => [getStartDayOfMonth(), getEndDayOfMonth()],
})
