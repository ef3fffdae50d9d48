import { listEntranceGuardsOfHouse } from '@/areas/entrances/api'
import { guardPlaceName } from '@/areas/entrances/codes'
import { isAllowRentedDevice } from '@/areas/houses/api/houses'
import type { HouseView } from '@/areas/houses/api/view'
import { listCentralizedHouseDoorLocks, listHouseDoorLocks, type HouseDoorLock } from '@/areas/locks/api/locks'
import { MAIN_DOOR } from '@/areas/locks/rules/locks'
import { waterKindNames, type WaterKind } from '@/areas/meters/codes'
import {
  listHouseElectricMeters,
  listHouseWaterMeters,
  type HouseElectricMeter,
  type HouseWaterMeter,
} from '@/areas/meters/api/houses'
import { placeAt, type Place } from '@/core/navigation'
import { isOk, okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { orDash } from '@/core/text'
import {
  detailSource,
  isLetByRoom,
  isOwnParent,
  isPublicPlace,
  nameOfRoom,
  PUBLIC_AREA,
  wholeHouseId,
} from '@/areas/houses/rules/identity'
import { meterState } from '@/areas/houses/rules/quickLinks'
import { stateLook, type StateLook } from '@/core/codes'
import { onlineStates, OnlineStatus, type ValveStatus } from '../codes'
import { brandName } from '../rules/brands'
import { HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'

/** A device, or the place where one is missing. */
export interface DeviceRow {
  id: string
  name: string
  tag?: StateLook
  lines: readonly (readonly [label: string, text: string])[]
  /** Its detail, or where it is bound; nothing where the person may not bind. */
  place?: Place
}

export interface DeviceSite {
  house: HouseView
  /** All rooms that are known of the house: one of them may not tell the others. */
  rooms: HouseView['roomList']
  /** The house is the person's to change. */
  mayEdit: boolean
  /** From this charge on a lock counts as low, in percent. */
  lowBattery: number
}

const unbound = { tag: { tone: 'off', text: '未绑定' }, lines: [] } as const

const hasRooms = (house: HouseView) =>
  isLetByRoom(house) || (isPublicPlace(house) && house.rentalMode === RentalMode.byRoom)

/** Where in a house that is let by room the device belongs. */
function addressOf(house: HouseView, roomName: string): string {
  const { pubFullAddress, fullAddress } = house
  if (!hasRooms(house) || !pubFullAddress || !roomName) return fullAddress
  if (roomName === MAIN_DOOR) return pubFullAddress
  return pubFullAddress + nameOfRoom(roomName)
}

async function convert<From, To>(request: Promise<Envelope<From>>, toRows: (data: From) => To): Promise<Envelope<To>> {
  const { data, ...reply } = await request
  return isOk(reply) && data ? { ...reply, data: toRows(data) } : reply
}

function lockRow(
  { house, mayEdit, lowBattery }: DeviceSite,
  roomName: string,
  houseId: string | undefined,
  lock: HouseDoorLock['doorLock'],
): DeviceRow {
  if (!lock?.id) {
    const mayBind = mayEdit && hasMark('mk_smartDevices_doorLoc_bd')
    const query = { fullAddress: addressOf(house, roomName), isBatch: true, source: detailSource(house) }
    const place = houseId && mayBind ? placeAt('pages/smartDoorLock/singleBinding', { houseId, ...query }) : undefined
    return { ...unbound, id: roomName, name: roomName, place }
  }
  const isLow = lock.onlineStatus === OnlineStatus.online && lock.power !== undefined && lock.power < lowBattery
  return {
    id: roomName,
    name: roomName,
    tag: isLow
      ? { tone: 'overdue', text: `电量低于${lowBattery}%` }
      : stateLook(onlineStates, lock.onlineStatus, lock.onlineStatusName),
    lines: [
      ['品牌：', lock.brandName || brandName('lock', lock.brand)],
      ...(lock.power === undefined ? [] : [['电量：', `${lock.power}%`] as const]),
    ],
    place: placeAt('pages/plugin/smartDoorLockDetail', { houseId, id: lock.id }),
  }
}

/**
 * A house let whole has its own lock; where rooms are let, every door is asked for.
 * Companies may keep the locks of those who rent from their staff.
 */
async function locks(site: DeviceSite): Promise<Envelope<DeviceRow[]>> {
  const { house, rooms } = site
  const { id, housePid, houseType, roomName, doorLock, status } = house
  const seesLet = (await isAllowRentedDevice()).data !== false
  if (!hasRooms(house)) {
    const own = lockRow(site, isPublicPlace(house) ? roomName : MAIN_DOOR, id, doorLock)
    return { code: 200, data: seesLet || status !== RoomStatus.let ? [own] : [] }
  }
  // Of the doors of a project's suite only the names are told. No lock is bound to another room than its own.
  const placeBehind = (name: string): string | undefined =>
    name === MAIN_DOOR || name === PUBLIC_AREA
      ? housePid
      : (rooms.find(room => room.roomName === name)?.id ?? (isPublicPlace(house) ? id : undefined))
  const toRow = ({ roomName: name, houseId, doorLock: lock }: HouseDoorLock) =>
    lockRow(site, name, houseId || placeBehind(name), lock)
  return convert(
    (houseType === HouseType.shared ? listHouseDoorLocks : listCentralizedHouseDoorLocks)({ id: housePid }),
    doors => doors.filter(({ houseStatus }) => seesLet || houseStatus !== RoomStatus.let).map(toRow),
  )
}

const guards = ({ house }: DeviceSite) =>
  convert(listEntranceGuardsOfHouse({ id: wholeHouseId(house) }), entries =>
    entries.map((guard): DeviceRow => ({
      id: guard.id,
      name: `${guardPlaceName(guard.locationType)}：${guard.fullAddress}`,
      lines: [
        ['设备品牌：', orDash(guard.brandName)],
        ['设备序列号：', orDash(guard.sn)],
        ['设备编码：', orDash(guard.uuid)],
      ],
      place: placeAt('pages/smart-entrance/detail', { id: guard.id, houseId: house.id }),
    })),
  )

/** Nothing where the list doesn't tell it. */
const supplyTag = (kind: 'electric' | 'water', id: string, valveStatus?: ValveStatus): StateLook | undefined =>
  valveStatus === undefined ? undefined : meterState({ id, valveStatus }, kind)

/** Where a house has meters. The gateway may tell of bound ones alone, and not of the place. */
interface MeterPlace {
  houseId: string
  /** Empty where the house is one place. */
  name: string
}

/** A room and what it shares with the others. */
function placesOf(house: HouseView): MeterPlace[] {
  const { id, housePid, roomName } = house
  if (!isLetByRoom(house)) return [{ houseId: id, name: isPublicPlace(house) ? roomName : '' }]
  const shared = { houseId: housePid, name: PUBLIC_AREA }
  return isOwnParent(house) ? [shared] : [shared, { houseId: id, name: roomName }]
}
const idsOf = ({ id, housePid }: HouseView) => [...new Set([housePid, id])].filter(Boolean)

function electricRow(
  { house, mayEdit }: DeviceSite,
  { houseId, name }: MeterPlace,
  meter?: HouseElectricMeter,
): DeviceRow {
  if (!meter?.electricMeterId) {
    const query = {
      houseId,
      fullAddress: addressOf(house, name),
      isPubArea: name === PUBLIC_AREA ? 1 : undefined,
      source: detailSource(house),
    }
    const place = mayEdit ? placeAt('pages/smart-meter/singleMeter', query) : undefined
    return { ...unbound, id: houseId, name: name || '电表', place }
  }
  return {
    id: meter.electricMeterId,
    name: name || meter.name || '电表',
    tag: supplyTag('electric', meter.electricMeterId, meter.valveStatus),
    lines: [],
    place: placeAt('pages/smart-meter/detail', { id: meter.electricMeterId }),
  }
}

function electricMeters(site: DeviceSite) {
  const idList = idsOf(site.house)
  return convert(listHouseElectricMeters({ idList }), meters => {
    const places = placesOf(site.house)
    // Asked of one place alone, whatever comes is its own.
    const isIn = (houseId: string) => meters.some(meter => idList.length === 1 || meter.houseId === houseId)
    const without = places.filter(({ houseId }) => !isIn(houseId))
    // A house that is one place calls its meters by their own names.
    const placeOf = ({ houseId, roomName }: HouseElectricMeter) => ({ houseId, name: places[0]!.name && roomName })
    return [
      ...meters.map(meter => electricRow(site, placeOf(meter), meter)),
      ...without.map(place => electricRow(site, place)),
    ]
  })
}

function waterRow(
  { house, mayEdit }: DeviceSite,
  { houseId, name: placeName }: MeterPlace,
  meterType: WaterKind,
  meter: HouseWaterMeter | undefined,
): DeviceRow {
  const name = [placeName, waterKindNames[meterType]].filter(Boolean).join(' · ')
  const id = `${houseId}/${meterType}`
  if (!meter?.waterMeterId) {
    const query = { houseId, fullAddress: addressOf(house, placeName), meterType, source: detailSource(house) }
    const place = mayEdit ? placeAt('pages/smart-meter/smartWater/singleWater', query) : undefined
    return { ...unbound, id, name, place }
  }
  return {
    id,
    name,
    tag: supplyTag('water', meter.waterMeterId, meter.valveStatus),
    lines: [],
    place: placeAt('pages/smart-meter/smartWater/detail', { id: meter.waterMeterId, meterType }),
  }
}

/** Every kind is asked for by itself; one that doesn't come is left out, unless all of them fail. */
async function waterMeters(site: DeviceSite): Promise<Envelope<DeviceRow[]>> {
  const houseIdList = idsOf(site.house)
  const replies = await Promise.all(
    ([1, 2, 3] as const).map(async meterType => {
      const reply = await okReply(listHouseWaterMeters({ houseIdList, meterType }))
      return { meterType, meters: reply && (reply.data ?? []) }
    }),
  )
  if (replies.every(({ meters }) => !meters)) return { msg: '网络错误' }
  const rows = placesOf(site.house).flatMap(place =>
    replies.flatMap(({ meterType, meters }): DeviceRow | [] => {
      if (!meters) return []
      const own = meters.findLast(({ houseId }) => houseId === place.houseId)
      // Asked of one place alone, whatever comes is its own.
      return waterRow(site, place, meterType, own ?? (houseIdList.length === 1 ? meters[0] : undefined))
    }),
  )
  return { code: 200, data: rows }
}

export interface DeviceKind {
  load: (site: DeviceSite) => Promise<Envelope<DeviceRow[]>>
  emptyText: string
}

/** By the number of the list; gas meters are kept elsewhere. */
export const deviceKinds: Record<number, DeviceKind | undefined> = {
  6: { load: locks, emptyText: '暂无门锁' },
  7: { load: guards, emptyText: '小区/楼栋/单元还未绑定门禁哦~' },
  1: { load: electricMeters, emptyText: '暂无电表' },
  2: { load: waterMeters, emptyText: '暂无水表' },
}
