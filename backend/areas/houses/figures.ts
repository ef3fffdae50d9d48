/*
 * Sums up a list of rooms as counts, area and occupancy rates. Status and lock are looked up once
 * per room and kept as facts; the same calculation then runs over the whole list, over houses let
 * whole and over those let by the room.
 */
import { RentalMode, RoomStatus } from '@/areas/houses/codes'
import type { HouseFigures } from '@/areas/houses/api/board'
import { filterRate } from '@/core/money'
import type { Store } from '../../store'
import type { Room } from './model'
import { lockOf } from './roomLock'
import { isBooked, isOccupied, statusOf } from './state'

const RATE_WAY = '出租率 = 已租间数 ÷（总间数 - 关闭间数）'
/**
 * A house with four of its rooms in the list counts once.
 */
const housesOf = (rooms: Room[]) => new Set(rooms.map(room => room.home.id)).size

/** Counts and rates of the rooms that a list shows. */
export function figuresOf(store: Store, rooms: Room[]): HouseFigures {
  const facts = rooms.map(room => ({
    room,
    status: statusOf(store, room),
    isLocked: lockOf(store, room) !== undefined,
  }))
  const part = (own: typeof facts) => {
    const already = own.filter(({ status }) => isOccupied(status)).length
    // Closed rooms leave the divisor: with ten rooms, one closed and six let, the rate is 6 / 9 *
    // 100, about 66.7. If nothing is open, the && below yields 0 instead of dividing by it.
    const open = own.filter(({ status }) => status !== RoomStatus.closed).length
    return {
      houses: housesOf(own.map(({ room }) => room)),
      rooms: own.length,
      locked: own.filter(({ isLocked }) => isLocked).length,
      already,
      rate: filterRate(open && (already / open) * 100),
    }
  }
  // Matches one exact status, whereas the let rooms are counted through isOccupied.
  const count = (wanted: RoomStatus) => facts.filter(({ status }) => status === wanted).length
  const all = part(facts)
  // Divided by how a house is let, not by its type, so centralized houses fall under either part.
  const whole = part(facts.filter(({ room }) => room.home.rentalMode === RentalMode.whole))
  const share = part(facts.filter(({ room }) => room.home.rentalMode === RentalMode.byRoom))
  return {
    totalHouseQuantity: all.houses,
    totalRoomQuantity: all.rooms,
    totalAlreadyRoomQuantity: all.already,
    vacantQuantity: count(RoomStatus.vacant),
    rentAlreadyQuantity: all.already,
    dispositionQuantity: count(RoomStatus.configuring),
    lockedQuantity: all.locked,
    bookQuantity: rooms.filter(room => isBooked(store, room)).length,
    rentRate: all.rate,
    rentRateWay: RATE_WAY,
    rentArea: facts.filter(({ status }) => isOccupied(status)).reduce((sum, { room }) => sum + room.area, 0),
    wholeHouseQuantity: whole.houses,
    wholeRoomQuantity: whole.rooms,
    wholeLockedQuantity: whole.locked,
    wholeRentAlreadyQuantity: whole.already,
    wholeRentRate: whole.rate,
    shareHouseQuantity: share.houses,
    shareRoomQuantity: share.rooms,
    shareLockedQuantity: share.locked,
    shareRentAlreadyQuantity: share.already,
    shareRentRate: share.rate,
  }
}
