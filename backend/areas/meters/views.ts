import { viewCurrentRenterInfo } from '@/areas/meters/api/bills'
import { viewMeter, type MeterDetail } from '@/areas/meters/api/detail'
import type { OfMeter } from '@/areas/meters/api/kinds'
import * as api from '@/areas/meters/api/records'
import { PriceMode, type MeterKind } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'
import type { PageQuery } from '@/core/endpoint'
import { toYuan } from '@/core/money'
import { requireRight, withRight } from '../../checks'
import { addDays } from '../../clock'
import { answer, type Context } from '../../context'
import { flag, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import { isPublicPlace, PUBLIC_AREA } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { renterOf } from './billing'
import { forEachKind } from './kinds'
import { valveStatusOf } from './lists'
import type { Meter, MeterLog } from './model'
import { hundredths } from './prices'
import { hasBluetooth, macOf, meterIn, protocolsOf, runtimeModeOf, tiedTo } from './state'

function toDetail(store: Store, meter: Meter): MeterDetail {
  const { id, brand, sn, name, type, paymentMode, billingMethod, unitPrice, multiRatePrice, reading, overdraft } = meter
  const { guaranteeDeadline, pubAllocationMode, authAccountId, bindTime } = meter
  const room = store.houses.rooms.get(meter.roomId)
  const { onlineStatus } = onlineStatusOf(meter)
  const { renterName, renterPhone } = renterOf(store, meter)
  const subMeterCount = tiedTo(store, meter).length
  return {
    ...{ id, brand, sn, name, type, paymentMode, billingMethod, unitPrice, reading, overdraft, guaranteeDeadline },
    ...{ pubAllocationMode, authAccountId, bindTime, onlineStatus, renterName, renterPhone, subMeterCount },
    ...{ houseId: meter.roomId, houseType: room?.home.houseType, deptId: room?.home.deptId },
    fullAddress: meter.location ?? placeOf(store, meter.roomId).fullAddress,
    supportedCommProtocols: protocolsOf(meter),
    isNetworkConfigured: flag(meter.isNetworkConfigured),
    status: onlineStatus,
    valveStatus: valveStatusOf(meter),
    mac: macOf(meter),
    meterType: meter.water ?? meter.role,
    runtimeMode: runtimeModeOf(store, meter),
    priceMode: multiRatePrice ? PriceMode.multiRate : PriceMode.flat,
    multiRatePrice: multiRatePrice && JSON.stringify(multiRatePrice),
    extraFeeSettingList: meter.extraFees,
    surplusBalance: meter.balance,
    isPubDevice: flag(room && (isPublicPlace(room.home) || room.name === PUBLIC_AREA)),
    isAssociate: subMeterCount > 0,
    extraParam: JSON.stringify({
      isInitialized: flag(!meter.isUninitialized),
      supportBlueDirectCon: flag(hasBluetooth(meter)),
      supportPaymentModeEdit: 1,
    }),
  }
}

const logOf = ({ meterLogs }: Store, { id }: Meter, log: MeterLog['log'], types?: number[]): api.LogEntry[] =>
  meterLogs
    .by('meter', id)
    .filter(entry => entry.log === log && (!types || types.includes(entry.type)))
    .map(entry => ({ ...entry, pending: undefined }))
    .reverse()

const dayUsage = (kind: MeterKind) => (query: OfMeter & PageQuery & api.UsageBounds, context: Context) => {
  const { store } = context
  const meter = meterIn(context, kind, query)
  const what = kind === 'water' ? 'water' : 'power'
  const tied = tiedTo(store, meter).flatMap(({ id }) => store.meterDays.by('meter', id))
  const days = store.meterDays
    .by('meter', meter.id)
    .filter(
      ({ usage }) =>
        usage >= (query[`${what}DayUsageBegin`] ?? 0) && usage <= (query[`${what}DayUsageEnd`] ?? Infinity),
    )
    .map(({ id, createTime, usage }) => {
      const subUsage = hundredths(tied.reduce((sum, day) => sum + (day.createTime === createTime ? day.usage : 0), 0))
      return { id, day: addDays(createTime, -1), totalUsage: usage, ...(tied.length > 0 && { subUsage }) }
    })
  return { dataContent: page(days.reverse(), query) }
}

export const meterViewHandlers = [
  ...forEachKind((kind, marks) =>
    withRight(marks.view, [
      answer(viewMeter[kind], (query, context) => toDetail(context.store, meterIn(context, kind, query))),
      answer(api.listDayUsage[kind], dayUsage(kind)),
      answer(api.listChanges[kind], (query, context) =>
        page(logOf(context.store, meterIn(context, kind, query), 'change', [query.type]), query),
      ),
      answer(api.listDeductions[kind], (query, context) => {
        const rows = context.store.meterDays
          .by('meter', meterIn(context, kind, query).id)
          .filter(({ createTime }) => isWithinDays(createTime, query.dayTimeBegin, query.dayTimeEnd))
          .flatMap(({ id, createTime, reading, usage, charged }) =>
            charged
              ? {
                  ...{
                    id,
                    readTime: createTime,
                    readValue: reading,
                    consumption: usage,
                    renterName: charged.renterName,
                  },
                  ...{ consumptionBalance: toYuan(charged.money), surplusBalance: charged.balance },
                  [kind === 'water' ? 'unitPrice' : 'totalPrice']: charged.price,
                }
              : [],
          )
        return page(rows.reverse(), query)
      }),
    ]),
  ),
  ...withRight(meterMarks.electric.view, [
    answer(api.listDayUsage.withSubMeters, dayUsage('electric')),
    answer(api.listOrders, (query, context) =>
      page(logOf(context.store, meterIn(context, 'electric', query), 'order', query.operationTypeList), query),
    ),
    answer(api.listAlarms, (query, context) =>
      page(logOf(context.store, meterIn(context, 'electric', query), 'alarm'), query),
    ),
  ]),
  answer(viewCurrentRenterInfo, ({ id, type }, context) => {
    const kind = type === 1 ? 'electric' : 'water'
    requireRight(context, meterMarks[kind].view)
    return renterOf(context.store, meterIn(context, kind, { id }))
  }),
]
