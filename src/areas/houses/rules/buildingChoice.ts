import type { ChosenBuilding, PickerBuilding, PickerFloor, PickerRoom } from '../api/floors'
import { buildingName as numberedName } from './roomNumbers'

// Choosing whole buildings, whole floors and single rooms. Every change takes the choice and the
// building's floors, and gives a new choice.

export type Ticks = 'none' | 'some' | 'all'

export const buildingName = (building: PickerBuilding): string => building.name + numberedName(building)

export const nothingOf = (building: PickerBuilding): ChosenBuilding => ({
  buildingInfoId: building.buildingInfoId,
  address: buildingName(building),
  isAll: 0,
  floorList: [],
})

/** Names a building, or one of its floors, among those that are open. */
export const foldKey = ({ buildingInfoId }: Pick<PickerBuilding, 'buildingInfoId'>, floor?: PickerFloor): string =>
  floor ? `${buildingInfoId}/${floor.floor}` : buildingInfoId

/** What is open at first: the buildings of a choice, and their floors that aren't taken whole. */
export const unfoldedFor = (chosen: readonly ChosenBuilding[]): string[] =>
  chosen
    .filter(({ floorList }) => floorList.length)
    .flatMap(one => [foldKey(one), ...one.floorList.filter(({ isAll }) => !isAll).map(floor => foldKey(one, floor))])

const chosenFloor = (choice: ChosenBuilding, { floor }: PickerFloor) =>
  choice.floorList.find(one => one.floor === floor)

export const isWholeFloor = (choice: ChosenBuilding, floor: PickerFloor): boolean =>
  Boolean(choice.isAll || chosenFloor(choice, floor)?.isAll)

export const tickedRooms = (choice: ChosenBuilding, floor: PickerFloor): PickerRoom[] =>
  floor.roomList.filter(
    room => isWholeFloor(choice, floor) || chosenFloor(choice, floor)?.roomList.some(({ id }) => id === room.id),
  )

export function ticksOf(choice: ChosenBuilding, floors: readonly PickerFloor[]): Ticks {
  const ticked = floors.flatMap(floor => tickedRooms(choice, floor)).length
  if (!ticked) return 'none'
  return ticked === floors.flatMap(floor => floor.roomList).length ? 'all' : 'some'
}

type FloorChange = (floor: PickerFloor) => { isAll?: boolean; rooms?: PickerRoom[] } | undefined

/** What isn't ticked throughout can't be whole, and a floor without a tick isn't listed. */
function changed(choice: ChosenBuilding, floors: readonly PickerFloor[], change: FloorChange, isAll = !!choice.isAll) {
  const floorList = floors.map(floor => {
    const { isAll = isWholeFloor(choice, floor), rooms = tickedRooms(choice, floor) } = change(floor) ?? {}
    return {
      floor: floor.floor,
      isAll: isAll && rooms.length === floor.roomList.length ? 1 : 0,
      roomList: rooms,
    } as const
  })
  const isWhole = isAll && floorList.length > 0 && floorList.every(floor => floor.isAll)
  return {
    ...choice,
    isAll: isWhole ? 1 : 0,
    floorList: floorList.filter(floor => floor.roomList.length),
  } satisfies ChosenBuilding
}

const setWhole = (isAll: boolean) => (floor: PickerFloor) => ({ isAll, rooms: isAll ? floor.roomList : [] })
const only =
  (wanted: PickerFloor, change: FloorChange): FloorChange =>
  floor =>
    floor.floor === wanted.floor ? change(floor) : undefined

/** "全选" */
export function toggleAll(choice: ChosenBuilding, floors: readonly PickerFloor[]): ChosenBuilding {
  const isOn = ticksOf(choice, floors) !== 'all'
  return changed(choice, floors, setWhole(isOn), isOn)
}

/** "整栋": taking it back leaves the floors as they are. */
export const toggleWholeBuilding = (choice: ChosenBuilding, floors: readonly PickerFloor[]): ChosenBuilding =>
  choice.isAll ? changed(choice, floors, () => undefined, false) : changed(choice, floors, setWhole(true), true)

export const toggleFloor = (
  choice: ChosenBuilding,
  floors: readonly PickerFloor[],
  floor: PickerFloor,
): ChosenBuilding => changed(choice, floors, only(floor, setWhole(ticksOf(choice, [floor]) !== 'all')))

/** "整层": taking it back leaves the rooms ticked. */
export const toggleWholeFloor = (
  choice: ChosenBuilding,
  floors: readonly PickerFloor[],
  floor: PickerFloor,
): ChosenBuilding =>
  changed(choice, floors, only(floor, isWholeFloor(choice, floor) ? () => ({ isAll: false }) : setWhole(true)))

export function toggleRoom(
  choice: ChosenBuilding,
  floors: readonly PickerFloor[],
  floor: PickerFloor,
  room: PickerRoom,
): ChosenBuilding {
  const ticked = new Set(tickedRooms(choice, floor).map(({ id }) => id))
  if (!ticked.delete(room.id)) ticked.add(room.id)
  return changed(
    choice,
    floors,
    only(floor, ({ roomList }) => ({ rooms: roomList.filter(({ id }) => ticked.has(id)) })),
  )
}

/** "云栖公寓1栋 3层、401、402"; a whole building is only named. */
export function describeChoice({ address, isAll, floorList }: ChosenBuilding): string {
  const parts = floorList.flatMap(one => (one.isAll ? `${one.floor}层` : one.roomList.map(room => room.doorplate)))
  return isAll ? address : `${address} ${parts.join('、')}`
}

export const includesRoom = (choice: ChosenBuilding, floor: number, roomId: string): boolean =>
  tickedRooms(choice, { floor, roomList: [{ id: roomId, doorplate: '' }] }).length > 0
