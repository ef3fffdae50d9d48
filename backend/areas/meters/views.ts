/*
 * Serves what staff read about water and electric meters: the detail of one meter, its logged
 * changes, orders and alarms, its daily deductions, and the renter that goes with it. A handler
 * gets its meter from `meterIn` by kind and query, then shapes stored records into a reply, paged
 * where it is a list. Detail, changes and deductions are set up per kind through `forEachKind`,
 * while orders and alarms are registered for electric meters alone. `withRight` guards these
 * groups; the renter lookup learns the kind from its query, so it checks the right itself.
 */
import { viewCurrentRenterInfo } from '@/areas/meters/api/bills'
import { viewMeter, type MeterDetail } from '@/areas/meters/api/detail'

import * as api from '@/areas/meters/api/records'
import { FAULTY, PriceMode } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'

import { toYuan } from '@/core/money'
import { requireRight, withRight } from '../../checks'

import { answer } from '../../context'
import { flag, isAmong, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import { communityOf, isHome, isLettable } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { paymentAccountOf, personOf, renterOf, usualBearer } from './billing'
import { forEachKind } from './kinds'
import { valveStatusOf } from './lists'
import type { Meter, MeterLog } from './model'
import { prepayingRooms } from './sharing'
import { balanceOf, hasBluetooth, macOf, meterIn, protocolsOf, runtimeModeOf, tiedTo } from './state'

function toDetail(store: Store, meter: Meter): MeterDetail {
  const { id, brand, sn, name, type, paymentMode, billingMethod, unitPrice, multiRatePrice, overdraft } = meter
  const { guaranteeDeadline, pubAllocationMode, authAccountId, bindTime } = meter
  // The room may not be found, so what is read from it below is optional: city, area, doorplate
  // and room name fall back to an empty string, while house type, department and alias stay
  // undefined.
  const room = store.houses.rooms.get(meter.roomId)
  const community = room && communityOf(store, room.home)
  const { onlineStatus } = onlineStatusOf(meter)
  const { renterName, renterPhone } = renterOf(store, meter.roomId)
  // In here `id`, `name`, `renterName` and `renterPhone` belong to the prepaying room and its
  // usual bearer, and shadow those of the meter and its own room.
  const roomList = prepayingRooms(store, meter).map(({ id, name }) => {
    const { name: renterName, phone: renterPhone } = personOf(store, id, usualBearer(store, id))
    return { id, roomName: name, renterName, renterPhone, surplusBalance: toYuan(balanceOf(meter, id)) }
  })
  const subMeterCount = tiedTo(store, meter).length
  // A faulty meter has FAULTY as its `status` even while online; `onlineStatus` still tells the
  // connection. The meter's own `location` wins over the address of its room.
  return {
    ...{ id, brand, sn, name, type, paymentMode, billingMethod, unitPrice, overdraft, guaranteeDeadline },
    ...{ pubAllocationMode, authAccountId, bindTime, onlineStatus, renterName, renterPhone, subMeterCount },
    ...{ houseId: meter.roomId, houseType: room?.home.houseType, deptId: room?.home.deptId },
    houseAlias: room?.home.alias,
    fullAddress: meter.location ?? placeOf(store, meter.roomId).fullAddress,
    ...{ cityName: community?.cityName ?? '', areaName: community?.areaName ?? '' },
    ...{ doorplate: room?.home.doorplate ?? '', roomName: room && !isHome(room) ? room.name : '' },
    ...paymentAccountOf(store, meter.roomId),
    supportedCommProtocols: protocolsOf(meter),
    isNetworkConfigured: flag(meter.isNetworkConfigured),
    status: meter.isFaulty ? FAULTY : onlineStatus,
    valveStatus: valveStatusOf(meter),
    mac: macOf(meter),
    meterType: meter.water ?? meter.role,
    runtimeMode: runtimeModeOf(store, meter),
    priceMode: multiRatePrice ? PriceMode.multiRate : PriceMode.flat,
    multiRatePrice: multiRatePrice && JSON.stringify(multiRatePrice),
    extraFeeSettingList: meter.extraFees,
    surplusBalance: meter.balance,
    isPubDevice: flag(room && !isLettable(room)),
    isPubRoomPrepaid: flag(!meter.water && roomList.length > 0),
    roomList,
    isAssociate: flag(subMeterCount > 0),
    extraParam: JSON.stringify({
      isInitialized: flag(!meter.isUninitialized),
      supportBlueDirectCon: flag(hasBluetooth(meter)),
      supportPaymentModeEdit: 1,
    }),
  }
}

/**
 * Reversed, so the entry stored last comes first. Each entry is copied before `pending` is
 * blanked, which leaves the stored log as it was.
 */
const logOf = ({ meterLogs }: Store, { id }: Meter, log: MeterLog['log'], types?: number[]): api.LogEntry[] =>
  meterLogs
    .by('meter', id)
    .filter(entry => entry.log === log && isAmong(types, entry.type))
    .map(entry => ({ ...entry, pending: undefined }))
    .reverse()

export const meterViewHandlers = [
  ...forEachKind((kind, marks) =>
    withRight(marks.view, [
      answer(viewMeter[kind], (query, context) => toDetail(context.store, meterIn(context, kind, query))),

      answer(api.listChanges[kind], (query, context) =>
        page(logOf(context.store, meterIn(context, kind, query), 'change', [query.type]), query),
      ),
      answer(api.listDeductions[kind], (query, context) => {
        // A day without `charged` becomes an empty array, which `flatMap` drops, so it neither
        // shows nor counts towards a page. The price goes out as `unitPrice` for water and as
        // `totalPrice` for electricity.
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
        // Reversing comes before paging, so days stored as 1, 2, 3 give day 3 at the top of the
        // first page.
        return page(rows.reverse(), query)
      }),
    ]),
  ),
  ...withRight(meterMarks.electric.view, [
    answer(api.listOrders, (query, context) =>
      page(logOf(context.store, meterIn(context, 'electric', query), 'order', query.operationTypeList), query),
    ),
    answer(api.listAlarms, (query, context) =>
      page(logOf(context.store, meterIn(context, 'electric', query), 'alarm'), query),
    ),
  ]),
  answer(viewCurrentRenterInfo, ({ id, type, houseId }, context) => {
    // Any type other than 1 is read as water.
    const kind = type === 1 ? 'electric' : 'water'
    requireRight(context, meterMarks[kind].view)
    const meter = meterIn(context, kind, { id })
    // The house asked for counts only if it prepays through this meter; otherwise the answer is
    // the renter of the meter's own room.
    const room = prepayingRooms(context.store, meter).find(one => one.id === houseId)
    return renterOf(context.store, room?.id ?? meter.roomId)
  }),
]
