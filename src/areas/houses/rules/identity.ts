import { HouseType, RentalMode, RoomStatus } from '../codes'

/** What tells the kinds of houses apart. */
export interface HouseIdentity {
  id: string
  /** The house that it belongs to: its own id for a house let whole and for what the rooms of a house share. */
  housePid: string
  /** A `HouseType`. */
  houseType: number
  /** A `RentalMode`; it only counts for centralized rooms. */
  rentalMode?: number
}

export const isCentralized = ({ houseType }: Pick<HouseIdentity, 'houseType'>) => houseType >= HouseType.centralized
export const isPublicPlace = ({ houseType }: Pick<HouseIdentity, 'houseType'>) => houseType >= HouseType.projectArea
/** Of a centralized room that is let whole nobody says under which house it is filed. */
export const isOwnParent = ({ id, housePid, houseType, rentalMode }: HouseIdentity) =>
  id === housePid || (houseType === HouseType.centralized && rentalMode === RentalMode.whole)
/** The house as a whole: its own id where the record stands for it, whatever house that is filed under. */
export const wholeHouseId = (house: HouseIdentity): string => (isOwnParent(house) ? house.id : house.housePid)
/** Let room by room: what a shared house always is, and a centralized one as it is set. */
export const isLetByRoom = ({ houseType, rentalMode }: Pick<HouseIdentity, 'houseType' | 'rentalMode'>) =>
  houseType === HouseType.shared || (houseType === HouseType.centralized && rentalMode === RentalMode.byRoom)
/** The part of a house that its rooms share: it stands for the house as a whole. */
export const isSharedPart = (house: HouseIdentity) => isOwnParent(house) && isLetByRoom(house)
/** The record that changes name: what the rooms of a suite share is kept with their house. */
export const changedRecord = (house: HouseIdentity & { houseInfo: { id?: string } }): string =>
  (isCentralized(house) && isSharedPart(house) && house.houseInfo.id) || house.id

/** What a list is asked for: the records of one room, or those of a house with everything under it. */
export const houseScope = (houseId: string, housePid: string) =>
  houseId === housePid ? { houseId: '', housePid } : { houseId, housePid: '' }

export const PUBLIC_AREA = '公区'

/** "A间"; a name in words, like "主卧", stands for itself. */
export const nameOfRoom = (name = ''): string => (name && !/\p{Script=Han}/u.test(name) ? `${name}间` : name)

interface NamedRoom {
  id: string
  roomName: string
  status: RoomStatus
}

/**
 * The rooms of a house, to go from one to the next. A suite may tell them without what they share, and the record of one of
 * them may tell no others: those that are `known` stay then, and the shared part leads to the rest.
 */
export function roomsAround(
  house: HouseIdentity & NamedRoom & { roomList: NamedRoom[] },
  known: NamedRoom[],
): NamedRoom[] {
  const { id, housePid, roomName, status, roomList } = house
  if (!isCentralized(house) || !isLetByRoom(house)) return roomList
  const rooms = roomList.length ? roomList : known
  const lacks = (wanted: string) => !rooms.some(room => room.id === wanted)
  return [
    // Nobody rents it, so it isn't kept from those who may not see rooms that are let.
    ...(lacks(housePid) ? [{ id: housePid, roomName: PUBLIC_AREA, status: RoomStatus.vacant }] : []),
    ...rooms,
    ...(id !== housePid && lacks(id) ? [{ id, roomName, status }] : []),
  ]
}

/** How the screens that bind devices call the detail that opened them. */
export const detailSource = ({ houseType }: Pick<HouseIdentity, 'houseType'>) =>
  ({ [HouseType.whole]: 'wholeDetailHouse', [HouseType.shared]: 'shareDetaiHouse' })[houseType] ?? 'singleDetailHouse'
