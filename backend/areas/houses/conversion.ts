/*
 * Switches a house between being let as a whole and being let by the room, for centralized houses
 * as for others. The room record that shares its id with the home outlives both switches: it is
 * the public area while rooms are let singly, and the whole house otherwise. Each direction makes
 * its checks before its first write and ends with an entry in the log.
 */
import { centralizedToShare, centralizedToWhole } from '@/areas/houses/api/projects'
import { shareToWhole, wholeToShare } from '@/areas/houses/api/houses'
import { ChangeType, HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'
import { answer, fail, type Context } from '../../context'
import { logChange } from './log'
import type { Room } from './model'
import { findHome, findToChange, isCentralized, isUnallocated, PUBLIC_AREA } from './rooms'
import { refuseWhileUsed, removeRooms } from './removal'
import { vacantSince } from './state'

/** The house becomes what its rooms share; one room takes over what could be let. */
function toShared(context: Context, id: string): void {
  const { store, me } = context
  const { home } = findToChange(context, id, 'edit')
  if (home.rentalMode === RentalMode.byRoom) fail('房源已是合租')
  const shared = store.houses.rooms.get(home.id)!
  refuseWhileUsed(store, [shared], '切换')
  home.rentalMode = RentalMode.byRoom
  // A centralized house keeps its houseType; rentalMode alone tells how it is let.
  if (!isCentralized(home)) home.houseType = HouseType.shared
  // Copied before the shared record is cleared below, so price, lock and tag move to the new room.
  // Number 101 becomes 101A.
  const room: Room = {
    ...shared,
    id: store.newId(),
    name: 'A',
    number: `${shared.number}A`,
    userLimit: 2,
    readySince: vacantSince(store, shared),
  }
  store.houses.rooms.add(room)
  Object.assign(shared, {
    name: PUBLIC_AREA,
    price: 0,
    squareMeterPrice: undefined,
    basePrice: 0,
    setStatus: undefined,
    lock: undefined,
    tag: undefined,
  } satisfies Partial<Room>)
  logChange(store, shared, ChangeType.status, '整租切换为合租', me.employee.empId)
}

/** Back again, once nobody holds a room any more. */
function toWhole(context: Context, id: string): void {
  const { store, me } = context
  const { home } = findToChange(context, id, 'edit')
  if (home.rentalMode === RentalMode.whole) fail('房源已是整租')
  const shared = store.houses.rooms.get(home.id)!
  const rooms = findHome(context, home.id).rooms.filter(room => room !== shared)
  refuseWhileUsed(store, rooms, '切换')
  // Rooms at 100_000 and 150_000 give a house at 250_000; with no rooms both sums are 0.
  const sum = (amountOf: (room: Room) => number) => rooms.reduce((total, room) => total + amountOf(room), 0)
  home.rentalMode = RentalMode.whole
  if (!isCentralized(home)) home.houseType = HouseType.whole
  // Runs while the rooms are still in the store. The house counts as ready from the latest date
  // among them, because it could not be let whole before its last room was empty.
  Object.assign(shared, {
    name: isCentralized(home) ? home.doorplate : '整租',
    price: sum(room => room.price),
    basePrice: sum(room => room.basePrice),
    readySince: Math.max(shared.readySince, ...rooms.map(room => vacantSince(store, room))),
    setStatus: isUnallocated(shared) ? RoomStatus.configuring : shared.setStatus,
  } satisfies Partial<Room>)
  removeRooms(store, rooms, shared)
  logChange(store, shared, ChangeType.status, '合租切换为整租', me.employee.empId)
}

export const conversionHandlers = [
  answer(wholeToShare, ({ id }, context) => toShared(context, id)),
  answer(shareToWhole, ({ id }, context) => toWhole(context, id)),
  answer(centralizedToShare, ({ id }, context) => toShared(context, id)),
  answer(centralizedToWhole, ({ id }, context) => toWhole(context, id)),
]
