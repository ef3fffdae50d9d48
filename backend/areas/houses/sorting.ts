import { DAY } from '@/core/date'
import { today } from '../../clock'
import type { Store } from '../../store'
import { residents, residentWithoutContract } from '../checkIns/actions'
import { currentContract } from '../tenantContracts/actions'
import type { Room } from './model'
import { addressOf } from './rooms'

type Value = string | number | undefined

/** From when a room can be moved into: the day named or today for an empty one, else the day after the lease or the stay. */
export function availableFrom(store: Store, room: Room): number {
  const lastDay = currentContract(store, room.id)?.end ?? residentWithoutContract(store, room.id)?.end
  return lastDay ? lastDay + DAY : (room.availableDate ?? today(store))
}

const values: Record<string, (store: Store, room: Room) => Value> = {
  hroom_house_inner_area: (_store, room) => room.innerArea,
  hroom_house_area: (_store, room) => room.area,
  hroom_actual_price: (_store, room) => room.price,
  hroom_base_price: (_store, room) => room.basePrice,
  hroom_full_address: addressOf,
  hroom_avaliable_date: availableFrom,
  hbiz_house_check_in_begin_time: (store, room) => residents(store, room.id)[0]?.begin,
  hbiz_house_check_in_end_time: (store, room) => residents(store, room.id)[0]?.end,
}

const compare = (one: Value, other: Value) => (one === other ? 0 : one! < other! ? -1 : 1)

/** In the order asked for; rooms without a value come last, either way round. */
export function sortRooms(
  store: Store,
  rooms: Room[],
  { sort = '', order }: { sort?: string; order?: string },
): Room[] {
  const valueOf = values[sort]
  if (!valueOf) return rooms
  const direction = order === 'desc' ? -1 : 1
  const keyed = rooms.map(room => ({ room, value: valueOf(store, room) }))
  const known = keyed
    .filter(({ value }) => value !== undefined)
    .sort((one, other) => direction * compare(one.value, other.value))
  return [...known, ...keyed.filter(({ value }) => value === undefined)].map(({ room }) => room)
}
