/*
 * Books meter readings and turns the usage they show into bills. A reading typed in by hand, or
 * taken from the meter when an order is carried out, goes through `addReading`. Its open shares,
 * one for each room or group of payers to be charged, are then drafted as bills by `billsOf` and
 * made into charges by `billShares`, either at once or in a later request that names the reading.
 * Whether a reading can still be billed depends on its open shares, so the handlers look these up
 * afresh instead of keeping a flag. The handlers are built once for each kind of meter.
 */
import { sumOf } from '@/areas/bills/rules/amounts'
import { Brand } from '@/areas/devices/rules/brands'
import { billReading, prepareReadingBill, type BillSet, type MeterBill } from '@/areas/meters/api/bills'
import { readMeter, type ManualReading } from '@/areas/meters/api/operations'
import * as api from '@/areas/meters/api/records'
import { Bearer, MeterOrder, type MeterKind } from '@/areas/meters/codes'
import { toYuan } from '@/core/money'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { deviceMatcher } from '../devices/search'
import { addressOf, anyRoom, fullNameOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { billRooms, haveLeft, partyOf, personOf, plainBillSet, requireParty, usualBearer } from './billing'
import { bookReading, chargeShare, dropReading, feeOf, openShares, pricedShares } from './closing'
import { openMeter } from './holders'
import { forEachKind } from './kinds'
import type { Meter, Reading } from './model'
import { send, type Order } from './orders'
import { feeLines, hundredths, priceOf } from './prices'
import { billOf, billsOfShare, kindOf, meterIn } from './state'

const canBill = (store: Store, reading: Reading) => openShares(store, reading).length > 0

/** One bill a share; the owner and the company bear all in one. Without `undertaker`, whoever lives in each room. */
function billsOf(store: Store, meter: Meter, reading: Reading, undertaker?: Bearer) {
  const open = openShares(store, reading)
  // Owner and company get one bill on the meter's own room, with the usage and fees of the open
  // shares summed. Its empty `payerIds` ties it to nobody who used a room. Usage is rounded
  // because adding decimals leaves noise, such as 0.1 + 0.2 giving 0.30000000000000004.
  const whole = {
    ...{ roomId: meter.roomId, payerIds: [] },
    usage: hundredths(sumOf(open, share => share.usage)),
    fee: sumOf(open, share => share.fee),
  }
  const shares = undertaker === Bearer.owner || undertaker === Bearer.company ? [whole] : open
  return shares.map(({ roomId, usage, fee, payerIds }) => {
    const hasLeft = haveLeft(store, roomId, payerIds)
    // With a single bill the chosen bearer is taken as it is. With several, it applies to a room
    // that has such a party and whose payers have not left. Otherwise usage of people who have
    // left falls to the company, and the rest to the room's usual bearer.
    const isThere = undertaker && (shares.length === 1 || (!hasLeft && partyOf(store, roomId, undertaker)))
    const bizType = isThere ? undertaker : hasLeft ? Bearer.company : usualBearer(store, roomId)
    const feeList = feeLines(meter, reading.terms, usage, fee).map(line => ({
      ...line,
      beginTime: reading.last.time,
      endTime: reading.time,
    }))
    const { roomId: houseId, sourceId: bizId } = requireParty(store, roomId, bizType)
    return {
      ...{ bizType, bizId, houseId },
      ...personOf(store, roomId, bizType),
      feeList,
    }
  })
}

/** A bill for none of its rooms is for all of them. Several who used one room have its bills in the order of their shares. */
function billShares(context: Context, meter: Meter, reading: Reading, set: BillSet): void {
  const open = openShares(context.store, reading)
  // The charges are matched to `set.billList` by index further down, so both lists must keep the
  // same order.
  const charges = billRooms(context, [meter.roomId, ...open.map(share => share.roomId)], reading.id, set)
  const others = open.filter(({ roomId }) => roomId !== meter.roomId)
  // The company bears all at the meter's own place, which has a share itself where nobody lived for some days.
  if (!set.billList.some(({ houseId }) => others.some(({ roomId }) => roomId === houseId))) {
    for (const share of open) chargeShare(share, charges)
    return
  }
  const ofHouse = (is: (houseId?: string) => boolean) => charges.filter((_, index) => is(set.billList[index]!.houseId))
  // Bills for a room without an open share belong to nobody in particular, so each share gets them
  // besides its own.
  const ofAll = ofHouse(houseId => !open.some(share => share.roomId === houseId))
  for (const share of open) {
    const users = open.filter(({ roomId }) => roomId === share.roomId)
    const ofRoom = ofHouse(houseId => houseId === share.roomId)
    const [count, first] = [ofRoom.length / users.length, users.indexOf(share)]
    // Two shares of one room with four bills give a count of 2: the first share takes bills 0 and
    // 1, the second 2 and 3. Three bills would give 1.5, which cannot be dealt out evenly, so both
    // shares then get all three.
    const own = Number.isInteger(count) ? ofRoom.slice(first * count, (first + 1) * count) : ofRoom
    chargeShare(share, [...own, ...ofAll])
  }
}

function addReading({ store, me }: Context, meter: Meter, sent: ManualReading): Reading {
  const { readValue: value, readTime = store.now(), comment = '', annexIdList: fileIds = [] } = sent
  // Zero is a valid reading; a missing value is refused here.
  if (typeof value !== 'number' || value < 0) fail('请输入表数')
  const createName = me.employee.name
  openMeter(store, meter, createName)
  // A form knows the time only to the minute.
  if (readTime < meter.lastRead.time - 60_000) fail('抄表时间不能早于上次抄表时间')
  // A reading sent as 10:05 when the last was at 10:05:40 passes the check above and is then moved
  // up to 10:05:40. Times therefore never run backwards, though two readings may have the same
  // one.
  const time = Math.max(readTime, meter.lastRead.time)
  return bookReading(store, meter, { value, time, comment, fileIds, createName })
}

function billAtOnce(context: Context, meter: Meter, reading: Reading, isIntoRecentBill?: 0 | 1): void {
  // A reading with nothing to bill is still kept, without an error; `findToBill` fails in the same
  // case because there the bill was asked for.
  if (!canBill(context.store, reading)) return
  const bills = billsOf(context.store, meter, reading).map(({ name, phone, ...bill }) => ({
    ...bill,
    payerName: name,
    payerPhone: phone,
  }))
  billShares(context, meter, reading, plainBillSet(bills, isIntoRecentBill))
}

export const readingOrder = (context: Context, meter: Meter, needGenBill: unknown): Order => ({
  type: MeterOrder.read,
  carryOut() {
    // The value is taken when the order is carried out, not when it is made, so usage up to that
    // moment counts.
    const reading = addReading(context, meter, { readValue: meter.reading })
    if (needGenBill) billAtOnce(context, meter, reading)
  },
})

function toRecord(store: Store, reading: Reading): api.ReadRecord {
  const { id, value, time, last, usage, terms, createName, comment, fileIds } = reading
  return {
    ...{
      id,
      consumption: usage,
      createName,
      comment,
      readValue: value,
      readTime: time,
      annexList: filesByIds(store, fileIds),
    },
    ...{
      lastReadTime: last.time,
      unitPrice: priceOf(terms),
      totalFee: toYuan(feeOf(reading)),
    },
    // With one, no further bill is made of it.
    billId: canBill(store, reading) ? undefined : billOf(store, reading),
  }
}

function findReading(context: Context, kind: MeterKind, id: string) {
  const reading = context.store.meterReadings.get(id) ?? fail('抄表记录不存在', 404)
  // The meter comes from the reading itself, so a caller cannot pair a reading with another meter.
  return { reading, meter: meterIn(context, kind, { meterId: reading.meterId }) }
}

function findToBill(context: Context, kind: MeterKind, id: string) {
  const found = findReading(context, kind, id)
  return canBill(context.store, found.reading) ? found : fail('该抄表记录已生成账单、将随退租结账，或无需生成账单')
}

export const readRecordHandlers = forEachKind((kind, marks) => [
  ...withRight(marks.view, [
    answer(api.listReadRecords[kind], (query, context) => {
      const readings = context.store.meterReadings.by('meter', meterIn(context, kind, query).id)
      // `toReversed` makes a copy. The store's list must keep its order, as removal takes its last
      // entry for the newest reading.
      return page(
        readings.toReversed().map(reading => toRecord(context.store, reading)),
        query,
      )
    }),
    answer(api.viewReadRecord[kind], ({ id }, context) =>
      toRecord(context.store, findReading(context, kind, id).reading),
    ),
    answer(api.listAllocations[kind], ({ readRecordId }, context) => {
      const { reading, meter } = findReading(context, kind, readRecordId)
      const { store } = context
      function nameOf(roomId: string) {
        const room = anyRoom(store, roomId)
        return !room ? (meter.location ?? '') : meter.location ? addressOf(store, room) : fullNameOf(room)
      }
      const records = pricedShares(reading).map(share => ({
        name: nameOf(share.roomId),
        consumption: share.usage,
        fee: toYuan(share.fee),
        billId: billsOfShare(store, share)[0]?.id,
      }))
      // Usage of 10 with shares of 3.2 and 4.3 leaves 2.5, shown as a row without a fee. Rounding
      // also turns a tiny remainder into zero, so that no empty row appears.
      const own = hundredths(reading.usage - sumOf(records, ({ consumption }) => consumption))
      return { records: own ? [...records, { name: '各房间自用（由房间表计费）', consumption: own, fee: 0 }] : records }
    }),
  ]),
  ...withRight(marks.read, [
    answer(readMeter[kind], (query, context) => {
      const meter = meterIn(context, kind, query)
      // Other brands are read by an order, which takes the meter's own value; a value sent with
      // the request is ignored for them.
      if (meter.brand !== Brand.plain) return send(context, meter, readingOrder(context, meter, query.needGenBill))
      addReading(context, meter, query)
      return {}
    }),
    answer(api.removeReadRecord[kind], ({ id }, context) => {
      const { store } = context
      const { reading, meter } = findReading(context, kind, id)
      if (billOf(store, reading)) fail('该抄表记录已生成账单，请先作废账单')
      // Both tests are needed. Equal times do not single out a reading, since `addReading` can
      // give two the same time, and the newest record need not be where the meter last stood.
      if (meter.lastRead.time !== reading.time || store.meterReadings.by('meter', meter.id).at(-1)?.id !== id)
        fail('只能删除最近一次抄表记录')
      dropReading(store, meter, reading)
    }),
    answer(prepareReadingBill[kind], ({ readRecordId, undertaker }, context) => {
      const { store } = context
      const { reading, meter } = findToBill(context, kind, readRecordId)
      const bills = billsOf(store, meter, reading, undertaker)
      // Water returns one flat list in which each fee line carries its payer; the other kind
      // returns one entry for each bearer with its lines inside.
      const shares =
        kind === 'water'
          ? { feeList: bills.flatMap(({ feeList, ...payer }) => feeList.map(line => ({ ...line, ...payer }))) }
          : { undertakerList: bills }
      const feeTotalAmount = sumOf(openShares(store, reading), ({ fee }) => fee)
      // `findToBill` has made sure of an open share, so there is a first bill to take the bearer
      // from.
      return { bizType: undertaker ?? bills[0]!.bizType, feeTotalAmount, ...shares }
    }),
    answer(billReading[kind], (bills, context) => {
      const { reading, meter } = findToBill(context, kind, bills.readRecordId)
      const isOfTenants = ({ bizType }: MeterBill) => bizType === Bearer.tenant || bizType === Bearer.occupant
      const isOfOthers = ({ houseId = meter.roomId }: MeterBill) => {
        const shares = openShares(context.store, reading).filter(({ roomId }) => roomId === houseId)
        // True when the room has open shares and the payers of every one have left. A single share
        // of people still there is enough to let a tenant or occupant be billed.
        return shares.length > 0 && shares.every(({ payerIds }) => haveLeft(context.store, houseId, payerIds))
      }
      if (bills.billList.some(bill => isOfTenants(bill) && isOfOthers(bill)))
        fail('该用量产生于现租客入住之前，请选择其他费用承担方')
      billShares(context, meter, reading, bills)
    }),
    answer(api.listBuildingMeters[kind], (query, context) => {
      const { store } = context
      const { buildingInfoIds, brands, paymentMode, withoutReadStartTime: begin, withoutReadEndTime: end } = query
      const wasRead = ({ id }: Meter) =>
        !!(begin || end) && store.meterReadings.by('meter', id).some(({ time }) => isWithinDays(time, begin, end))
      return store.meters
        .all()
        .filter(meter => kindOf(meter) === kind && brands.includes(meter.brand) && meter.paymentMode === paymentMode)
        .filter(deviceMatcher(context, {}))
        .filter(
          meter =>
            buildingInfoIds.includes(store.houses.rooms.get(meter.roomId)!.home.buildingId ?? '') && !wasRead(meter),
        )
        .map(({ id, roomId, lastRead }) => ({
          ...{ roomId, houseAddress: placeOf(store, roomId).fullAddress, lastReadTime: lastRead.time },
          ...(kind === 'water'
            ? { waterId: id, waterUsed: lastRead.value }
            : { electricId: id, powerUsed: lastRead.value }),
        }))
    }),
    answer(api.saveBuildingReadings[kind], (query, context) => {
      // The list's field is named after the kind, as in `waterReadingFormList`; when it is absent
      // nothing is booked.
      for (const row of query[`${kind}ReadingFormList`] ?? []) {
        const meter = meterIn(context, kind, row)
        if (meter.brand !== Brand.plain) fail('智能设备不支持批量抄表')
        const reading = addReading(context, meter, row)
        if (query.isGenBill) billAtOnce(context, meter, reading, query.isIntoRecentBill)
      }
    }),
  ]),
])
