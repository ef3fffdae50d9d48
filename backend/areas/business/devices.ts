/*
 * Shows the locks, meters and entrance guards of a house to the mobile app's house pages. Handlers
 * find the rooms through the caller's context, read the devices from the store by room or
 * community, and reshape them into entries. A room without a device still gets its row in the
 * lists of locks and meters, with the device fields left out or blank. The small status helpers
 * keep the number codes the same across the lists.
 */
import type { EntranceGuard as EntranceGuardEntry } from '../../../src/areas/devices/api/entrances'
import type { RoomDoorLock, RoomMeter } from '../../../src/areas/houses/api/board'
import type { HouseDoorLock } from '../../../src/areas/locks/api'
import type { HouseElectricMeter, HouseWaterMeter } from '../../../src/areas/meters/api'
import type { Context, Handlers } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { communityOf, findHome, findRoom, isHome } from '../houses/rooms'
import { statusOf } from '../houses/state'
import type { DoorLock, EntranceGuard, Meter } from './model'

/**
 * Takes just isOnline, so locks and meters can share it.
 */
const onlineStatusOf = ({ isOnline }: Pick<DoorLock, 'isOnline'>) => ({
  onlineStatus: isOnline ? 1 : 2,
  onlineStatusName: isOnline ? '在线' : '离线',
})

/**
 * Only the first lock of the room is used; without one the result is undefined, which callers take
 * as no lock bound.
 */
export function doorLockOf(store: Store, roomId: string): RoomDoorLock | undefined {
  const [lock] = store.business.doorLocks.by('room', roomId)
  return (
    lock && { id: lock.id, brand: lock.brand, brandName: lock.brandName, power: lock.power, ...onlineStatusOf(lock) }
  )
}

/**
 * 2 means cut off and 1 means supplied, for electricity as well as water.
 */
const valveStatusOf = ({ isCutOff }: Meter) => (isCutOff ? 2 : 1)

/** Without a kind the electric one. */
export function meterOf(store: Store, roomId: string, water?: Meter['water']): RoomMeter | undefined {
  // An electric meter has no water kind, so leaving the argument out compares undefined with
  // undefined and finds it.
  const meter = store.business.meters.by('room', roomId).find(candidate => candidate.water === water)
  return meter && { id: meter.id, valveStatus: valveStatusOf(meter), ...(water && { meterType: water }) }
}

const MAIN_DOOR = '大门'

/** The doors of a house: its own, and where it is let by room one for each. */
function doorsOf(context: Context, housePid: string): HouseDoorLock[] {
  const { store } = context
  // A room record that is itself the home is named as the main door; the others keep their room
  // name.
  return findHome(context, housePid).rooms.map((room): HouseDoorLock => {
    const lock = doorLockOf(store, room.id)
    const roomName = isHome(room) ? MAIN_DOOR : room.name
    const status = statusOf(store, room)
    // The order matters: brand 0 stands only until the lock's own brand is spread over it. The
    // lock's id arrives as id and doorLockId, while houseId remains the room's. The nested
    // doorLock is a second copy with its place added.
    return {
      houseId: room.id,
      roomName,
      houseStatus: status,
      isBindDoorLock: flag(lock),
      brand: 0,
      ...(lock && { ...lock, doorLockId: lock.id, doorLock: { ...lock, houseId: room.id, housePid, roomName } }),
    }
  })
}

function electricMeterOf({ store }: Context, room: Room): HouseElectricMeter {
  // Matches a meter without a water kind. If there is none, the row ends after the house status.
  const meter = store.business.meters.by('room', room.id).find(({ water }) => !water)
  return {
    houseId: room.id,
    name: room.name,
    roomName: room.name,
    houseStatus: statusOf(store, room),
    ...(meter && {
      electricMeterId: meter.id,
      valveStatus: valveStatusOf(meter),
      onlineStatus: onlineStatusOf(meter).onlineStatus,
      reading: meter.reading,
    }),
  }
}

/**
 * Echoes the kind asked for even when the room has no such meter; waterMeterId is then an empty
 * text rather than absent.
 */
function waterMeterOf({ store }: Context, room: Room, meterType: 1 | 2 | 3): HouseWaterMeter {
  const meter = store.business.meters.by('room', room.id).find(({ water }) => water === meterType)
  return {
    houseId: room.id,
    roomName: room.name,
    houseStatus: statusOf(store, room),
    meterType,
    waterMeterId: meter?.id ?? '',
    ...(meter && {
      valveStatus: valveStatusOf(meter),
      onlineStatus: onlineStatusOf(meter).onlineStatus,
      reading: meter.reading,
    }),
  }
}

/**
 * The paths for whole and shared houses lead to the same doorsOf, where the id is that of the
 * home. The meter lists take room ids and answer in the order received.
 */
export const deviceHandlers: Handlers = {
  '/app2b/house_decentralized/list_house_door_lock': ({ id }: { id: string }, context) => doorsOf(context, id),
  '/app2b/house_centralized/list_house_door_lock_by_house_pid': ({ id }: { id: string }, context) =>
    doorsOf(context, id),
  '/app2b/sd/electric_meter/list_house_electric_meter_simple': ({ idList }: { idList: string[] }, context) =>
    idList.map(id => electricMeterOf(context, findRoom(context, id))),
  '/app2b/sd/water_meter/list_house_water_meter_simple': (
    { houseIdList, meterType }: { houseIdList: string[]; meterType: 1 | 2 | 3 },
    context,
  ) => houseIdList.map(id => waterMeterOf(context, findRoom(context, id), meterType)),

  '/app2b/sd/entrance/guard/list_by_house_pid': ({ id }: { id: string }, context): EntranceGuardEntry[] => {
    const { store, me } = context
    const { home } = findRoom(context, id)
    // Decides whether a resident passes this guard. Type 1 serves the whole community, type 2 one
    // building, and other types one unit: a guard at building 3, unit 2 is listed for a home there
    // but not for one in unit 1. The company is checked too, because the lookup below goes by
    // community alone.
    const isOnTheWay = ({ tenantId, locationType, buildingNo, unit }: EntranceGuard) =>
      tenantId === me.enterprise.tenantId &&
      (locationType === 1 || (buildingNo === home.buildingNo && (locationType === 2 || unit === home.unit)))
    // Building and unit enter the address only when filled in, so a guard for building 3 without a
    // unit ends in 3栋.
    return store.business.entranceGuards
      .by('community', home.communityId)
      .filter(isOnTheWay)
      .map(guard => ({
        ...guard,
        fullAddress: `${communityOf(store, home).name}${guard.buildingNo && `${guard.buildingNo}栋`}${guard.unit && `${guard.unit}单元`}`,
      }))
  },
}
