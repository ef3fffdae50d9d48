import { getEndDayOfWeek, getStartDayOfWeek, nextDays } from '@/core/date'
import { ApplyStatus } from '../codes'

/** What the list of bookings to move in opens with. `type`: 1 those that wait; the passed ones of 2 today, 3 tomorrow, 4 this week. */
export function openingArrivals({ status, type }: { status?: string; type?: string }) {
  const bookedFor: Record<string, string[]> = {
    2: [nextDays(0), nextDays(0)],
    3: [nextDays(1), nextDays(1)],
    4: [getStartDayOfWeek(), getEndDayOfWeek()],
  }
  const [preBeginTime, preEndTime] = bookedFor[type ?? ''] ?? []
  return { status: type ? (type === '1' ? ApplyStatus.waiting : ApplyStatus.passed) : status, preBeginTime, preEndTime }
}
