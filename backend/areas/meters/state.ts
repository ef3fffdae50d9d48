// What follows from the records of meters; nothing here changes them.
import { toMac } from '@/areas/devices/rules/mac'
import { RuntimeMode } from '@/areas/devices/codes'
import type { OfMeter } from '@/areas/meters/api/kinds'
import { WaterKind, MeterModel, MeterRole, type MeterKind } from '@/areas/meters/codes'
import { METER_SERVICE } from '@/areas/meters/rules/bluetooth'
import { toFen, type Fen } from '@/core/money'
import type { SimulatedDevice } from '@/platform/radio/simulated'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { billsWith } from '../bills/state'
import { visibleTo } from '../houses/rooms'
import type { Meter, MeterDevice, Reading } from './model'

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

export const kindOf = ({ water }: Pick<Meter, 'water'>): MeterKind => (water ? 'water' : 'electric')

/** The meter that a request names, which has to be of the kind whose right was checked. */
export function meterIn(context: Context, kind: MeterKind, query: OfMeter & { id?: string; meterId?: string }): Meter {
  const id = query[`${kind}MeterId`] ?? query.meterId ?? query.id
  const meter = context.store.meters.get(id) ? findMeter(context, id) : undefined
  return meter && kindOf(meter) === kind ? meter : fail('设备不存在', 404)
}

export const runtimeModeOf = (store: Store, meter: Meter): number =>
  meter.runtimeMode ?? store.vendorAccounts.get(meter.authAccountId)?.runtimeMode ?? RuntimeMode.device

/** What is on the meter for the room: all of it, or the room's part of a shared one. */
export const balanceOf = (meter: Meter, roomId: string): Fen =>
  roomId === meter.roomId ? toFen(meter.balance) : (meter.roomBalances?.[roomId] ?? 0)

export const isGuaranteed = (store: Store, { guaranteeDeadline = 0 }: Meter) => guaranteeDeadline > store.now()

/** Its sub meters, or those that share in an outdoor unit. */
export const tiedTo = (store: Store, meter: Meter): Meter[] =>
  meter.role === MeterRole.outdoorUnit
    ? store.meters.all().filter(({ outdoorUnitId }) => outdoorUnitId === meter.id)
    : subMetersOf(store, meter)

/** The outdoor units of which it, or its sub meters, bear a part. */
export const outdoorUnitsOf = (store: Store, meter: Meter): Meter[] => [
  ...new Set([meter, ...subMetersOf(store, meter)].flatMap(one => store.meters.get(one.outdoorUnitId) ?? [])),
]

/** Each share is billed by itself. */
export const billsOfShare = (store: Store, { charges }: Reading['shares'][number]) =>
  charges.flatMap(one => billsWith(store, one))
const billsOfReading = (store: Store, { shares }: Reading) => shares.flatMap(share => billsOfShare(store, share))
export const billOf = (store: Store, reading: Reading): string | undefined => billsOfReading(store, reading)[0]?.id

export const hasBluetooth = (meter: Meter) => protocolsOf(meter).includes('BLE')
export const macOf = ({ sn }: Meter) => sn.slice(-10).padStart(12, 'E')

/** The meters that a phone can talk to. One with Wi-Fi has a second name, under which it is given a network. */
export const nearbyMeters = (store: Store): SimulatedDevice[] =>
  store.meters
    .all()
    .filter(hasBluetooth)
    .flatMap(meter => [
      ...(protocolsOf(meter).includes('WiFi')
        ? [{ name: `TW_${meter.sn}`, mac: toMac(meter.sn.slice(-12).padStart(12, '0')), service: METER_SERVICE }]
        : []),
      { name: `LME_${meter.sn}`, mac: toMac(macOf(meter)) },
    ])

/** The name of the fee that it counts. */
export const subjectOf = ({ water }: Meter) => (!water ? '电费' : water === WaterKind.hot ? '热水费' : '水费')
