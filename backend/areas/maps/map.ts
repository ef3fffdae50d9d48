/*
 * Counts the rooms on offer for the bubbles of the map and lists those behind a bubble. The map
 * and the list both pass offeredRooms through wantedBy, which keeps their numbers equal.
 * communitiesFor turns rooms into counted communities, and distribution then groups these by
 * district, gathers them around stations or returns them one by one. A separate search finds
 * communities, towns and stations by name.
 */
import { getDistribution, getLocations, listCommunityHouses, type MapPoint, type MapQuery } from '@/areas/maps/api'
import { MapLayer, MapPictures } from '@/areas/maps/codes'
import { distance, positionOf } from '@/areas/maps/rules/geo'
import { AROUND } from '@/areas/maps/rules/layers'
import type { Position } from '@/platform/location'
import { answer, fail, type Context } from '../../context'
import { subwayLines } from '../../core/stations'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { groupBy, pageOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { matcher } from '../houses/criteria'
import { decorations } from '../houses/library'
import type { Room } from '../houses/model'
import { communityOf } from '../houses/rooms'
import { middle } from './middle'
import { isFreeWithin, offeredRooms } from './vacancies'

/** Whether a room is one that the query looks for. Every count of the map and its sheet counts these. */
function wantedBy(
  store: Store,
  { fewDays, isHavePic, decorationType, ...criteria }: MapQuery,
): (room: Room) => boolean {
  // The map has its own codes for pictures, so they are translated before matcher sees them. When
  // nothing is chosen the key is left out and pictures play no part.
  const pictures = isHavePic ? { isHavePic: flag(Number(isHavePic) === MapPictures.with) } : {}
  const matches = matcher(store, { ...criteria, ...pictures })
  // The query counts decorations from 1: a 2 asks for decorations[1]. A room whose decoration is
  // not in the library comes to 0.
  const hasDecoration = (room: Room) =>
    !decorationType || decorations.indexOf(room.decorationTypeId) + 1 === Number(decorationType)
  return room => matches(room) && hasDecoration(room) && isFreeWithin(store, room, { fewDays })
}

/** Where the company has houses, even if none is free; the fullest first. */
function communitiesFor(context: Context, query: MapQuery) {
  const { store } = context
  const { cityId, areaId, townId } = query
  const isWanted = wantedBy(store, query)
  // Rooms are grouped after filtering by place alone and counted with the whole query afterwards.
  // Filtering by everything at once would drop the communities whose count is 0.
  return groupBy(
    offeredRooms(context).filter(matcher(store, { cityId, areaId, townId })),
    room => room.home.communityId,
  )
    .map(rooms => ({ ...communityOf(store, rooms[0]!.home), count: rooms.filter(isWanted).length }))
    .sort((one, other) => other.count - one.count)
}

function linesOf(store: Store, cityId: string) {
  // The city's name is taken from one of its communities, so a city without any has no lines.
  const city = store.houses.communities.all().find(community => community.cityId === cityId)
  return city ? subwayLines(cityId, city.cityName) : []
}

const total = (points: { count: number }[]) => points.reduce((sum, { count }) => sum + count, 0)

function distribution(context: Context, query: MapQuery): MapPoint[] {
  const communities = communitiesFor(context, query)
  // distance is in kilometres and AROUND in metres. Both the stations and the communities around a
  // position use this, so a station's count equals the sum seen after opening it.
  const around = (centre: Position) => communities.filter(community => distance(centre, community) * 1000 <= AROUND)

  if (Number(query.layerLevel) === MapLayer.districts) {
    // A district's bubble stands at the average position of its communities, empty ones included.
    return groupBy(communities, ({ areaId }) => areaId).map(own => {
      const { areaId: id, areaName } = own[0]!
      return { id, name: areaName, areaName, count: total(own), ...middle(own) }
    })
  }
  if (Number(query.layerLevel) === MapLayer.stations) {
    const line = linesOf(context.store, query.cityId).find(({ id }) => id === query.lineId)
    // An unknown line gives an empty list. A community close to two stations counts at both, so
    // stations need not add up to the city's total.
    return (line?.stationList ?? []).map(station => ({ ...station, areaName: '', count: total(around(station)) }))
  }
  // Any other level ends here. With a position only the communities around it are returned,
  // without one all that fit the query.
  const centre = positionOf(query)
  return (centre ? around(centre) : communities).map(({ id, name, areaName, lat, lng, count }) => ({
    id,
    name,
    areaName,
    lat,
    lng,
    count,
  }))
}

export const mapHandlers = [
  answer(getDistribution, (query, context) => distribution(context, query)),

  answer(listCommunityHouses, (query, context) => {
    const { name } = context.store.houses.communities.get(query.communityId) ?? fail('小区不存在')
    const rooms = offeredRooms(context).filter(wantedBy(context.store, query))
    // count covers all the rooms found, not just those on the page.
    return {
      count: rooms.length,
      communityName: name,
      houseMapListDTOIPage: pageOf(rooms, query, room => toRow(context, room)),
    }
  }),

  answer(getLocations, ({ cityId, fuzzyKeyword = '' }, { store }) => {
    const keyword = fuzzyKeyword.trim()
    // A blank keyword finds nothing instead of everything.
    const found = <Place extends { name: string }>(places: Place[]) =>
      keyword ? places.filter(({ name }) => name.includes(keyword)) : []
    const communities = store.houses.communities.all().filter(community => community.cityId === cityId)
    const towns = groupBy(communities, ({ townId }) => townId).map(own => ({
      id: own[0]!.townId,
      name: own[0]!.townName,
      ...middle(own),
    }))
    return {
      communityList: found(communities).map(({ id, name, lat, lng }) => ({ id, name, lat, lng })),
      townList: found(towns),
      subwayStationList: found(linesOf(store, cityId).flatMap(line => line.stationList)),
    }
  }),
]
