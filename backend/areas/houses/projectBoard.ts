/*
 * Builds the board of centralized projects, with one card for a building and its units, floors and
 * room cells, and also answers with the bare figures for a query. Both handlers start from select,
 * which narrows the lettable rooms to centralized ones that match. The diagram selects twice: the
 * cells follow the states asked for, while the figures on a card count the building's rooms in any
 * state.
 */
import { centralizedStatusStat, houseCentralizedDiagram } from '@/areas/houses/api/projects'
import { HouseType } from '@/areas/houses/codes'
import type { BuildingCard, HouseCriteria, HouseFigures } from '@/areas/houses/api/board'
import { buildingName } from '@/areas/houses/rules/roomNumbers'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { byDoor, groupBy, inAnyState, pageOf, unitOf } from './boards'
import { toCell } from './cells'
import { matcher } from './criteria'
import { figuresOf } from './figures'
import type { Room } from './model'
import { isCentralized, isPublicPlace, lettableRooms } from './rooms'

const select = (context: Context, query: HouseCriteria): Room[] =>
  lettableRooms(context)
    .filter(({ home }) => isCentralized(home))
    .filter(matcher(context.store, query))

/** Behind the doors of a project every room counts as a house. */
function projectFigures(store: Store, rooms: Room[]): HouseFigures {
  const figures = figuresOf(store, rooms)
  return { ...figures, totalHouseQuantity: figures.totalRoomQuantity }
}

function toBuildingCard(context: Context, rooms: Room[], all: Room[]): BuildingCard {
  const { store } = context
  // The first room stands for the whole group, which the handler has formed by building. An empty
  // list would break here.
  const { home } = rooms[0]!
  const project = store.houses.projects.get(home.projectId)!
  const building = store.houses.buildings.get(home.buildingId)!
  // Public areas are read from the store and not taken from `rooms`, so the filters of the query
  // don't touch them.
  const areas = store.houses.rooms
    .by('tenant', home.tenantId)
    .filter(room => room.home.projectId === project.id && isPublicPlace(room.home))
  // Units come from the matching rooms, so a unit without a match is left out together with its
  // public areas.
  const units = groupBy(rooms, unitOf).map(unitRooms => {
    const { buildingNo, unit } = unitRooms[0]!.home
    return {
      buildingNo,
      unit,
      floorList: groupBy(unitRooms.sort(byDoor), room => String(room.home.floor)).map(floorRooms => ({
        floor: floorRooms[0]!.home.floor,
        roomList: floorRooms.map(room => toCell(context, room)),
      })),
      buildingPublicHouseRoomDTOList: areas
        .filter(area => area.home.buildingId === building.id && area.home.unit === unit)
        .map(area => toCell(context, area)),
    }
  })
  // An area of the project as a whole belongs to no building, so it is repeated on the card of
  // each of the project's buildings.
  return {
    ...projectFigures(
      store,
      all.filter(room => room.home.buildingId === building.id),
    ),
    buildigInfoId: building.id,
    buildingProjectId: project.id,
    buildigProjectName: project.name,
    buildingInfoName: buildingName(building),
    buildingList: units,
    buildingProjectPublicHouseRoomList: areas
      .filter(area => area.home.houseType === HouseType.projectArea)
      .map(area => toCell(context, area)),
  }
}

export const projectBoardHandlers = [
  answer(houseCentralizedDiagram, (query, context) => {
    const all = select(context, inAnyState(query))
    // Grouped before paging, so a page counts buildings and not rooms.
    return pageOf(
      groupBy(select(context, query), room => room.home.buildingId ?? ''),
      query,
      rooms => toBuildingCard(context, rooms, all),
    )
  }),
  answer(centralizedStatusStat, (query, context) => projectFigures(context.store, select(context, query))),
]
