import type { RoomMeter } from '@/areas/houses/api/board'
import { listHouseElectricMeters, listHouseWaterMeters, type HouseElectricMeter } from '@/areas/meters/api/houses'
import { ValveStatus } from '@/areas/devices/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { findRoom } from '../houses/rooms'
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
    ...(meter && { electricMeterId: meter.id, valveStatus: valveStatusOf(meter) }),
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
      houseIdList.flatMap(id => {
        const houseId = findRoom(context, id).id
        const meter = mainMeterIn(context.store, houseId, meterType)
        return meter ? [{ houseId, meterType, waterMeterId: meter.id, valveStatus: valveStatusOf(meter) }] : []
      }),
    ),
  ]),
]
