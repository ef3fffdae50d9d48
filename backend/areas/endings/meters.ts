// What is left on prepaid meters and in a contract's accounts when somebody leaves.
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { getMeterTransfer, type MeterPair, type QuitLine } from '@/areas/endings/api'
import type { DeliveryForm } from '@/areas/handover/api'
import { ValueType } from '@/areas/handover/codes'
import { meterLists } from '@/areas/handover/rules/record'
import { Brand } from '@/areas/devices/rules/brands'
import { MeterChange, MeterRole, PaymentMode, WaterKind, type MeterKind } from '@/areas/meters/codes'
import { toFen, type Fen } from '@/core/money'
import { lastMinuteOf, today } from '../../clock'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { residents } from '../checkIns/actions'
import { anyRoom } from '../houses/rooms'
import type { Bill } from '../bills/model'
import { occupantsPayMeters, withForerunners } from '../meters/billing'
import { closeUsage, feeOf, usageUpTo } from '../meters/closing'
import { isHeldBy } from '../meters/holders'
import type { Meter, Reading } from '../meters/model'
import { moveBalance, moveRoomBalances, noteChange } from '../meters/orders'
import { costOf } from '../meters/prices'
import { prepayingRooms, sharedMetersOf } from '../meters/sharing'
import { billsOfReading, subjectOf, mainMeterIn } from '../meters/state'
import type { BalanceMove, Leaver } from './model'
import { endingOf } from './state'

const isPrepaid = (meter: Meter | undefined): meter is Meter => meter?.paymentMode === PaymentMode.prepaid

/** Those who leave the room with the contract have paid for its meters, and are settled with apart. */
function isOccupants(store: Store, leaver: Leaver, roomId: string): boolean {
  if (!occupantsPayMeters(store, store.tenantContracts.get(leaver.id))) return false
  const left = endingOf(store, leaver)?.residentIds ?? []
  return store.checkIns
    .by('room', roomId)
    .some(({ id, contractId, ended }) => contractId === leaver.id && (!ended || left.includes(id)))
}

/** What is on a meter belongs to those for whom it was opened, and among them to whoever leaves last. */
function isOwnBalance(store: Store, leaver: Leaver, meter: Meter, sharingRoomId?: string): boolean {
  const roomId = sharingRoomId ?? meter.roomId
  if (!isHeldBy(store, meter, leaver.id, sharingRoomId) || isOccupants(store, leaver, roomId)) return false
  return !residents(store, roomId).some(
    ({ id, contractId }) => ![id, contractId].includes(leaver.id) && isHeldBy(store, meter, id, sharingRoomId),
  )
}

const prepaidMetersOf = (store: Store, leaver: Leaver): Meter[] =>
  leaver.kind === 'ownerContract'
    ? []
    : leaver.roomIds
        .flatMap(roomId => store.meters.by('room', roomId).filter(isPrepaid))
        .filter(meter => isOwnBalance(store, leaver, meter))

/** The leaver's rooms that have a balance of their own on the meter of a flat's public area. */
const roomsOn = (store: Store, leaver: Leaver, meter: Meter): string[] =>
  prepayingRooms(store, meter)
    .map(({ id }) => id)
    .filter(id => leaver.roomIds.includes(id) && isOwnBalance(store, leaver, meter, id))

/** The shared meters of the leaver's flats. */
const sharedWithLeaver = (store: Store, leaver: Leaver): Meter[] =>
  leaver.kind === 'ownerContract'
    ? []
    : [...new Set(leaver.roomIds.flatMap(roomId => sharedMetersOf(store, roomId)))].filter(
        meter => roomsOn(store, leaver, meter).length,
      )

export interface Balance {
  subjectName: string
  comment: string
  money: Fen
  source: Pick<QuitLine, 'belongingMeterId' | 'belongingDeviceType'>
}

/** What was taken off the meters when they were opened for others. */
const keptFor = (store: Store, { id, rowId }: Leaver) => (!rowId && store.tenantContracts.get(id)?.keptBalances) || []

/** What a form has noted of a meter that is read by hand. */
const readingIn = (delivery: DeliveryForm | undefined, { id }: Meter): number | undefined =>
  meterLists
    .flatMap(list => delivery?.[list] ?? [])
    .find(({ meterId, valueType }) => meterId === id && valueType === ValueType.reading)?.value

