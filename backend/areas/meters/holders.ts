// For whom a meter's account is open: whose money is on it, or who pays for what it counts.
import { MeterChange, PaymentMode, RechargeStatus } from '@/areas/meters/codes'
import { toFen, toYuan } from '@/core/money'
import type { Store } from '../../store'
import { payersIn, withForerunners } from './billing'
import { closeUsage } from './closing'
import type { Meter } from './model'
import { moveRoomBalances, noteChange } from './orders'
import { prepayingRooms, sharedMetersOf } from './sharing'

/** `roomId`: of a room that has a balance of its own on a shared meter. */
const holdersOf = (store: Store, meter: Meter, roomId?: string): string[] =>
  (roomId ? meter.roomHolderIds?.[roomId] : meter.holderIds) ??
  store.meterRecharges
    .by('meter', meter.id)
    .findLast(({ status, roomIds }) => status === RechargeStatus.done && (!roomId || roomIds.includes(roomId)))
    ?.bizIds ??
  []

export const isHeldBy = (store: Store, meter: Meter, id: string, roomId?: string): boolean => {
  const holders = holdersOf(store, meter, roomId)
  return withForerunners(store, id).some(one => holders.includes(one))
}

/** What a former tenant has left waits for their checkout; once that is done, the rest is the company's. */
function openAccount(store: Store, meter: Meter, ids: string[], by: string, roomId?: string): void {
  if (!ids.length || ids.some(id => isHeldBy(store, meter, id, roomId))) return
  if (meter.paymentMode !== PaymentMode.prepaid) {
    closeUsage(store, meter, by)
    meter.holderIds = ids
    return
  }
  const money = roomId ? (meter.roomBalances?.[roomId] ?? 0) : toFen(meter.balance)
  const former = holdersOf(store, meter, roomId)
    .flatMap(id => store.tenantContracts.get(id) ?? [])
    .find(({ ended, quit }) => ended && quit?.isSettlement === 0)
  if (former && money) former.keptBalances = [...(former.keptBalances ?? []), { meterId: meter.id, money }]
  const balance = toYuan(toFen(meter.balance) - money)
  if (money) noteChange(store, meter, by, MeterChange.balance, meter.balance, balance, '开户清零')
  meter.balance = balance
  if (!roomId) return void (meter.holderIds = ids)
  moveRoomBalances(meter, [roomId], -money)
  meter.roomHolderIds = { ...meter.roomHolderIds, [roomId]: ids }
}

/** Opens the meter's account for those who pay for it from now on. A shared one has an account for each of `roomIds`. */
export function openMeter(
  store: Store,
  meter: Meter,
  by = '',
  roomIds = prepayingRooms(store, meter).map(({ id }) => id),
) {
  if (!roomIds.length) openAccount(store, meter, payersIn(store, meter.roomId), by)
  for (const roomId of roomIds) openAccount(store, meter, payersIn(store, roomId), by, roomId)
}

/** Opens all accounts that the room has, those on the shared meters of its flat too. */
export function openAccountsOf(store: Store, roomId: string, ids: string[], by: string): void {
  for (const meter of store.meters.by('room', roomId)) openAccount(store, meter, ids, by)
  for (const meter of sharedMetersOf(store, roomId)) openAccount(store, meter, ids, by, roomId)
}
