import { listEntranceGuardsOfHouse } from '@/areas/entrances/api'
import { guardPlaceName } from '@/areas/entrances/codes'
import { isAllowRentedDevice } from '@/areas/houses/api/houses'
import type { HouseView } from '@/areas/houses/api/view'
import { listCentralizedHouseDoorLocks, listHouseDoorLocks, type HouseDoorLock } from '@/areas/locks/api/locks'
import { MAIN_DOOR } from '@/areas/locks/rules/locks'
import { waterKindNames } from '@/areas/meters/codes'
import { listHouseElectricMeters, listHouseWaterMeters, type HouseWaterMeter } from '@/areas/meters/api/houses'
import { placeAt, type Place } from '@/core/navigation'
import { isOk, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { orDash } from '@/core/text'
import { detailSource, isLetByRoom, isPublicPlace, PUBLIC_AREA } from '@/areas/houses/rules/identity'
import type { StateLook } from '@/core/codes'
import { OnlineStatus, ValveStatus } from '../codes'
import { HouseType, RoomStatus } from '@/areas/houses/codes'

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
  /** The house is the person's to change. */
  mayEdit: boolean
  /** From this charge on a lock counts as low, in percent. */
  lowBattery: number
}

const unbound = { tone: 'off', text: '未绑定' } as const

/** Where in a house that is let by room the device belongs. */
const addressOf = ({ pubFullAddress, fullAddress }: HouseView, roomName: string) =>
  pubFullAddress && roomName !== MAIN_DOOR
    ? `${pubFullAddress}${roomName}${roomName === PUBLIC_AREA ? '' : '间'}`
    : fullAddress

async function convert<From, To>(request: Promise<Envelope<From>>, toRows: (data: From) => To): Promise<Envelope<To>> {
  const { data, ...reply } = await request
  return isOk(reply) && data ? { ...reply, data: toRows(data) } : reply
}

function lockRow(
  { house, mayEdit, lowBattery }: DeviceSite,
  roomName: string,
  houseId: string,
  lock: HouseDoorLock['doorLock'],
): DeviceRow {
  if (!lock?.id) {
    const mayBind = mayEdit && hasMark('mk_smartDevices_doorLoc_bd')
    const query = { houseId, fullAddress: addressOf(house, roomName), isBatch: true, source: detailSource(house) }
    return {
      id: houseId,
      name: roomName,
      tag: unbound,
      lines: [],
      place: mayBind ? placeAt('pages/smartDoorLock/singleBinding', query) : undefined,
    }
  }
  const isOnline = lock.onlineStatus === OnlineStatus.online
  const isLow = isOnline && lock.power !== undefined && lock.power < lowBattery
  return {
    id: houseId,
    name: roomName,
    tag: {
      tone: !isOnline ? 'off' : isLow ? 'overdue' : 'let',
      text: isLow ? `电量低于${lowBattery}%` : lock.onlineStatusName,
    },
    lines: [
      ['品牌：', lock.brandName],
      ['电量：', lock.power === undefined ? '-' : `${lock.power}%`],
    ],
    place: placeAt('pages/plugin/smartDoorLockDetail', { houseId, id: lock.id }),
  }
}

/**
 * A house let whole has its own lock; where rooms are let, every door is asked for.
 * Companies may keep the locks of those who rent from their staff.
 */
async function locks(site: DeviceSite): Promise<Envelope<DeviceRow[]>> {
  const { house } = site
  const { id, housePid, houseType, roomName, doorLock, status } = house
  const seesLet = (await isAllowRentedDevice().catch(() => undefined))?.data !== false
  if (!isLetByRoom(house)) {
    const own = lockRow(site, isPublicPlace(house) ? roomName : MAIN_DOOR, id, doorLock)
    return { code: 200, data: seesLet || status !== RoomStatus.let ? [own] : [] }
  }
  const toRow = (door: HouseDoorLock) => lockRow(site, door.roomName, door.houseId, door.doorLock)
  return convert(
    (houseType === HouseType.shared ? listHouseDoorLocks : listCentralizedHouseDoorLocks)({ id: housePid }),
    doors => doors.filter(({ houseStatus }) => seesLet || houseStatus !== RoomStatus.let).map(toRow),
  )
}

