/** What a link to the list of houses names; all of it text. */
export interface HouseListQuery {
  /** 3: centralized projects. */
  houseType?: string
  /** A room status, or one of the codes below. */
  status?: string
  /** 1 rooms by community, 2 by house, 3 list. */
  pageType?: string
  buildingProjectId?: string
}

export type OpeningFilters = { status?: number; bizStatus?: number; isLocked?: 1 }

/** Links from figures and messages ask for more than the room status. */
const codes: Record<number, OpeningFilters> = {
  10: { bizStatus: 5 },
  11: { bizStatus: 6 },
  12: { bizStatus: 7 },
  15: { isLocked: 1 },
  18: { status: 8 },
}

/** The filters that the list opens with. Some links put quotes around an empty status. */
export function openingFilters(status: string | undefined): OpeningFilters {
  const code = Number(status || 0)
  return Number.isNaN(code) || code === 0 ? {} : (codes[code] ?? { status: code })
}
