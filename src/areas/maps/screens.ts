import type { NewCommunity } from '@/core/api/regions'
import type { AliasTable, Plain } from '@/core/navigation'
import type { ChosenLocation } from './api'

/** A community that the user has just added to the platform. */
export type AddedCommunity = NewCommunity & { id: string }

export const aliases = {
  'pages/houseSubcontract/houseMap/index': { route: 'pages/houseSubcontract/houseMap/indexs', query: { inWeb: 1 } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    /** `inWeb`: not the phones' own map. It writes names in brief, and asks for a location that was refused. */
    'pages/houseSubcontract/houseMap/indexs': { query: { inWeb?: 1 } }
    'pages/houseSubcontract/houseMap/search': { query: { cityId: string; cityName: string }; result: ChosenLocation }
    'pages/houseSubcontract/houseMap/list': Plain
    'pages/houseSubcontract/communityMap': { query: { cityId: string; name?: string }; result: AddedCommunity }
    'pages/projectPreview/index': Plain
  }
  interface Aliases {
    maps: typeof aliases
  }
}
