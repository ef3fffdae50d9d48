import {
  getDistribution,
  getLocations,
  houseStatMap,
  listCommunityHouses,
  type MapPlace,
  type MapPoint,
  type MapQuery,
} from '@/areas/maps/api'
import { MapLayer } from '@/areas/maps/codes'
import { HouseType } from '@/areas/houses/codes'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { subwayLines } from '../../core/stations'
import { groupBy, pageOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { matcher } from '../houses/criteria'
import type { Community, Room } from '../houses/model'
import { communityOf, isCentralized } from '../houses/rooms'
import { isFreeWithin, offeredRooms } from './vacancies'

interface Position {
  lat: number
  lng: number
}

/** What a circle on the map takes in, and how far people walk to a station, in kilometres. */
const AROUND = 3
const WALK = 1.2

function distance(one: Position, other: Position): number {
  const degree = 111.2
  const shrink = Math.cos((one.lat * Math.PI) / 180)
  return Math.hypot((one.lat - other.lat) * degree, (one.lng - other.lng) * degree * shrink)
}

const average = (values: number[]) => Number((values.reduce((sum, value) => sum + value, 0) / values.length).toFixed(6))
const middle = (places: Position[]): Position => ({
  lat: average(places.map(({ lat }) => lat)),
  lng: average(places.map(({ lng }) => lng)),
})

const HAS_PICTURE = 2

/** The rooms of the city that can be had; every count of the map is a count of these. */
function select(context: Context, query: MapQuery, isEverywhere = false): Room[] {
  const { store } = context
  const { layerLevel: _layer, lat: _lat, lng: _lng, lineId: _line, fewDays, isHavePic, ...criteria } = query
  const isWanted = matcher(store, {
    ...criteria,
    ...(isHavePic && { isHavePic: Number(isHavePic) === HAS_PICTURE ? 1 : 0 }),
  })
  return offeredRooms(context).filter(
    room => isWanted(room) && (isEverywhere || isFreeWithin(store, room, { fewDays })),
  )
}

const communitiesOf = (store: Store, rooms: Room[]): Community[] =>
  groupBy(rooms, ({ home }) => home.communityId).map(([room]) => communityOf(store, room!.home))

function stationsOf(store: Store, cityId: string) {
  const city = store.houses.communities.all().find(community => community.cityId === cityId)
  return city ? subwayLines(cityId, city.cityName) : []
}

function distribution(context: Context, query: MapQuery): MapPoint[] {
  const { store } = context
  const free = select(context, query)
  const countIn = (isInside: (community: Community) => boolean) =>
    free.filter(({ home }) => isInside(communityOf(store, home))).length
  // Places without an empty room are shown as well, where the company has houses.
  const communities = communitiesOf(
    store,
    select(context, { cityId: query.cityId, areaId: query.areaId, townId: query.townId }, true),
  )

  if (Number(query.layerLevel) === MapLayer.districts) {
    const areas = new Map(communities.map(({ areaId, areaName }) => [areaId, areaName]))
    return [...areas].map(([id, name]) => ({
      id,
      name,
      areaName: name,
      count: countIn(community => community.areaId === id),
      ...middle(communities.filter(({ areaId }) => areaId === id)),
    }))
  }
  if (Number(query.layerLevel) === MapLayer.stations) {
    const line = stationsOf(store, query.cityId).find(({ id }) => id === query.lineId)
    return (line?.stationList ?? []).map(station => ({
      ...station,
      areaName: '',
      count: countIn(community => distance(community, station) <= WALK),
    }))
  }
  const centre = query.lat && query.lng ? { lat: Number(query.lat), lng: Number(query.lng) } : undefined
  return communities
    .filter(community => !centre || distance(community, centre) <= AROUND)
    .map(({ id, name, areaName, lat, lng }) => ({
      id,
      name,
      areaName,
      lat,
      lng,
      count: countIn(community => community.id === id),
    }))
}

const toPlace = ({ id, name, lat, lng }: MapPlace): MapPlace => ({ id, name, lat, lng })

export const mapHandlers = [
  answer(getDistribution, (query, context) => distribution(context, query)),

  answer(listCommunityHouses, (query, context) => {
    const { name } = context.store.houses.communities.get(query.communityId) ?? fail('小区不存在')
    const rooms = select(context, query)
    return {
      count: rooms.length,
      communityName: name,
      houseMapListDTOIPage: pageOf(rooms, query, room => toRow(context, room)),
    }
  }),

  answer(getLocations, ({ cityId, fuzzyKeyword = '' }, { store }) => {
    const keyword = fuzzyKeyword.trim()
    const communities = store.houses.communities.all().filter(community => community.cityId === cityId)
    const towns = new Map(communities.map(({ townId, townName }) => [townId, townName]))
    const found = <Place extends { name: string }>(places: Place[]) =>
      keyword ? places.filter(({ name }) => name.includes(keyword)) : []
    return {
      communityList: found(communities).map(toPlace),
      townList: found(
        [...towns].map(([id, name]) => ({ id, name, ...middle(communities.filter(({ townId }) => townId === id)) })),
      ),
      subwayStationList: found(stationsOf(store, cityId).flatMap(line => line.stationList)),
    }
  }),

  answer(houseStatMap, (query, context) => {
    const rooms = select(context, query)
    const count = (isWanted: (room: Room) => boolean) => rooms.filter(isWanted).length
    return {
      total: rooms.length,
      wholeTotal: count(({ home }) => home.houseType === HouseType.whole),
      shareTotal: count(({ home }) => home.houseType === HouseType.shared),
      centralizedTotal: count(({ home }) => isCentralized(home)),
    }
  }),
]
