import type { DeviceAuthAccount } from '@/areas/devices/api/accounts'
import { Edition } from '@/areas/devices/codes'
import { Brand, brandOf, type AuthorisedBrand } from '@/areas/devices/rules/brands'
import type { LeqiEntry } from '@/areas/locks/screens'
import type { WaterKind } from '@/areas/meters/codes'
import type { VendorRecord } from '../api/vendors'
import type { DeviceKind } from '../codes'
import type { Choice, Fields, Picker, Typed, Vendor } from './descriptors'
import { lockVendors } from './lockVendors'
import { byDeviceCode, electricVendors, waterVendors } from './meterVendors'

export const vendors: Record<DeviceKind, Record<number, Vendor>> = {
  lock: lockVendors,
  electric: electricVendors,
  water: waterVendors,
}

/** Where devices come from: what they are, and the company's account at their vendor. */
export interface Source {
  kind: DeviceKind
  account: DeviceAuthAccount
  /** Of water meters. */
  meterType?: WaterKind
}

export const plainAccount = (kind: DeviceKind): AuthorisedBrand => ({ ...brandOf(kind, Brand.plain)!, id: '0' })

/** How the lists of devices and houses ask for an account; those for locks also name the company's client there. */
export const accountQuery = ({ kind, account }: Source) => ({
  authAccountId: account.id,
  ...(kind === 'lock' && { xOpenClientId: account.xOpenClientId }),
})

export function vendorOf({ kind, account: { brand, mode } }: Source): Vendor {
  const vendor = vendors[kind][brand]!
  return brand === Brand.yimaxinnuo && mode === Edition.standard ? { code: vendor.code, typed: byDeviceCode } : vendor
}

const keyEndings = { lock: 'Lock', electric: 'ElectricMeter', water: 'WaterMeter' }

/** The key under which a device travels; a batch adds "List". */
export const bodyKey = (kind: DeviceKind, brand: number): string =>
  brand === Brand.hitachi ? 'hitachiAirCondition' : `${vendors[kind][brand]?.code}${keyEndings[kind]}`

/** The devices in one record of a vendor's list. Those inside a house take over its fields, but not what it is known by. */
export function devicesIn({ nested, key }: Picker, record: VendorRecord): Fields[] {
  if (!nested) return [record as Fields]
  const devices = (record[nested] ?? []) as VendorRecord[]
  return devices.map(device => ({ ...record, [key]: undefined, ...device }) as Fields)
}

export const picked = ({ key, shows: [[name]], takes }: Picker, record: Fields): Choice => ({
  key: String(record[key]),
  label: String(record[name] || record[key]),
  fields: Object.fromEntries(Object.entries(takes).map(([field, from]) => [field, record[from] ?? ''])),
  ...(record.peakValley === 0 && { isFlatOnly: true }),
})

export const typedIn = ({ fields }: Typed, text: string): Choice | undefined =>
  text
    ? { key: text, label: text, fields: Object.fromEntries(fields.map(field => [field, text])), isTyped: true }
    : undefined

export const leqiChoice = ({ deviceId, deviceName, lockId }: LeqiEntry): Choice => ({
  key: `${deviceId}/${lockId}`,
  label: `${deviceName} ${lockId}`,
  fields: { deviceId, deviceName, lockId, gwId: deviceId },
})
