/*
 * Shows and changes the floors of buildings in centralized projects. Floors have no records of
 * their own: they are read from the doors, so adding a floor means adding rooms, and deleting its
 * rooms deletes it. The handlers that change a building find it through the project's edit right,
 * then work on its rooms. The height of the building is stored on each home, so whatever adds,
 * moves or removes a floor also has to run fitRoof.
 */
import {
  addBuildingHouseRoom,
  addBuildingHouseSubRoom,
  addBuildingSubRoom,
  addFloor,
  batchDelete,
  deleteFloor,
  editFloor,
  houseBatchEnableDisable,
  houseCentralizedListFloorRoom,
  listFloorRoomForMultiBuilding,
  type FloorPlan,
  type PlanRoom,
  type PlanSuite,
} from '@/areas/houses/api/projects'
import { HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'
import { nextRoomName, roomNumbers } from '@/areas/houses/rules/roomNumbers'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { addDoor, findBuilding, projectOf, requireFloor, roomsIn, type BuildingPlace } from './buildings'
import { openOrClose } from './changes'
import { addRoom, takeRoomName } from './forms'
import type { Building, Room } from './model'
import {
  DELETE_PROJECT,
  EDIT_PROJECT,
  findProject,
  findProjectToChange,
  removeBuilding,
  removeProject,
} from './projects'
import { removeRooms } from './removal'
import { findToChange, isHome, isLettable, isPublicPlace, isUnallocated } from './rooms'
import { takeSettings } from './roomTypes'
import { statusOf } from './state'

/**
 * The project is checked for the right to edit before the building is looked up, so a handler that
 * changes a building should come through here and not call findBuilding itself.
 */
function findBuildingToChange(context: Context, place: BuildingPlace): Building {
  findProjectToChange(context, place.buildingProjectId, EDIT_PROJECT)
  return findBuilding(context, place)
}

/** One room for each door: let whole, or the shared part of a suite. */
const doorsIn = (store: Store, building: Building) =>
  roomsIn(store, building).filter(room => isHome(room) && !isPublicPlace(room.home))

/** A floor is there for as long as it has a door. */
const floorsOf = (doors: readonly Room[]) =>
  [...new Set(doors.map(({ home }) => home.floor))].sort((one, other) => one - other)

const toPlanRoom = (store: Store, room: Room): PlanRoom => ({
  id: room.id,
  roomName: room.name,
  status: statusOf(store, room),
  actualPrice: room.price,
})

function toSuite(store: Store, building: Building, room: Room): PlanSuite {
  const { id, unit, doorplate, rentalMode } = room.home
  // The roomName after the spread replaces the room's own name with its door. The unit is put in
  // front only where it differs from the building's: door 301 of unit 2 reads "2单元301" in a
  // building whose unit is 1.
  return {
    ...toPlanRoom(store, room),
    roomName: unit === building.unit ? doorplate : `${unit}单元${doorplate}`,
    rentalMode,
    roomTypeName: store.houses.roomTypes.get(room.roomTypeId)?.name,
    roomList: store.houses.rooms
      .by('home', id)
      .filter(part => part !== room)
      .map(part => toPlanRoom(store, part)),
  }
}

/** Adds rooms to a floor, under the next numbers that no room of the building has. */
function extendFloor(store: Store, building: Building, floor: number, count: number): void {
  // The new rooms join the unit of the last door on this floor, or else of the last door in the
  // building, or else the building's own unit. Only doors of that unit count as taken, so two
  // units may both have a 301.
  const doors = doorsIn(store, building).map(({ home }) => home)
  const { unit } = doors.findLast(home => home.floor === floor) ?? doors.at(-1) ?? building
  const taken = new Set(doors.filter(home => home.unit === unit).map(({ doorplate }) => doorplate))
  // Asking for the taken number plus count leaves enough after the filter: with 2 doors taken and
  // 1 wanted, 3 numbers are made and at most 2 of them drop out. The slice below cuts off any
  // surplus.
  const free = roomNumbers(floor, taken.size + count, building.numbering).filter(number => !taken.has(number))
  // Runs before the doors are added, so that the homes already there and the new ones get the same
  // height.
  const floors = fitRoof(store, building, { added: floor })
  for (const doorplate of free.slice(0, count)) addDoor(store, building, { unit, floor, floors, doorplate })
}

/** Answers how high a building is that has got a floor or lost one. It loses height only with its top floor. */
function fitRoof(store: Store, building: Building, { added = 1, gone }: { added?: number; gone?: number }): number {
  const homes = roomsIn(store, building).map(({ home }) => home)
  // A home whose height was the floor now gone counts with its own floor instead. Without floor 6
  // of 6, the homes on 1 to 5 give a height of 5; without floor 3 they still say 6, and 6 stays.
  const heights = homes.map(({ floor, floors }) => (floors === gone ? floor : floors))
  const floors = Math.max(1, added, ...heights)
  for (const home of homes) home.floors = floors
  return floors
}

function refuseKnownFloor(store: Store, building: Building, floor: number): void {
  if (floorsOf(doorsIn(store, building)).includes(floor)) fail('该楼层已存在')
}

function addSubRoom(context: Context, suite: Room): Room {
  const { home, roomTypeId } = suite
  // Only a suite of a centralized project that is let by the room can take another room.
  if (home.houseType !== HouseType.centralized || home.rentalMode !== RentalMode.byRoom) fail('请先将房间切换为合租')
  const names = context.store.houses.rooms
    .by('home', home.id)
    .filter(room => !isHome(room))
    .map(({ name }) => name)
  // The second call is a fallback for when the first one finds no name. The suite itself is left
  // out of the names compared.
  const room = addRoom(context.store, home, nextRoomName(names) || nextRoomName(names, false))
  // The new room takes over the room type of its suite and starts as being configured.
  return Object.assign(room, { roomTypeId, setStatus: RoomStatus.configuring })
}

/** A suite comes with the rooms inside it. */
function chosenRooms(context: Context, idList: string[] = []): Room[] {
  // The right is checked for every id before the caller changes anything, so one refusal stops the
  // whole batch.
  const rooms = idList.map(id => findToChange(context, id, EDIT_PROJECT))
  // A home has the id of its first room, which is why a suite's id finds all its parts. The Set
  // keeps a room from being handled twice when it was chosen along with its suite.
  return [...new Set(rooms.flatMap(room => (isHome(room) ? context.store.houses.rooms.by('home', room.id) : room)))]
}

function planOf(store: Store, building: Building): FloorPlan {
  const doors = doorsIn(store, building)
  // Counts every lettable room, those inside suites too, so roomQuantity can differ from the
  // number of doors on the plan.
  const lettable = roomsIn(store, building).filter(isLettable)
  const unallocatedQuantity = lettable.filter(isUnallocated).length
  const floorList = floorsOf(doors).map(floor => ({
    floor,
    roomList: doors
      .filter(({ home }) => home.floor === floor)
      .map(room => toSuite(store, building, room))
      .sort((one, other) => one.roomName.localeCompare(other.roomName, 'en', { numeric: true })),
  }))
  return {
    name: projectOf(store, building).name,
    floorQuantity: floorList.length,
    roomQuantity: lettable.length,
    normalQuantity: lettable.length - unallocatedQuantity,
    unallocatedQuantity,
    floorList,
  }
}

export const floorHandlers = [
  answer(listFloorRoomForMultiBuilding, (place, context) => planOf(context.store, findBuilding(context, place))),
  answer(houseCentralizedListFloorRoom, ({ buildingProjectId }, context) => {
    const { store } = context
    const { id } = findProject(context, buildingProjectId)
    return store.houses.buildings.by('project', id).map(building => planOf(store, building))
  }),

  answer(addFloor, ({ floor: text, roomQuantity, ...place }, context) => {
    const building = findBuildingToChange(context, place)
    const floor = requireFloor(text)
    refuseKnownFloor(context.store, building, floor)
    extendFloor(context.store, building, floor, roomQuantity)
  }),

  // The rooms keep their numbers: contracts and locks know them by these.
  answer(editFloor, (form, context) => {
    const { store } = context
    const building = findBuildingToChange(context, form)
    const [before, floor] = [form.originalFloor, requireFloor(form.floor)]
    // Must come before the next check, which would refuse an unchanged floor as already known.
    if (floor === before) return
    refuseKnownFloor(store, building, floor)
    // The homes have to move first, because fitRoof reads their floors: when the top floor 6
    // becomes 8, the homes on it already say 8 and the height follows.
    for (const { home } of roomsIn(store, building)) if (home.floor === before) home.floor = floor
    fitRoof(store, building, { added: floor, gone: before })
  }),

  answer(deleteFloor, (form, context) => {
    const { store } = context
    const building = findBuildingToChange(context, form)
    const { floor } = form
    removeRooms(
      store,
      roomsIn(store, building).filter(({ home }) => home.floor === floor),
    )
    // While another floor has a door, only the height may change. Past this line the building is
    // empty and goes as well.
    if (doorsIn(store, building).length) return void fitRoof(store, building, { gone: floor })
    requireRight(context, DELETE_PROJECT, '您没有删除楼栋的权限')
    removeBuilding(store, building)
    // A project goes together with its last building.
    if (!store.houses.buildings.by('project', building.projectId).length)
      removeProject(store, projectOf(store, building))
  }),

  answer(addBuildingHouseRoom, (form, context) => {
    const building = findBuildingToChange(context, form)
    const { floorNo: floor } = form
    // Unlike addFloor, this doesn't refuse a known floor, since the room usually joins one that is
    // there.
    extendFloor(context.store, building, floor, 1)
  }),

  answer(addBuildingSubRoom, ({ id }, context) => void addSubRoom(context, findToChange(context, id, EDIT_PROJECT))),

  answer(addBuildingHouseSubRoom, (form, context) => {
    const room = addSubRoom(context, findToChange(context, form.housePid, 'edit'))
    // addSubRoom has already given a generated name. The typed one replaces it, and passes without
    // a comparison if it is the same.
    takeRoomName(context.store, room, form.roomName)
    takeSettings(room, form)
  }),

  answer(houseBatchEnableDisable, ({ idList, op }, context) => openOrClose(context, chosenRooms(context, idList), op)),
  answer(batchDelete, ({ idList }, context) => removeRooms(context.store, chosenRooms(context, idList))),
]
