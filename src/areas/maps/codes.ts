import type { CodeOf } from '@/core/codes'

/** What the bubbles of the map stand for; `aroundPlace` are the communities near a station or another chosen place. */
export const MapLayer = { districts: 1, communities: 2, stations: 3, aroundPlace: 4 } as const
export type MapLayer = CodeOf<typeof MapLayer>

/** Why a room can be let now or soon. */
export const Vacancy = { vacant: 1, configuring: 2, endsSoon: 3, expired: 4 } as const
export type Vacancy = CodeOf<typeof Vacancy>

/** What the location search finds; a `place` comes from the map's provider. */
export const LocationType = { community: 1, town: 2, station: 3, place: 4 } as const
export type LocationType = CodeOf<typeof LocationType>

/** What a bubble of the project preview stands for. */
export const ProjectPointType = { district: 1, project: 2 } as const
export type ProjectPointType = CodeOf<typeof ProjectPointType>

/** The map's `isHavePic`; lists send 1 and 0 instead. */
export const MapPictures = { without: 1, with: 2 } as const

/** Which rooms a share shows. */
export const ShareScope = { chosen: 1, mine: 2, all: 3 } as const
export type ShareScope = CodeOf<typeof ShareScope>
/** Whom it is for. */
export const ShareTarget = { tenants: 1, agents: 2 } as const
export type ShareTarget = CodeOf<typeof ShareTarget>

/** The two views of the vacant rooms. */
export const VacancyLayout = { byArea: 1, list: 3 } as const
export type VacancyLayout = CodeOf<typeof VacancyLayout>
