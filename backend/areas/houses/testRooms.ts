import { RoomStatus } from '@/areas/houses/codes'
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
