import type { BuildingCard } from '../api/board'

/** One button of a building's floor bar. */
export interface FloorEntry {
  /** "公区" for what everybody in the building uses. */
  floor: string
  /** Somebody on it has not paid. */
  hasArrears: boolean
}

export const PUBLIC_FLOOR = '公区'

const hasPublicRooms = ({ buildingList, buildingProjectPublicHouseRoomList: ofProject }: BuildingCard) =>
  ofProject.length > 0 || buildingList.some(unit => unit.buildingPublicHouseRoomDTOList.length > 0)

/** Every floor once, whichever units have it, from the lowest up; what is shared comes first. */
export function floorsOf(building: BuildingCard): FloorEntry[] {
  const arrears = new Map<number, boolean>()
  for (const { floor, roomList } of building.buildingList.flatMap(unit => unit.floorList)) {
    arrears.set(floor, arrears.get(floor) || roomList.some(room => room.isBillOverdue === 1))
  }
  const floors = [...arrears]
    .sort(([one], [other]) => one - other)
    .map(([floor, hasArrears]) => ({ floor: String(floor), hasArrears }))
  return hasPublicRooms(building) ? [{ floor: PUBLIC_FLOOR, hasArrears: false }, ...floors] : floors
}
