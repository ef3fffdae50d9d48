import { DeviceKeyword, type DeviceSearch } from '@/areas/devices/rules/search'
import type { Context } from '../../context'
import type { Store } from '../../store'
import { matcher } from '../houses/criteria'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { addressOf, visibleTo } from '../houses/rooms'
import { is } from '../../queries'
import { findContract } from '../tenantContracts/actions'

interface Device {
  roomId: string
  sn: string
}

/** The same searches by the numbers that the search box of houses gives them. */
const houseKeywords: Record<number, number> = {
  [DeviceKeyword.houseNumber]: 1,
  [DeviceKeyword.address]: 2,
  [DeviceKeyword.doorplate]: 3,
  [DeviceKeyword.tenantName]: 4,
  [DeviceKeyword.tenantPhone]: 5,
  [DeviceKeyword.occupantName]: 10,
  [DeviceKeyword.occupantPhone]: 11,
}

function isMentioned(store: Store, device: Device, room: Room, keyword: string, kind: number): boolean {
  if (kind === DeviceKeyword.serial) return device.sn.toLowerCase().includes(keyword.toLowerCase())
  if (kind === DeviceKeyword.project) return !!room.home.projectId && addressOf(store, room).includes(keyword)
  if (kind !== DeviceKeyword.anywhere) return mentions(store, room, keyword, houseKeywords[kind] ?? 0)
  return Object.values(DeviceKeyword).some(other => other !== kind && isMentioned(store, device, room, keyword, other))
}

/** Whether a lock or meter is the person's to see and meets what the query asks of its house. */
export function deviceMatcher(context: Context, query: DeviceSearch): (device: Device) => boolean {
  const { store, me } = context
  const { cityId, areaId, townId, deptId, maintainerId, houseType, contractId, fuzzyKeyword } = query
  const isVisible = visibleTo(store, me)
  const isThere = matcher(store, { cityId, areaId, townId, deptId, maintainerId })
  const rented = contractId ? findContract(context, contractId).roomIds : undefined
  return device => {
    const room = store.houses.rooms.get(device.roomId)
    return (
      room?.home.tenantId === me.enterprise.tenantId &&
      isVisible(room) &&
      isThere(room) &&
      is(houseType, room.home.houseType) &&
      (!rented || rented.includes(room.id)) &&
      (!fuzzyKeyword || isMentioned(store, device, room, fuzzyKeyword, Number(query.fuzzyQueryType ?? 0)))
    )
  }
}
