import { viewMeter, type MeterDetail } from '@/areas/meters/api/detail'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import type { ById } from '@/core/endpoint'
import { flag } from '../../queries'
import { onlineStatusOf } from '../devices/online'
import { placeOf } from '../houses/whereabouts'
import { findMeter, protocolsOf, subMetersOf } from './state'

function view({ id }: ById, context: Context): MeterDetail {
  const { store } = context
  const meter = findMeter(context, id)
  const { brand, sn, name, type } = meter
  return {
    ...{ id, brand, sn, name, type },
    houseId: meter.roomId,
    fullAddress: meter.location ?? placeOf(store, meter.roomId).fullAddress,
    supportedCommProtocols: protocolsOf(meter),
    isNetworkConfigured: flag(meter.isNetworkConfigured),
    onlineStatus: onlineStatusOf(meter).onlineStatus,
    subMeterCount: subMetersOf(store, meter).length,
  }
}

export const meterViewHandlers = [
  ...withRight('mk_smartDevices_electric_ck', [answer(viewMeter.electric, view)]),
  ...withRight('mk_smartDevices_water_ck', [answer(viewMeter.water, view)]),
]
