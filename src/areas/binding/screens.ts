import type { StarLockStatus } from '@/areas/locks/api/binding'
import type { MeterDetail } from '@/areas/meters/api/detail'
import type { AllocationMode, MeterKind } from '@/areas/meters/codes'
import type { AliasTable } from '@/core/navigation'
import type { DeviceKind } from './codes'
import type { Choice } from './rules/descriptors'
import type { Filling, Terms } from './rules/requests'
import type { Source } from './rules/vendors'

const picker = { route: 'pages/smart-device/selectDevice' } as const

const pickers = {
  'pages/smartDoorLock/selectdoor': picker,
  'pages/smartDoorLock/selectdoorgj': picker,
  'pages/smartDoorLock/selectdoorkjx': picker,
  'pages/smartDoorLock/selectdoorzf': picker,
  'pages/smartDoorLock/selectdoormt': picker,
  'pages/smartDoorLock/selectDoorLook': picker,
  'pages/smartDoorLockSubcontract/selectdoorws': picker,
  'pages/smartDoorLockSubcontract/modifyInfoLumio': picker,
  'pages/smart-meter/selectmeter': picker,
  'pages/smart-meter/selectmetercy': picker,
  'pages/smart-meter/selectmetercyNy': picker,
  'pages/smart-meter/selectmetercyXm': picker,
  'pages/smart-meter/selectmeterPaiNuo': picker,
  'pages/smart-meter/selectmeterTuoQiang': picker,
  'pages/smart-meter/selectmeterFengDian': picker,
  'pages/smart-meter/selectmeterYmxn': picker,
  'pages/smart-meter/selectmeterList': picker,
  'pages/smart-meter/selectmeterRiLi': picker,
  'pages/smart-meter/selectdoorfd': picker,
  'pages/smart-meter/selectdoordwt': picker,
  'pages/smart-meter/selectdoordshibei': picker,
  'pages/smart-meter/selectdoordnayu': picker,
  'pages/smart-meter/selectdoordyidun': picker,
  'pages/smart-meter/selectElectricMeter': picker,
  'pages/smart-meter/smartWater/selectWaterMeter': picker,
}
export type PickerRoute = keyof typeof pickers

export const aliases = {
  ...pickers,
  'pages/smartDoorLock/singleBinding': { route: 'pages/smart-device/singleBinding', query: { kind: 'lock' } },
  'pages/smart-meter/singleMeter': { route: 'pages/smart-device/singleBinding', query: { kind: 'electric' } },
  'pages/smart-meter/smartWater/singleWater': { route: 'pages/smart-device/singleBinding', query: { kind: 'water' } },
  'pages/smartDoorLock/bindBoor': { route: 'pages/smart-device/batchBinding', query: { kind: 'lock' } },
  'pages/smart-meter/bindMeter': { route: 'pages/smart-device/batchBinding', query: { kind: 'electric' } },
  'pages/smart-meter/smartWater/bindWater': { route: 'pages/smart-device/batchBinding', query: { kind: 'water' } },
  'pages/smartDoorLockSubcontract/modifyInfoZtzf': { route: 'pages/smartDoorLock/doorLockInfo' },
  'pages/smart-meter/smartWater/waterInfo': { route: 'pages/smart-meter/meterInfo' },
  'pages/smart-meter/smartWater/scanBindWater': { route: 'pages/smart-meter/scanBindPower', query: { kind: 'water' } },
  'pages/smart-meter/smartWater/water-bind': { route: 'pages/smart-meter/power-bind', query: { kind: 'water' } },
} as const satisfies AliasTable

/** The house that a device is for. `source` names where the binding began, for `bindDeviceGoToBack`. */
export type Site = { houseId: string; fullAddress: string; source?: string }

export type Noted = Pick<Filling, 'terms' | 'remark'> & { pubAllocationMode?: AllocationMode }

export interface DevicePicking {
  source: Source
  /** With it, a Lumio device can also be bound on the spot: over Bluetooth, or by its code. */
  site?: Site
  chosen?: readonly Choice[]
  /** The keys of the devices that other houses have got. */
  taken?: readonly string[]
  /** Several can be chosen, up to so many. */
  maxNum?: number
  /** Only meters that can charge by the time of day. */
  needsMultiRate?: boolean
  /** The row of a batch whose lock is bound at once; the picker writes the lock into it when that is done. */
  row?: Filling
  /** What is entered for the house already, for a meter that is bound by its code. */
  noted?: Noted
}

/** The prices of a batch, or of one of its rows. */
export interface Pricing {
  terms: Terms
  /** Asked for only where it is given. */
  pubAllocationMode?: AllocationMode
}

type ScanQuery = Site & { kind?: MeterKind; authAccountId: string; meterType?: number }
/** With `bindPage` "power-bind" it ends where the binding began; otherwise on the screen that opened it. */
type WifiQuery = { meterId: string; source?: string; bindPage?: 'power-bind' | 'detail' }

declare module '@/core/navigation' {
  interface Screens {
    'pages/smart-device/singleBinding': {
      query: Site & { kind: DeviceKind; meterType?: number; isPubArea?: number; isBatch?: boolean | number }
    }
    'pages/smart-device/batchBinding': { query: { kind: DeviceKind; meterType?: number; source?: string } }
    /** An empty result takes the choice back. */
    'pages/smart-device/selectDevice': { input: DevicePicking; result: Choice[] }

    /** Binds the typed lock to the house of the row, and writes it into the row. True when it has been tried. */
    'pages/smartDoorLock/doorLockInfo': { input: { source: Source; row: Filling }; result: true }
    'pages/smartDoorLockSubcontract/equipmentTipRqCode': { query: { authAccountId: string }; result: string }
    'pages/smartDoorLockSubcontract/equipmentBindingSuccess': {
      input: { lockId: string; sn: string; status?: StarLockStatus }
    }

    'pages/smart-meter/meterInfo': { input: Pricing & { source: Source; isMultiRate?: boolean }; result: Pricing }
    /** A meter whose number is typed. */
    'pages/smart-meter/meterInfoZf': { input: { source: Source; row: Filling; isSubMeter?: boolean }; result: Filling }
    /** Air conditioners as the sub meters of a main meter. */
    'pages/smart-meter/bindSubMeter': { input: Pick<MeterDetail, 'id' | 'houseId' | 'fullAddress' | 'subMeterCount'> }

    'pages/smart-meter/smartWater/addWater': { result: string }
    'pages/smart-meter/scanBindPower': { query: ScanQuery; input?: Noted }
    'pages/smart-meter/power-bind': { query: ScanQuery; input: { code: string; noted?: Noted } }

    'pages/smart-meter/wifi-setting': { query: WifiQuery }
    'pages/smart-meter/bindWifi': { query: WifiQuery }
    'pages/smart-meter/bindWifiIng': { query: WifiQuery; input: { wifiName: string; password: string } }
    'pages/smart-meter/bindWifiError': { query: WifiQuery }
  }
  interface Aliases {
    binding: typeof aliases
  }
}
