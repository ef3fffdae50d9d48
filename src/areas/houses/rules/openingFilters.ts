import { BusinessStatus, RoomStatus } from '../codes'

export type OpeningFilters = { status?: number; bizStatus?: number; isLocked?: 1 }

/** Links from figures and messages ask for more than the room status. */
export const HouseLink = { expired: 10, dueToday: 11, overdue: 12, locked: 15, closed: 18 } as const

const codes: Record<number, OpeningFilters> = {
  [HouseLink.expired]: { bizStatus: BusinessStatus.expired },
  [HouseLink.dueToday]: { bizStatus: BusinessStatus.dueToday },
  [HouseLink.overdue]: { bizStatus: BusinessStatus.overdue },
  [HouseLink.locked]: { isLocked: 1 },
  [HouseLink.closed]: { status: RoomStatus.closed },
}

/** The filters that the list opens with. Some links put quotes around an empty status. */
export function openingFilters(status: string | undefined): OpeningFilters {
  const code = Number(status || 0)
  return Number.isNaN(code) || code === 0 ? {} : (codes[code] ?? { status: code })
}

const narrowings = ['isHasBook', 'vacantDaysBegin', 'vacantDaysEnd'] as const

/** All that a route's query chooses. */
export const openingCriteria = (query: Partial<Record<'status' | (typeof narrowings)[number], string>>) => ({
  ...openingFilters(query.status),
  ...Object.fromEntries(narrowings.flatMap(name => (query[name] ? [[name, Number(query[name])] as const] : []))),
})
