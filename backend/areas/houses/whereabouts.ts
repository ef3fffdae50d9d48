import type { Store } from '../../store'
import { addressOf, anyRoom } from './rooms'

/** Where a record of another area stands; the texts are empty without a room. */
export const placeOf = (store: Store, roomId: string | undefined) => {
  const room = anyRoom(store, roomId)
  return {
    houseId: room?.id ?? '',
    housePid: room?.home.id ?? '',
    roomName: room?.name ?? '',
    fullAddress: room ? addressOf(store, room) : '',
  }
}
