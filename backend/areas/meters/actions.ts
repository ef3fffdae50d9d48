/*
 * Binds meters to rooms and takes them out again. A vendor's meter moves between two tables, the
 * bound and the unbound ones, and keeps its id on the way. Binding adds what belongs to the room,
 * such as role, price and holders; unbinding settles the account, clears what hangs on the meter
 * and keeps the bare device.
 */
import { Brand } from '@/areas/devices/rules/brands'
import { AllocationMode, BillingMethod, MeterRole } from '@/areas/meters/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Meter, MeterDevice } from './model'
import { mainMeterIn, subMetersOf } from './state'
import { payersIn } from './billing'
import { dropReadings, refuseWhileAwaited, settleAccount } from './closing'

/** Puts a meter into a house. One that waited among the unbound ones leaves them. */
export function bindMeter(
  store: Store,
  roomId: string,
  device: MeterDevice,
  more: Partial<Meter> & Pick<Meter, 'unitPrice'>,
): Meter {
  const { role = MeterRole.main } = more
  // A room has one main meter for water and one for electricity; sub meters are not held to this.
  if (role === MeterRole.main && mainMeterIn(store, roomId, device.water))
    fail(`该房源已绑定${device.water ? '水表' : '电表'}，请先解绑`)
  const waiting = store.unboundMeters.get(device.id)
  if (waiting) store.unboundMeters.remove(waiting)
  const bindTime = store.now()
  // `more` is spread last, so anything the caller gives wins over the defaults. The first reading
  // falls back to the device's own when `more` has none.
  return store.meters.add({
    ...device,
    ...{ roomId, role, bindTime, remark: '', balance: 0, isCutOff: false, extraFees: [] },
    ...{ billingMethod: BillingMethod.counter, pubAllocationMode: AllocationMode.separately },
    lastRead: { value: more.reading ?? device.reading, time: bindTime },
    holderIds: { [roomId]: payersIn(store, roomId) },
    ...more,
  })
}

/** Its sub meters go with it, and its recharges stay with their contracts and stays; a vendor's meter can be bound anew. */
export function unbindMeter(store: Store, meter: Meter): void {
  // Sub meters go first, while the main meter they are found by is still there.
  for (const sub of subMetersOf(store, meter)) unbindMeter(store, sub)
  // Comes before this meter's own rows are touched, so a refusal leaves them whole.
  refuseWhileAwaited(store, meter)
  // The rows are copied into a new array, since removing them changes what is being walked.
  for (const row of [...store.meterLogs.by('meter', meter.id)]) store.meterLogs.remove(row)
  // The meter they point to is about to go, so each recharge notes the company, the room and the
  // kind itself.
  for (const row of [...store.meterRecharges.by('meter', meter.id)])
    store.meterRecharges.change(row, {
      meterId: '',
      unbound: { tenantId: meter.tenantId, roomId: meter.roomId, water: meter.water },
    })
  // Settling needs the meter's data, so it runs before the meter is removed.
  settleAccount(store, meter, '', '已解绑')
  dropReadings(store, meter)
  // Meters that name this one as their outdoor unit would otherwise point to a meter that is gone.
  for (const other of store.meters.all()) if (other.outdoorUnitId === meter.id) other.outdoorUnitId = undefined
  for (const row of [...store.meterDays.by('meter', meter.id)]) store.meterDays.remove(row)
  store.meters.remove(meter)
  // A plain meter ends here and is not kept for binding anew.
  if (meter.brand === Brand.plain) return
  // Fields are picked by name, so room, role, price, balance and holders stay behind. The reading
  // comes along, and a later binding can start from it.
  const { id, tenantId, brand, authAccountId, sn, name, address, isOnline, water, type } = meter
  const { isNetworkConfigured, isSingleRate, paymentMode, overdraft, reading } = meter
  store.unboundMeters.add({
    ...{ id, tenantId, brand, authAccountId, sn, name, address, isOnline, water, type },
    ...{ isNetworkConfigured, isSingleRate, paymentMode, overdraft, reading },
  })
}
