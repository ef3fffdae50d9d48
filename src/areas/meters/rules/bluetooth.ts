/*
 * Decides whether an electric meter is reached by Bluetooth, under which name it is found, and
 * what request carries an operation to it. The abilities parsed from a meter's `extraParam` settle
 * the type of link, and that type in turn settles the address. Separately, an operation becomes a
 * command number with its parameters, which is then joined to the meter's id. Nothing is cached:
 * the abilities are parsed anew at each call.
 */
import { RuntimeMode } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { toMac } from '@/areas/devices/rules/mac'
import { parseJsonSafe } from '@/core/text'
import type { MeterBleCommandRequest } from '../api/bluetooth'
import type { PaymentMode } from '../codes'

/** What the Bluetooth road needs of an electric meter. */
export interface BleMeter {
  id: string
  brand: number
  sn: string
  parentSn?: string
  mac?: string
  type?: number | string
  runtimeMode?: number
  /** Its abilities, as JSON. */
  extraParam?: string
}

export const METER_SERVICE = '00002760-08C2-11E1-9073-0E8AC72E1001'
/** Such a meter is reached through the one that it hangs on. */
const CHILD_METER = 206

type Abilities = Partial<Record<'supportBlueDirectCon' | 'supportBlueBroadcast' | 'supportPaymentModeEdit', unknown>>
/**
 * The text "null" is valid JSON, so the fallback after parsing is needed too; without it the
 * destructuring in `bluetoothType` would throw.
 */
const abilitiesOf = ({ extraParam }: BleMeter) => parseJsonSafe<Abilities | null>(extraParam, {}) ?? {}

/** "bluetoothSwitch": the meter has to be woken by an advertisement first. */
export function bluetoothType(meter: BleMeter): 'netWork' | 'bluetooth' | 'bluetoothSwitch' {
  const { supportBlueDirectCon, supportBlueBroadcast } = abilitiesOf(meter)
  // Broadcasting alone isn't enough: without a direct connection the meter stays on the network.
  if (!supportBlueDirectCon) return 'netWork'
  return supportBlueBroadcast ? 'bluetoothSwitch' : 'bluetooth'
}

/** Only such meters are offered the Bluetooth road. */
export const isSetBlePowerLumio = (meter: BleMeter): boolean =>
  meter.brand === Brand.lumio && meter.runtimeMode === RuntimeMode.device

/**
 * Only the number 1 permits the edit, so a Lumio meter without the flag, or with `true` or "1",
 * refuses.
 */
export const refusesPaymentModeEdit = (meter: BleMeter): boolean =>
  meter.brand === Brand.lumio && abilitiesOf(meter).supportPaymentModeEdit !== 1

/** How the meter is found and talked to. */
export function addressOfMeter(meter: BleMeter): { sn: string; deviceId?: string; fixedServiceId?: string } {
  if (bluetoothType(meter) !== 'bluetoothSwitch') return { sn: `LME_${meter.sn}`, deviceId: toMac(meter.mac ?? '') }
  // The type may come as text, so "206" and 206 both take the parent's number: a parent "A7" gives
  // "TW_A7".
  return { sn: `TW_${Number(meter.type) === CHILD_METER ? meter.parentSn : meter.sn}`, fixedServiceId: METER_SERVICE }
}

export type MeterBleOperation =
  | { type: 'syncByBlue' | 'recharge' | 'clear' | 'init' | 'powerOn' }
  | { type: 'powerOff'; valveForcePowerOff?: number }
  | { type: 'MeterReading'; needGenBill: boolean }
  | { type: 'overdraft'; overdraft?: number }
  | { type: 'switching'; overdraft?: number; paymentMode: PaymentMode }

/**
 * `commandOf` looks up `clear`, `init` and `powerOn` by the operation's own name, so these keys
 * must match `MeterBleOperation`.
 */
export const MeterCommand = {
  paymentMode: 3,
  clear: 4,
  powerOn: 6,
  powerOff: 7,
  overdraft: 8,
  init: 10,
  sync: 11,
  read: 12,
  switchToBluetooth: 96,
} as const

function commandOf(operation: MeterBleOperation): Omit<MeterBleCommandRequest, 'meterId' | 'bleMode'> {
  switch (operation.type) {
    case 'powerOff':
      return { cmdType: MeterCommand.powerOff, valveForcePowerOff: operation.valveForcePowerOff ?? 0 }
    case 'MeterReading':
      return { cmdType: MeterCommand.read, extraParam: { needGenBill: operation.needGenBill } }
    case 'overdraft':
      return { cmdType: MeterCommand.overdraft, extraParam: { overdraft: operation.overdraft ?? 0 } }
    case 'switching': {
      const { overdraft = 0, paymentMode } = operation
      return { cmdType: MeterCommand.paymentMode, extraParam: { overdraft, paymentMode } }
    }
    case 'clear':
    case 'init':
    case 'powerOn':
      return { cmdType: MeterCommand[operation.type] }
    // A recharge is booked first; the synchronisation takes it to the meter.
    default:
      // Both `recharge` and `syncByBlue` end here as command 11, and so would a new operation type
      // without a case of its own.
      return { cmdType: MeterCommand.sync }
  }
}

export const requestOf = (meter: BleMeter, operation: MeterBleOperation): MeterBleCommandRequest => ({
  meterId: meter.id,
  bleMode: 1,
  ...commandOf(operation),
})