/** Counted for the leaver, and neither billed nor left to others who stay. Their own settlement doesn't count as a bill. */
function readingsOf(store: Store, leaver: Leaver, meter: Meter): Reading[] {
  const [ids, ownBills] = [withForerunners(store, leaver.id), endingOf(store, leaver)?.billIds ?? []]
  const others = residents(store, meter.roomId).filter(({ id }) => id !== leaver.id)
  return store.meterReadings
    .by('meter', meter.id)
    .filter(({ isPostpaid, payerIds }) => isPostpaid && payerIds.some(id => ids.includes(id)))
    .filter(({ payerIds }) => !others.some(({ id }) => payerIds.includes(id)))
    .filter(reading => billsOfReading(store, reading).every(({ id }) => ownBills.includes(id)))
}

/** What the leaver has used on credit; of a meter that is read by hand, up to what the form notes. */
function usedBy(store: Store, leaver: Leaver, meter: Meter, delivery?: DeliveryForm): Fen {
  const readings = readingsOf(store, leaver, meter)
  const noted = readingIn(delivery, meter)
  const latest = store.meterReadings.by('meter', meter.id).at(-1)
  // A form that is filled in again replaces its earlier reading.
  const former = noted === undefined ? undefined : readings.find(one => one === latest && one.handoverId)
  const value = meter.brand === Brand.plain ? noted : meter.reading
  const isRunning = value !== undefined && (former || isOwnBalance(store, leaver, meter))
  const usage = isRunning ? usageUpTo(meter, value, former?.last) : 0
  return costOf(meter, usage) + sumOf(readings, reading => (reading === former ? 0 : feeOf(reading)))
}

const postpaidMetersOf = (store: Store, { kind, roomIds }: Leaver): Meter[] =>
  kind === 'ownerContract'
    ? []
    : roomIds
        .flatMap(roomId => store.meters.by('room', roomId))
        .filter(({ role, paymentMode }) => role === MeterRole.main && paymentMode === PaymentMode.postpaid)

/** As they stood before the leaver's own settlement took them. */
export function balancesOf(store: Store, leaver: Leaver, delivery?: DeliveryForm): Balance[] {
  const moves = endingOf(store, leaver)?.balanceMoves ?? []
  const taken = (of: string) =>
    sumOf(
      moves.filter(move => (move.meterId ?? move.account) === of),
      move => -move.money,
    )
  const account = leaver.rowId ? undefined : store.contractAccounts.get(leaver.id)

  const ofMeter = (meter: Meter, name: string, balance: Fen): Balance => ({
    subjectName: subjectOf(meter),
    comment: `${meter.name}：${name}`,
    money: balance + taken(meter.id),
    source: { belongingMeterId: meter.id },
  })

  const ofAccount = (kind: MeterKind, subjectName: string): Balance[] =>
    account
      ? [
          {
            subjectName,
            comment: `${subjectName}总账户余额`,
            money: account[kind] + taken(kind),
            source: { belongingDeviceType: kind },
          },
        ]
      : []
  return [
    ...keptFor(store, leaver).flatMap(({ meterId, money }): Balance[] => {
      const meter = store.meters.get(meterId)
      const source = { belongingMeterId: meterId }
      return meter ? [{ subjectName: subjectOf(meter), comment: `${meter.name}：离房时的余额`, money, source }] : []
    }),
    ...prepaidMetersOf(store, leaver).map(meter => ofMeter(meter, '预付费余额', toFen(meter.balance))),
    ...postpaidMetersOf(store, leaver).map((meter): Balance => ({
      subjectName: subjectOf(meter),
      comment: `${meter.name}：未结清的用量`,
      money: -usedBy(store, leaver, meter, delivery),
      source: { belongingMeterId: meter.id },
    })),
    ...sharedWithLeaver(store, leaver).map(meter =>
      ofMeter(
        meter,
        '公区预付费余额',
        sumOf(roomsOn(store, leaver, meter), id => meter.roomBalances?.[id] ?? 0),
      ),
    ),
    ...ofAccount('electric', '电费'),
    ...ofAccount('water', '水费'),
  ]
}

