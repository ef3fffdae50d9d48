// For whom a meter's account is open: whose money is on it, or who pays for what it counts.
import { MeterChange } from '@/areas/meters/codes'
import type { Store } from '../../store'
import { payersIn, withForerunners } from './billing'
import { closeUsage, keepForCheckout, toSettleWith } from './closing'
import type { Meter } from './model'
import { addMoney, noteChange } from './orders'
import { prepayingRooms, sharedMetersOf } from './sharing'
import { balanceOf } from './state'

export const isHeldBy = (store: Store, { holderIds }: Meter, id: string, roomId: string): boolean =>
  withForerunners(store, id).some(one => holderIds[roomId]?.includes(one))

/** What others have left waits for their checkout; where there is none to come, the rest is the company's. */
function openAccount(store: Store, meter: Meter, roomId: string, ids: string[], by: string): void {
  if (!ids.length || ids.some(id => isHeldBy(store, meter, id, roomId))) return
  closeUsage(store, meter, by)
  const money = balanceOf(meter, roomId)
  if (money) {
    keepForCheckout(toSettleWith(store, meter.holderIds[roomId]), meter.id, money)
    const before = meter.balance
    addMoney(meter, -money, roomId === meter.roomId ? [] : [roomId])
    noteChange(store, meter, by, MeterChange.balance, before, meter.balance, '开户清零')
  }
  meter.holderIds[roomId] = ids
}

/** Opens the meter's account for those who pay for it from now on. A shared one has an account for each of `roomIds`. */
export function openMeter(
  store: Store,
  meter: Meter,
  by = '',
  roomIds = prepayingRooms(store, meter).map(({ id }) => id),
) {
  for (const roomId of roomIds.length ? roomIds : [meter.roomId])
    openAccount(store, meter, roomId, payersIn(store, roomId), by)
}

/** Opens all accounts that the room has, those on the shared meters of its flat too. */
export function openAccountsOf(store: Store, roomId: string, ids: string[], by: string): void {
  const shared = sharedMetersOf(store, roomId).filter(meter =>
    prepayingRooms(store, meter).some(({ id }) => id === roomId),
  )
  for (const meter of [...store.meters.by('room', roomId), ...shared]) openAccount(store, meter, roomId, ids, by)
}
