// What follows from the records of meters; nothing here changes them.
import { toMac } from '@/areas/devices/rules/mac'
import { MeterModel, MeterRole } from '@/areas/meters/codes'
import { METER_SERVICE } from '@/areas/meters/rules/bluetooth'
import type { SimulatedDevice } from '@/platform/radio/simulated'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { visibleTo } from '../houses/rooms'
import type { Meter, MeterDevice } from './model'

/** The meter, for somebody who may see its house. */
export function findMeter(context: Context, id: string | undefined): Meter {
  const { store, me } = context
  const meter = ownRecord(context, store.meters.get(id), '设备不存在')
  const room = store.houses.rooms.get(meter.roomId)
  return !room || visibleTo(store, me)(room) ? meter : fail('暂无该房源的数据权限')
}

/** Without a kind the electric one. */
export const mainMeterIn = (store: Store, roomId: string, water?: Meter['water']): Meter | undefined =>
  store.meters.by('room', roomId).find(meter => meter.water === water && meter.role === MeterRole.main)

export const subMetersOf = (store: Store, { id, roomId }: Meter): Meter[] =>
  store.meters.by('room', roomId).filter(({ pid }) => pid === id)

const protocols: Record<number, string> = {
  [MeterModel.bluetooth]: 'BLE',
  [MeterModel.wifi]: 'BLE,WiFi',
  [MeterModel.wired]: 'RS485',
  [MeterModel.collector]: 'BLE,WiFi,RS485',
  [MeterModel.water]: 'BLE',
}

export const protocolsOf = ({ type = 0 }: Pick<MeterDevice, 'type'>): string => protocols[type] ?? ''

/** The meters that a phone can talk to. */
export const nearbyMeters = (store: Store): SimulatedDevice[] =>
  store.meters
    .all()
    .filter(meter => protocolsOf(meter).includes('WiFi'))
    .map(({ sn }) => ({ name: `TW_${sn}`, mac: toMac(sn.slice(-12).padStart(12, '0')), service: METER_SERVICE }))