function apply(
  store: Store,
  contractId: string,
  { meterId, roomId, account, money }: BalanceMove,
  by: string,
  comment: string,
) {
  const meter = store.meters.get(meterId)
  if (meter) {
    const before = meter.balance
    moveRoomBalances(meter, roomId ? [roomId] : [], money)
    moveBalance(store, meter, money)
    noteChange(store, meter, by, MeterChange.balance, before, meter.balance, comment)
  } else if (account) {
    store.contractAccounts.get(contractId)![account] += money
    store.accountFlows.add({
      ...{ id: store.newId(), contractId, kind: account, type: 'clearing', amount: -money },
      ...{ createTime: store.now(), comment, createName: by },
    })
  }
}

/**
 * Takes what the lines pay out or carry over off its meter or account, so that the next tenant doesn't find it.
 * What was used on credit stands on one of the `bills` now.
 */
export function clearBalances(
  store: Store,
  by: Employee,
  leaver: Leaver,
  lines: readonly QuitLine[],
  bills: readonly Bill[] = [],
): BalanceMove[] {
  const [charge] = bills.flatMap(bill =>
    bill.lines.flatMap(({ id, isOfMeter }) => (isOfMeter ? { billId: bill.id, lineId: id } : [])),
  )
  const { ended } = store.tenantContracts.get(leaver.id) ?? store.checkIns.get(leaver.id) ?? {}
  // Whoever is still there has power until they leave.
  if (ended && ended.time >= today(store))
    for (const meter of prepaidMetersOf(store, leaver)) meter.guaranteeDeadline = lastMinuteOf(ended.time)
  const moves = lines.flatMap((line): BalanceMove[] => {
    const { belongingMeterId: meterId, belongingDeviceType: account, changeRoomMeterId } = line
    const used = postpaidMetersOf(store, leaver).find(({ id }) => id === meterId)
    if (used && charge) {
      closeUsage(store, used, by.name)
      for (const reading of readingsOf(store, leaver, used)) reading.charges = [charge]
      return []
    }
    const money = signed(line.feeDirection, line.amount ?? 0)
    if (account) return store.contractAccounts.get(leaver.id) ? [{ account, money }] : fail('该合同未开通水电总账户')
    const isKept = keptFor(store, leaver).some(kept => kept.meterId === meterId)
    if (isKept || (!meterId && !changeRoomMeterId)) return []
    const meter = store.meters.get(meterId)
    const [first, ...others] = meter ? roomsOn(store, leaver, meter) : []
    if (first) {
      const emptied = others.map(roomId => ({ meterId, roomId, money: -(meter!.roomBalances?.[roomId] ?? 0) }))
      return [{ meterId, roomId: first, money: money - sumOf(emptied, move => move.money) }, ...emptied]
    }
    if (!meter || !leaver.roomIds.includes(meter.roomId)) return fail('智能水电表已变更，请重新计算费用')
    if (!changeRoomMeterId) return [{ meterId, money }]
    const target = store.meters.get(changeRoomMeterId)
    if (!isPrepaid(target) || target.tenantId !== meter.tenantId || target.water !== meter.water)
      fail('新房源的智能水电表不支持余额结转')
    return [
      { meterId, money },
      { meterId: changeRoomMeterId, money: -money },
    ]
  })
  for (const move of moves) {
    const isReceiving = lines.some(({ changeRoomMeterId }) => changeRoomMeterId && changeRoomMeterId === move.meterId)
    apply(store, leaver.id, move, by.name, isReceiving ? '换房结转' : '退租结算')
  }
  return moves
}

export function restoreBalances(store: Store, id: string, moves: readonly BalanceMove[]): void {
  for (const move of moves) apply(store, id, { ...move, money: -move.money }, '', '撤销退租结算')
}

export const meterHandlers = [
  answer(getMeterTransfer, ({ originDeviceHouseId, newDeviceHouseId }, { store, me }) => {
    const roomIds = [originDeviceHouseId, newDeviceHouseId]
    if (roomIds.some(id => anyRoom(store, id)?.home.tenantId !== me.enterprise.tenantId)) fail('房源不存在')
    function pairOf(water?: WaterKind): MeterPair | undefined {
      const [from, to] = roomIds.map(id => mainMeterIn(store, id, water))
      if (!isPrepaid(from) || !isPrepaid(to)) return undefined
      return { deviceAllow: true, originDeviceId: from.id, newDeviceId: to.id, newDeviceHouseId }
    }
    return {
      electricMeter: pairOf(),
      coldWaterMeter: pairOf(WaterKind.cold),
      recycledWaterMeter: pairOf(WaterKind.reclaimed),
      hotWaterMeter: pairOf(WaterKind.hot),
    }
  }),
]
