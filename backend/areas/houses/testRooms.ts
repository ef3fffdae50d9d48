import { RoomStatus } from '@/areas/houses/codes'
import { addDays } from '../../clock'
import type { Store } from '../../store'
import { ownerObstacles } from './admission'
import { lockOf } from './roomLock'
import { isLettable } from './rooms'
import { MAIN_COMPANY } from './seed/stage'
import { isBooked, statusOf } from './state'

/** Rooms that can be let at once. */
export const vacantRooms = (store: Store) =>
  store.houses.rooms
    .by('tenant', MAIN_COMPANY)
    .filter(
      room =>
        isLettable(room) &&
        !lockOf(store, room) &&
        !isBooked(store, room) &&
        !ownerObstacles(store, [room.home.id]).length &&
        statusOf(store, room) === RoomStatus.vacant,
    )

/** For a lease that begins in the past: whoever lived there had left by then. */
export function emptyBefore(store: Store, roomIds: readonly string[], day: number): void {
  for (const { ended } of roomIds.flatMap(id => store.tenantContracts.by('room', id)))
    if (ended) ended.time = Math.min(ended.time, addDays(day, -1))
}
