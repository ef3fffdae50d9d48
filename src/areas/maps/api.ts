import { post, type Envelope, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import { MapLayer, type LocationType, type ProjectPointType } from './codes'
import type { HouseCriteria, HouseRow } from '@/areas/houses/api/board'

/** The houses that can be had now, narrowed and placed. Without a centre the whole city is asked for. */
export interface MapQuery extends HouseCriteria {
  cityId: string
  cityName?: string
  layerLevel?: MapLayer
  lat?: number | '' | null
  lng?: number | '' | null
  lineId?: string
  /** Also counts what will be free within so many days. */
  fewDays?: number | '' | null
  /** From 1, the best, to 5. */
  decorationType?: number | '' | null
}

export interface MapPoint extends IdName {
  count: number
  lat: number
  lng: number
  areaName: string
}

export interface CommunityHouses {
  count: number
  communityName: string
  houseMapListDTOIPage: Page<HouseRow>
}

/** The back end doesn't know the position of every place. */
export type MapPlace = IdName & { lat?: number; lng?: number }
export type ChosenLocation = MapPlace & { type: LocationType }

export const getDistribution = post<MapQuery, MapPoint[]>('/app2b/house_map/get_distribution', {
  always: { communityId: '', current: 1, size: 10 },
})
export const listCommunityHouses = post<PageQuery & MapQuery & { communityId: string }, CommunityHouses>(
  '/app2b/house_map/list_house',
  { always: { lat: '', lng: '', areaId: '', layerLevel: MapLayer.communities } },
)
export const getLocations = post<
  { cityId: string; fuzzyKeyword: string },
  { communityList: MapPlace[]; townList: MapPlace[]; subwayStationList: MapPlace[] }
>('/app2b/house_map/get_locations')

// Centralized projects on the map

/** `count` is the number of projects, `houseCount` that of their rooms. */
export interface ProjectPoint extends MapPoint {
  type: ProjectPointType
  houseCount?: number
  /** Of a project, in percent. */
  rentRate?: number
}

export const getProjectDistribution = post<
  Pick<MapQuery, 'cityId' | 'cityName' | 'layerLevel' | 'lat' | 'lng' | 'areaId'>,
  ProjectPoint[]
>('/app2b/house_stat_map/get_distribution', { always: { communityId: '' } })
/** All projects of a city. Only its districts tell of them. */
export async function getProjectTotals(
  city: Pick<MapQuery, 'cityId' | 'cityName'>,
): Promise<Envelope<{ count: number; houseCount: number }>> {
  const whole = { layerLevel: MapLayer.districts, lat: '', lng: '', areaId: '' } as const
  const { data: districts = [], ...reply } = await getProjectDistribution({ ...city, ...whole })
  const sumOf = (name: 'count' | 'houseCount') => districts.reduce((sum, district) => sum + (district[name] ?? 0), 0)
  return { ...reply, data: { count: sumOf('count'), houseCount: sumOf('houseCount') } }
}

// Rooms that can be let now or soon

export interface VacancyQuery extends HouseCriteria {
  /** One `Vacancy` or several. */
  statusList?: number | number[] | '' | null
  /** The company's warning levels. */
  forewarningVacantDay?: { vacantDayMin: number; vacantDayMax: number }[]
  fewDays?: number | '' | null
  /** Quick choice of the list view; the other view sends it as `houseTypeList`. */
  externalHouseTypeList?: readonly number[]
  /** The house types that are chosen among the further filters. */
  houseType?: number[]
}

export interface VacancyGroup {
  /** The community, or the project of centralized rooms. */
  groupId: string
  groupName: string
  areaName: string
  typeGroupList: {
    buildingUnitName: string
    houseRoomList: HouseRow[]
    floorGroupList: { floorName: string; roomNum: number; houseRoomList: HouseRow[] }[]
  }[]
}

export const listVacantHouseQuick = post<PageQuery & VacancyQuery & { sort?: string; order?: string }, Page<HouseRow>>(
  '/app2b/house_map/list_vacant_house_quick',
)
export const diagramVacantHouseQuick = post<PageQuery & VacancyQuery, Page<VacancyGroup>>(
  '/app2b/house_map/diagram_vacant_house_quick',
  { always: { roomLevelList: [] } },
)
