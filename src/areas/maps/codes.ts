import type { CodeOf } from '@/core/codes'

/** What the bubbles of the map stand for; `aroundPlace` are the communities near a station or another chosen place. */
export const MapLayer = { districts: 1, communities: 2, stations: 3, aroundPlace: 4 } as const
export type MapLayer = CodeOf<typeof MapLayer>

/** Why a room can be let now or soon. */
export const Vacancy = { vacant: 1, configuring: 2, endsSoon: 3, expired: 4 } as const
export type Vacancy = CodeOf<typeof Vacancy>
