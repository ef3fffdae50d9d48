import { change, get, post, type IdName } from '@/core/endpoint'

/** The gateway may only name a city. */
export interface City extends IdName {
  lat?: number
  lng?: number
  /** 1 when the company works there. */
  isTenantAuth?: number
}

export interface SubwayLine extends IdName {
  stationList: (IdName & { lat: number; lng: number })[]
}

export interface Province {
  name: string
  childList: { name: string }[]
}

export interface NewCommunity {
  name: string
  address: string
  cityId: string
  areaId: string
  townId: string
  lat: number
  lng: number
  /** 2: placed on the map. */
  coordinateSource: number
}

/** The cities that the company works in. */
export const getCityList = get<void, City[]>('/basic/tenant_city/list')
export const getAreaListByCityId = get<{ cityId: string }, IdName[]>('/basic/region/list_area_by_city_id/:cityId')
export const getTownListByAreaId = get<{ areaId: string }, IdName[]>('/basic/region/list_town_by_area_id/:areaId')
export const getSubwayListByCityId = get<{ cityId: string }, SubwayLine[]>(
  '/basic/region/list_subway_by_city_id/:cityId',
)
export const searchCity = get<{ text: string }, IdName[]>('/basic/isc/region/search_city/:text')
export const listCityGroupPy = post<{ keyword: string }, IdName[]>('/basic/isc/list_city_group_py')
/** The platform's city of a name that the map gives. */
export const locationCity = post<{ name: string }, City>('/basic/location_city')
export const listAllProvinceCity = post<void, Province[]>('/basic/list_all_province_city')
export const listProvinceCity = post<void, Province[]>('/app2b/contract_pub/list_province_city')
export const listNationName = post<void, { id: string; name: string }[]>('/basic/list_nation_name')
/** Answers the new community's id. */
export const insertCommunity = change<NewCommunity, string>('/app2b/insert_community')