const guards = ({ house }: DeviceSite) =>
  convert(listEntranceGuardsOfHouse({ id: house.housePid }), entries =>
    entries.map((guard): DeviceRow => ({
      id: guard.id,
      name: `${guardPlaceName(guard.locationType)}：${guard.fullAddress}`,
      lines: [
        ['设备品牌：', orDash(guard.brandName) ?? '-'],
        ['设备序列号：', orDash(guard.sn) ?? '-'],
        ['设备编码：', orDash(guard.uuid) ?? '-'],
      ],
      place: placeAt('pages/smart-entrance/detail', { id: guard.id, houseId: house.id }),
    })),
  )

/** Nothing where the state isn't known. */
const supplyTag = (valve: ValveStatus | undefined, on: string, off: string): StateLook | undefined =>
  valve === undefined
    ? undefined
    : valve === ValveStatus.cutOff
      ? { tone: 'off', text: off }
      : { tone: 'let', text: on }

/** The meters of a room and of what it shares with the others. */
const metered = ({ id, housePid }: HouseView) => [...new Set([housePid, id])].filter(Boolean)

const electricMeters = ({ house, mayEdit }: DeviceSite) =>
  convert(listHouseElectricMeters({ idList: metered(house) }), entries =>
    entries.map((entry): DeviceRow => {
      const { houseId, roomName, electricMeterId, valveStatus } = entry
      if (!electricMeterId) {
        const query = {
          houseId,
          fullAddress: addressOf(house, roomName),
          isPubArea: roomName === PUBLIC_AREA ? 1 : undefined,
          source: detailSource(house),
        }
        return {
          id: houseId,
          name: roomName,
          tag: unbound,
          lines: [],
          place: mayEdit ? placeAt('pages/smart-meter/singleMeter', query) : undefined,
        }
      }
      return {
        id: houseId,
        name: roomName,
        tag: supplyTag(valveStatus, '供电中', '已断电'),
        lines: [],
        place: placeAt('pages/smart-meter/detail', { id: electricMeterId }),
      }
    }),
  )

function waterRow({ house, mayEdit }: DeviceSite, entry: HouseWaterMeter): DeviceRow {
  const { houseId, roomName, meterType, waterMeterId, valveStatus } = entry
  const name = `${roomName} · ${waterKindNames[meterType]}`
  const id = `${houseId}/${meterType}`
  if (!waterMeterId) {
    const query = { houseId, fullAddress: addressOf(house, roomName), meterType, source: detailSource(house) }
    return {
      id,
      name,
      tag: unbound,
      lines: [],
      place: mayEdit ? placeAt('pages/smart-meter/smartWater/singleWater', query) : undefined,
    }
  }
  return {
    id,
    name,
    tag: supplyTag(valveStatus, '供水中', '已断水'),
    lines: [],
    place: placeAt('pages/smart-meter/smartWater/detail', { id: waterMeterId, meterType }),
  }
}

/** Every kind is asked for by itself; one that doesn't come counts as none, unless all of them fail. */
async function waterMeters(site: DeviceSite): Promise<Envelope<DeviceRow[]>> {
  const houseIdList = metered(site.house)
  const kinds = [1, 2, 3] as const
  const replies = await Promise.all(
    kinds.map(meterType => listHouseWaterMeters({ houseIdList, meterType }).catch(() => undefined)),
  )
  if (!replies.some(isOk)) return { msg: '网络错误' }
  const entries = replies.flatMap(reply => (isOk(reply) ? (reply?.data ?? []) : []))
  const rows = houseIdList.flatMap(houseId => entries.filter(entry => entry.houseId === houseId))
  return { code: 200, data: rows.map(entry => waterRow(site, entry)) }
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
