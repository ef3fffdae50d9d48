import { BusinessStatus, RoomStatus } from '../codes'

export type OpeningFilters = { status?: number; bizStatus?: number; isLocked?: 1 }

/** Links from figures and messages ask for more than the room status. */
const codes: Record<number, OpeningFilters> = {
  10: { bizStatus: BusinessStatus.expired },
  11: { bizStatus: BusinessStatus.dueToday },
  12: { bizStatus: BusinessStatus.overdue },
  15: { isLocked: 1 },
  18: { status: RoomStatus.closed },
}

/** The filters that the list opens with. Some links put quotes around an empty status. */
export function openingFilters(status: string | undefined): OpeningFilters {
  const code = Number(status || 0)
  return Number.isNaN(code) || code === 0 ? {} : (codes[code] ?? { status: code })
}
