import { fail } from '../../context'
import type { Store } from '../../store'
import { openContracts } from '../tenantContracts/actions'
import { residents } from '../checkIns/actions'
import { clearRoom } from '../goods/actions'
import { openReservations } from '../reservations/actions'
import type { Room } from './model'
import { isHome } from './rooms'

/** The reasons why rooms can't be taken off the market. */
export function refuseWhileUsed(store: Store, rooms: readonly Room[], what: '关闭' | '删除' | '切换'): void {
  if (rooms.some(room => openContracts(store, room.id).length)) fail(`房源存在未退租的租客合同，不可${what}`)
  if (rooms.some(room => residents(store, room.id).length)) fail(`房源存在未退房的入住，不可${what}`)
  if (rooms.some(room => openReservations(store, room.id).length)) fail(`房源存在有效的预定，不可${what}`)
}

/** Takes rooms out of every list; what happened there stays with them, and their goods go to `heir` or the warehouse. */
export function removeRooms(store: Store, rooms: readonly Room[], heir?: Room): void {
  refuseWhileUsed(store, rooms, '删除')
  const owners = rooms.filter(isHome).flatMap(({ home }) => store.ownerContracts.by('home', home.id))
  if (owners.some(({ ended }) => !ended)) fail('房源存在未退租的业主合同，不可删除')
  for (const room of rooms) {
    clearRoom(store, room, heir)
    store.houses.rooms.remove(room)
  }
}
