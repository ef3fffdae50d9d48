import type { GeneratedCommand, RelayReply } from '@/areas/devices/api/commands'
import { change, type ById } from '@/core/endpoint'

export interface MeterBleCommandRequest {
  meterId: string
  cmdType: number
  /** 0 for the command that switches the meter to Bluetooth, else 1. */
  bleMode: number
  /** Of that command: 0 on an iPhone, else 1. */
  bleModeAsc?: number
  extraParam?: object
  valveForcePowerOff?: number
}

/** An operation, whose frames are then fetched one by one; or a scene of the queue, whose first frame is the reply. */
export const createStarBleOperation = change<
  MeterBleCommandRequest | { cmdScene: number; id: string; extraParam?: object },
  GeneratedCommand
>('/app2b/sd/electric_meter/star_blue_operation')

/** `cmd` is empty when the operation has no further frame. */
export const getStarNextCmd = change<ById, { cmd?: string }>('/app2b/sd/electric_meter/get_star_next_cmd', {
  repeatable: true,
})

export interface MeterAnswer {
  meterId: string
  /** In an operation, in upper case. */
  resCmd?: string
  /** In a scene of the queue, with the rest. */
  respContent?: string
  preGatewayId?: string
  deviceId?: string
  ssid?: string
  pwd?: string
}

/** In an operation an empty reply means that the meter has more to say. */
export const checkStarBleResult = change<MeterAnswer, RelayReply | undefined>(
  '/app2b/sd/electric_meter/check_star_ble_suc',
  { repeatable: true },
)

/** `cmd` is advertised to a meter that has to be switched to Bluetooth first. */
export const getStarSwitchCmd = change<MeterBleCommandRequest, { cmd?: string }>(
  '/app2c/electric_meter/star_switch_ble_mode',
  { repeatable: true },
)

/** Announces a command to a water meter; `getStarWaterNextCmd` then makes it. */
export const createStarWaterBleOperation = change<object>('/app2b/sd/water_meter/star_blue_operation', {
  repeatable: true,
})
export const getStarWaterNextCmd = change<ById & { cmdScene: number; extraParam?: object }, GeneratedCommand>(
  '/app2b/sd/water_meter/get_star_next_cmd',
  { repeatable: true },
)
export const checkStarWaterBleResult = change<MeterAnswer, RelayReply>('/app2b/sd/water_meter/check_star_ble_suc', {
  repeatable: true,
})
