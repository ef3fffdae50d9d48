import { brandName } from '@/areas/devices/rules/brands'
import type { RoomDoorLock } from '@/areas/houses/api/board'
import { roomStates, type RoomStatus } from '@/areas/houses/codes'
import { listCentralizedHouseDoorLocks, listHouseDoorLocks, type HouseDoorLock } from '@/areas/locks/api/locks'
import { withRight } from '../../checks'
import { MAIN_DOOR } from '@/areas/locks/rules/locks'
import { answer, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import { findHome, isHome, isLettable } from '../houses/rooms'
import { statusOf } from '../houses/state'

export function doorLockOf(store: Store, roomId: string): RoomDoorLock | undefined {
  const [lock] = store.doorLocks.by('room', roomId)
  return (
    lock && {
      id: lock.id,
      brand: lock.brand,
      brandName: brandName('lock', lock.brand),
      power: lock.power,
      ...onlineStatusOf(lock),
    }
  )
}

/** The locks on the way into a room, as the record of a work order or an inspection tells them. */
export function errandLocksOf(store: Store, roomId: string) {
  const own = doorLockOf(store, roomId)
  const outer = doorLockOf(store, store.houses.rooms.get(roomId)?.home.id ?? roomId)
  return {
    isSameDoorLock: flag(!own || own.id === outer?.id),
    doorLockId: own?.id,
    lockBrand: own?.brand,
    doorLockPid: outer?.id,
    parentLockBrand: outer?.brand,
  }
}

/** The doors of a house: its own, and where it is let by room one for each. `toLock` puts the lock into its door's entry. */
function doorsOf(
  context: Context,
  housePid: string,
  toLock: (lock: RoomDoorLock) => Partial<HouseDoorLock>,
): HouseDoorLock[] {
  const { store } = context
  return findHome(context, housePid).rooms.map((room): HouseDoorLock => {
    const lock = doorLockOf(store, room.id)
    const roomName = isHome(room) ? MAIN_DOOR : room.name
    return {
      houseId: room.id,
      roomName,
      houseStatus: isLettable(room) ? statusOf(store, room) : 0,
      isBindDoorLock: flag(lock),
      brand: 0,
      ...(lock && toLock(lock)),
    }
  })
}

export const doorHandlers = withRight('mk_smartDevices_doorLoc_ck', [
  answer(listHouseDoorLocks, ({ id }, context) =>
    doorsOf(context, id, ({ id: doorLockId, power: _power, ...lock }) => ({ doorLockId, ...lock })).map(door => ({
      ...door,
      houseStatusName: roomStates[door.houseStatus as RoomStatus]?.text,
    })),
  ),
  answer(listCentralizedHouseDoorLocks, ({ id }, context) =>
    doorsOf(context, id, doorLock => ({ doorLock })).map(({ houseId, doorLock, ...door }) => ({
      ...door,
      houseId: '',
      doorLock: doorLock && { ...doorLock, houseId },
    })),
  ),
])
