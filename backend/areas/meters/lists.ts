import type { RoomMeter } from '@/areas/houses/api/board'
import {
  listHouseElectricMeters,
  listHouseWaterMeters,
  type HouseElectricMeter,
  type HouseWaterMeter,
} from '@/areas/meters/api/houses'
import { ValveStatus } from '@/areas/devices/codes'
import type { WaterKind } from '@/areas/meters/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import type { Room } from '../houses/model'
import { findRoom } from '../houses/rooms'
import { statusOf } from '../houses/state'
import type { Meter } from './model'
import { mainMeterIn } from './state'

export const valveStatusOf = ({ isCutOff, isFaulty }: Meter) =>
  isFaulty ? ValveStatus.notReported : isCutOff ? ValveStatus.cutOff : ValveStatus.open

/** Without a kind the electric one. */
export function meterOf(store: Store, roomId: string, water?: Meter['water']): RoomMeter | undefined {
  const meter = mainMeterIn(store, roomId, water)
  return meter && { id: meter.id, valveStatus: valveStatusOf(meter), ...(water && { meterType: water }) }
}

function electricMeterOf({ store }: Context, room: Room): HouseElectricMeter {
  const meter = mainMeterIn(store, room.id)
  return {
    houseId: room.id,
    name: room.name,
    roomName: room.name,
    houseStatus: statusOf(store, room),
    ...(meter && {
      electricMeterId: meter.id,
      valveStatus: valveStatusOf(meter),
      onlineStatus: onlineStatusOf(meter).onlineStatus,
    }),
  }
}

function waterMeterOf({ store }: Context, room: Room, meterType: WaterKind): HouseWaterMeter {
  const meter = mainMeterIn(store, room.id, meterType)
  return {
    houseId: room.id,
    roomName: room.name,
    houseStatus: statusOf(store, room),
    meterType,
    waterMeterId: meter?.id ?? '',
    ...(meter && {
      valveStatus: valveStatusOf(meter),
      onlineStatus: onlineStatusOf(meter).onlineStatus,
    }),
  }
}

export const meterListHandlers = [
  ...withRight('mk_smartDevices_electric_ck', [
    answer(listHouseElectricMeters, ({ idList }, context) =>
      idList.map(id => electricMeterOf(context, findRoom(context, id))),
    ),
  ]),
  ...withRight('mk_smartDevices_water_ck', [
    answer(listHouseWaterMeters, ({ houseIdList, meterType }, context) =>
      houseIdList.map(id => waterMeterOf(context, findRoom(context, id), meterType)),
    ),
  ]),
]
