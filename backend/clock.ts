import { addMonthsWithinMonth, parseDate } from '../src/core/date'
import type { Store } from './store'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

/** Local midnight. */
export function today({ now }: Pick<Store, 'now'>): number {
  return new Date(now()).setHours(0, 0, 0, 0)
}

/** By the calendar, so that a change of the clocks moves nothing. */
export function addDays(time: number, days: number): number {
  const date = new Date(time)
  return date.setDate(date.getDate() + days)
}

export const addMonths = (time: number, months: number): number =>
  parseDate(addMonthsWithinMonth(time, months))!.getTime()

/** The same records at another moment: what happens there is dated by it. */
export const at = (store: Store, time: number): Store => ({ ...store, now: () => time })
