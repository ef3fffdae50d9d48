/*
 * Answers the pickers that choose a building, a floor and a room. Each request first groups the
 * houses the person may see by building id. The building list then filters these groups by keyword
 * and pages them, while the floor lists turn one group or several into sorted floors with their
 * doors. Nothing in the store is changed.
 */
import {
  listBuildingsForPicker,
  listFloorsForPicker,
  listValidFloorRooms,
  type PickerFloor,
} from '@/areas/houses/api/floors'
import { buildingName } from '@/areas/houses/rules/buildingChoice'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import type { Room } from './model'
import { isHome, isPublicPlace, visibleTo } from './rooms'

/** The houses of centralized projects that the person sees, by their building. */
function housesByBuilding({ store, me }: Context): Map<string, Room[]> {
  const found = new Map<string, Room[]>()
  for (const room of store.houses.rooms.by('tenant', me.enterprise.tenantId).filter(visibleTo(store, me))) {
    const { buildingId } = room.home
    // Rooms inside a suite and public places drop out here, so a building gets an entry only with
    // its first visible house.
    if (!buildingId || !isHome(room) || isPublicPlace(room.home)) continue
    if (!found.get(buildingId)?.push(room)) found.set(buildingId, [room])
  }
  return found
}

function floorsOf(houses: Room[] = []): PickerFloor[] {
  // Each unit of a building counts its rooms anew.
  const hasUnits = new Set(houses.map(({ home }) => home.unit)).size > 1
  // Sorted as numbers, because the default sort compares text and would put floor 10 before floor
  // 2.
  const numbers = [...new Set(houses.map(({ home }) => home.floor))].sort((one, other) => one - other)
  return numbers.map(floor => ({
    floor,
    roomList: houses
      .filter(({ home }) => home.floor === floor)
      .map(({ id, home }) => ({ id, doorplate: hasUnits ? `${home.unit}-${home.doorplate}` : home.doorplate })),
  }))
}

export const floorPickerHandlers = [
  answer(listBuildingsForPicker, ({ fuzzyKeyword = '', buildingInfoId, ...query }, context) => {
    const { buildings, projects } = context.store.houses
    const keyword = fuzzyKeyword.trim()
    const rows = [...housesByBuilding(context)].flatMap(([id, houses]) => {
      const { projectId, buildingNo, unit } = buildings.get(id)!
      const row = { buildingInfoId: id, name: projects.get(projectId)!.name, buildingNo, unit }
      // One hit among the building name, floors and doors is enough. An empty keyword is part of
      // every text and so lets all through; "3层" also finds floor 13.
      const texts = [buildingName(row), ...houses.flatMap(({ home }) => [`${home.floor}层`, home.doorplate])]
      return (!buildingInfoId || id === buildingInfoId) && texts.some(text => text.includes(keyword)) ? [row] : []
    })
    return page(rows, query)
  }),
  answer(listFloorsForPicker, ({ id }, context) => ({ floorList: floorsOf(housesByBuilding(context).get(id)) })),
  answer(listValidFloorRooms, ({ idList }, context) => {
    const houses = housesByBuilding(context)
    return idList.map(buildingInfoId => ({ buildingInfoId, floorList: floorsOf(houses.get(buildingInfoId)) }))
  }),
]
