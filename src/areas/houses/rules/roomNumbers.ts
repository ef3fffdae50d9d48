// How the floors and rooms of a project are numbered.

export const MOST_FLOORS = 99
export const MOST_ROOMS_PER_FLOOR = 500
/** When one floor is entered by itself. */
export const MOST_ROOMS_OF_ONE_FLOOR = 300

export const floorText = (floor: number): string => (floor < 0 ? `B${-floor}` : String(floor))

/** "13/18层"; empty where the building's height isn't known. */
export const heightText = ({ currentFloor, totalFloor }: { currentFloor?: number; totalFloor?: number }): string =>
  totalFloor ? `${currentFloor ? floorText(currentFloor) : '-'}/${totalFloor}层` : ''

/** "B1" and "-1" are the first floor below ground; undefined for what names no floor. */
export function parseFloor(text: string | number): number | undefined {
  const [, below, digits] = /^(B|-)?(\d{1,2})$/i.exec(String(text)) ?? []
  return (below ? -1 : 1) * Number(digits) || undefined
}

export interface Numbering {
  roomNoPrefix?: string
  /** 1: "0901" on the ninth floor. */
  isFloorLeadingZero?: number
  /** 1: no room's number on its floor has a 4 among its last two digits. */
  isExcludeFour?: number
}

export function roomNumbers(floor: number, count: number, numbering: Numbering = {}): string[] {
  const { roomNoPrefix = '', isFloorLeadingZero, isExcludeFour } = numbering
  const start = roomNoPrefix + floorText(floor).padStart(isFloorLeadingZero ? 2 : 0, '0')
  const numbers: string[] = []
  for (let place = 1; numbers.length < count; place++) {
    const digits = String(place).padStart(2, '0')
    if (!isExcludeFour || !digits.slice(-2).includes('4')) numbers.push(start + digits)
  }
  return numbers
}

export interface PlannedFloor {
  floorNo: number
  isDisabled: 0
  roomList: { roomNo: string; isDisabled: 0 }[]
}

export interface BuildingForm extends Numbering {
  /** Of a building that the project has already; its floors aren't changed with it. */
  id?: string
  buildingNo: string
  unit: string
  isBuildingHaveElevator: 0 | 1
  totalFloor?: number
  perFloorRoomsTotal?: number
  floorList: PlannedFloor[]
}

export const blankBuilding = (): BuildingForm => ({
  buildingNo: '',
  unit: '',
  isBuildingHaveElevator: 1,
  roomNoPrefix: '',
  isFloorLeadingZero: 0,
  isExcludeFour: 0,
  floorList: [],
})

/** The floors from the first up, with so many rooms each. */
export const planFloors = (counts: readonly number[], numbering: Numbering): PlannedFloor[] =>
  counts.map((count, index) => ({
    floorNo: index + 1,
    isDisabled: 0,
    roomList: roomNumbers(index + 1, count, numbering).map(roomNo => ({ roomNo, isDisabled: 0 })),
  }))

/** Long floors can run into those above: room 101 of floor 1 and room 1 of floor 11 both read "1101". */
export function repeatedNumber(floors: readonly PlannedFloor[]): string | undefined {
  const seen = new Set<string>()
  return floors.flatMap(({ roomList }) => roomList).find(({ roomNo }) => seen.has(roomNo) || !seen.add(roomNo))?.roomNo
}

/** "5栋2单元" */
export const buildingName = ({ buildingNo, unit }: { buildingNo?: string; unit?: string }): string =>
  `${buildingNo ? `${buildingNo}栋` : ''}${unit ? `${unit}单元` : ''}`

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'

/** The name of the next room of a shared house: a letter or a number that no room has yet. Empty past Z. */
export function nextRoomName(taken: readonly string[], byLetter = true): string {
  for (let place = taken.length; ; place++) {
    const name = byLetter ? LETTERS.charAt(place) : String(place + 1)
    if (!name || !taken.includes(name)) return name
  }
}

/** What a form has made of a project's buildings. */
export const buildingChanges = (loaded: readonly { id: string }[], listed: readonly BuildingForm[]) => ({
  buildingInfoAddList: listed.filter(({ id }) => !id),
  buildingInfoEditList: listed.flatMap(({ id, buildingNo, unit, isBuildingHaveElevator }) =>
    id ? { id, buildingNo, unit, isBuildingHaveElevator } : [],
  ),
  rmBuildingInfoIdList: loaded.map(({ id }) => id).filter(id => !listed.some(kept => kept.id === id)),
})
