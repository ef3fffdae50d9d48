import type { MapLayer } from './codes'
import { apiPost, type Page, type PageQuery } from '@/core/request'
import type { IdName } from '@/core/api/common'
import type { HouseCriteria, HouseRow } from '@/areas/houses/api/board'

/** The houses that can be had now, narrowed and placed. Without a centre the whole city is asked for. */
export interface MapQuery extends HouseCriteria {
  cityId: string
  layerLevel?: MapLayer
  lat?: number | '' | null
  lng?: number | '' | null
  lineId?: string
  /** Also counts what will be free within so many days. */
  fewDays?: number | '' | null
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

export type MapPlace = IdName & { lat: number; lng: number }

export const getDistribution = (query: MapQuery) => apiPost<MapPoint[]>('/app2b/house_map/get_distribution', query)
export const listCommunityHouses = (query: PageQuery & MapQuery & { communityId: string }) =>
  apiPost<CommunityHouses>('/app2b/house_map/list_house', query)
export const getLocations = (query: { cityId: string; fuzzyKeyword: string }) =>
  apiPost<{ communityList: MapPlace[]; townList: MapPlace[]; subwayStationList: MapPlace[] }>(
    '/app2b/house_map/get_locations',
    query,
  )
/** How many houses of each kind the map shows in a city. */
export const houseStatMap = (query: MapQuery) =>
  apiPost<{ total: number; wholeTotal: number; shareTotal: number; centralizedTotal: number }>(
    '/app2b/house_map/house_stat_map',
    query,
  )

// Rooms that can be let now or soon

export interface VacancyQuery extends HouseCriteria {
  /** One `Vacancy` or several. */
  statusList?: number | number[] | '' | null
  /** The company's warning levels. */
  forewarningVacantDay?: { vacantDayMin: number; vacantDayMax: number }[]
  fewDays?: number | '' | null
  /** Quick choice of the list view; the other view sends it as `houseTypeList`. */
  externalHouseTypeList?: number[]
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

export interface VacancyFigures {
  total: number
  vacantTotal: number
  dispositionTotal: number
  expireSoonTotal: number
  expiredTotal: number
}

export const listVacantHouseQuick = (query: PageQuery & VacancyQuery & { sort?: string; order?: string }) =>
  apiPost<Page<HouseRow>>('/app2b/house_map/list_vacant_house_quick', query)
export const diagramVacantHouseQuick = (query: PageQuery & VacancyQuery) =>
  apiPost<Page<VacancyGroup>>('/app2b/house_map/diagram_vacant_house_quick', query)
export const statVacantHouseQuick = (query: VacancyQuery) =>
  apiPost<VacancyFigures>('/app2b/house_map/stat_vacant_house_quick', query)
