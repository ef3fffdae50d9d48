// The devices that the vendors hold. Nothing here binds one.
import { deviceNouns, type DeviceKind } from '@/areas/binding/codes'
import { Brand, brandName } from '@/areas/devices/rules/brands'
import { PaymentMode, type WaterKind } from '@/areas/meters/codes'
import type { Mark } from '@/core/marks'
import type { Store } from '../../store'
import type { DoorLock, LockDevice } from '../locks/model'
import type { Meter, MeterDevice } from '../meters/model'
import type { VendorDevice } from '../devices/model'

/** A lock or meter; it has a room while it is bound. */
export type Held = VendorDevice &
  Partial<Pick<DoorLock, 'mac' | 'roomId'> & Pick<Meter, 'water' | 'isCutOff' | 'isSingleRate' | 'location'>> & {
    type?: string | number
  }

export const isBound = (device: Held): boolean => device.roomId !== undefined

/** Meters have no right of their own for it: whoever works with them may bind them. */
export const bindingRights: Record<DeviceKind, Mark> = {
  lock: 'mk_smartDevices_doorLoc_bd',
  electric: 'mk_smartDevices_electric_ck',
  water: 'mk_smartDevices_water_ck',
}

/** Of all companies, the unbound ones first. */
export function devicesOf(store: Store, kind: DeviceKind, brand: number): Held[] {
  const all: Held[] =
    kind === 'lock'
      ? [...store.unboundLocks.all(), ...store.doorLocks.all()]
      : [...store.unboundMeters.all(), ...store.meters.all()].filter(({ water }) => !!water === (kind === 'water'))
  return all.filter(device => device.brand === brand)
}

type Origin = Pick<VendorDevice, 'tenantId' | 'brand' | 'authAccountId' | 'sn'>

function device(store: Store, kind: DeviceKind, origin: Origin): VendorDevice {
  const noun = origin.brand === Brand.plain ? '' : deviceNouns[kind]
  return {
    ...origin,
    id: store.newId(),
    isOnline: true,
    name: `${brandName(kind, origin.brand)}${noun}${origin.sn.slice(-4)}`,
  }
}

export function newLock(store: Store, origin: Origin, more: Partial<LockDevice> = {}): LockDevice {
  const lock = device(store, 'lock', origin)
  return { ...lock, mac: `D400${lock.id.slice(1)}`, power: 100, isActivated: true, isInitialized: true, ...more }
}

export const newMeter = (
  store: Store,
  origin: Origin,
  water: WaterKind | undefined,
  more: Partial<MeterDevice> = {},
): MeterDevice => ({
  ...device(store, water ? 'water' : 'electric', origin),
  ...{ water, paymentMode: PaymentMode.postpaid, overdraft: 0, reading: 0 },
  ...more,
})
