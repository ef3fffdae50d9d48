import { addMonthsWithinMonth, DAY, HOUR, startOfDay } from '../src/core/date'
import type { Store } from './store'

export { DAY, HOUR }

/** Midnight. */
export const today = ({ now }: Pick<Store, 'now'>): number => startOfDay(now())!

export const addDays = (time: number, days: number): number => time + days * DAY

export const addMonths = (time: number, months: number): number => startOfDay(addMonthsWithinMonth(time, months))!

/** A lease lasts through its last day. */
export const lastMinuteOf = (day: number | undefined) => day && day + DAY - 60_000

/** The same records at another moment: what happens there is dated by it. */
export const at = (store: Store, time: number): Store => ({ ...store, now: () => time })
