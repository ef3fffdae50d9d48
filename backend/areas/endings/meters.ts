// What is left on prepaid meters and in a contract's accounts when somebody leaves.
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { getMeterTransfer, type MeterPair, type QuitLine } from '@/areas/endings/api'
import type { DeliveryForm } from '@/areas/handover/api'
import { ValueType } from '@/areas/handover/codes'
import { meterLists } from '@/areas/handover/rules/record'
import { Brand } from '@/areas/devices/rules/brands'
import { MeterRole, PaymentMode, WaterKind, type MeterKind } from '@/areas/meters/codes'
import type { Fen } from '@/core/money'
import { lastMinuteOf, today } from '../../clock'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { residents } from '../checkIns/actions'
import { anyRoom } from '../houses/rooms'
import type { Bill } from '../bills/model'
import { occupantsPayMeters, withForerunners } from '../meters/billing'
import { chargeShare, closeUsage, keepForCheckout, pricedShares, usageUpTo } from '../meters/closing'
import { isHeldBy } from '../meters/holders'
import type { Meter } from '../meters/model'
import { bookMoney } from '../meters/orders'
import { costOf } from '../meters/prices'
import { sharedMetersOf, sharesOf } from '../meters/sharing'
import { balanceOf, billsOfShare, subjectOf, mainMeterIn } from '../meters/state'
import { residenceById, type Residence } from '../tenantContracts/residence'
import type { BalanceMove, Ending, Leaver } from './model'
import { endingOf, leaverOf } from './state'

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
function isOwnBalance(store: Store, leaver: Leaver, meter: Meter, roomId = meter.roomId): boolean {
  if (!isHeldBy(store, meter, leaver.id, roomId) || isOccupants(store, leaver, roomId)) return false
  return !residents(store, roomId).some(
    ({ id, contractId }) => ![id, contractId].includes(leaver.id) && isHeldBy(store, meter, id, roomId),
  )
}

/** The prepaid meters with money of the leaver's, and the rooms that it is for: of a flat's shared meter it may be several. */
function prepaidMetersOf(store: Store, leaver: Leaver): Map<Meter, string[]> {
  const found = new Map<Meter, string[]>()
  for (const roomId of leaver.roomIds)
    for (const meter of [...store.meters.by('room', roomId), ...sharedMetersOf(store, roomId)].filter(isPrepaid))
      if (isOwnBalance(store, leaver, meter, roomId)) found.set(meter, [...(found.get(meter) ?? []), roomId])
  return found
}

export interface Balance {
  subjectName: string
  comment: string
  money: Fen
  source: Pick<QuitLine, 'belongingMeterId' | 'belongingDeviceType'>
}

/** What was taken off meters that have been opened for others or changed since, also before the contract was renewed. */
const keptFor = (store: Store, { id, rowId }: Leaver) =>
  (rowId ? [] : withForerunners(store, id))
    .filter(one => one === id || !store.endings.get(one))
    .flatMap(one => (store.tenantContracts.get(one) ?? store.checkIns.get(one))?.keptBalances ?? [])

/** What was settled of meters that have gone or changed hands since, and isn't kept yet, stays so when the quit is edited. */
function settledBefore(
  store: Store,
  leaver: Leaver,
  lines = endingOf(store, leaver)?.request.billDetails ?? [],
): Balance[] {
  const { balanceMoves = [] } = endingOf(store, leaver) ?? {}
  const [kept, prepaid] = [keptFor(store, leaver), prepaidMetersOf(store, leaver)]
  function isPresent(id: string): boolean {
    const meter = store.meters.get(id)
    return !!meter && (prepaid.has(meter) || !balanceMoves.some(({ meterId }) => meterId === id))
  }
  const settled = lines.filter(({ belongingMeterId: id }) => id && !isPresent(id))
  return [...new Set(settled.map(line => line.belongingMeterId!))].map(id => {
    const lines = settled.filter(line => line.belongingMeterId === id)
    const { feeSubjectName: subjectName = '', comment = '' } = lines.at(-1)!
    const before = sumOf(lines, ({ feeDirection, amount }) => -signed(feeDirection, amount ?? 0))
    const money = before - sumOf(kept, one => (one.meterId === id ? one.money : 0))
    return { subjectName, comment, money, source: { belongingMeterId: id } }
  })
}

/** What a form has noted of a meter that is read by hand. */
const readingIn = (delivery: DeliveryForm | undefined, { id }: Meter): number | undefined =>
  meterLists
    .flatMap(list => delivery?.[list] ?? [])
    .find(({ meterId, valueType }) => meterId === id && valueType === ValueType.reading)?.value

/** Used by the leaver, and neither billed nor left to others who stay. Their own settlement doesn't count as a bill. */
function sharesOwedBy(store: Store, leaver: Leaver, meter: Meter) {
  const [ids, ownBills] = [withForerunners(store, leaver.id), endingOf(store, leaver)?.billIds ?? []]
  const isOwed = (share: ReturnType<typeof pricedShares>[number]) =>
    share.fee > 0 &&
    leaver.roomIds.includes(share.roomId) &&
    share.payerIds.some(id => ids.includes(id)) &&
    !residents(store, share.roomId).some(({ id }) => id !== leaver.id && share.payerIds.includes(id)) &&
    billsOfShare(store, share).every(({ id }) => ownBills.includes(id))
  return store.meterReadings
    .by('meter', meter.id)
    .filter(({ isPostpaid }) => isPostpaid)
    .flatMap(reading =>
      pricedShares(reading)
        .filter(isOwed)
        .map(share => ({ ...share, reading })),
    )
}

/** What the leaver has used on credit by this day; of a meter that is read by hand, up to what the form notes. */
function usedBy(store: Store, leaver: Leaver, meter: Meter, day: number, delivery?: DeliveryForm): Fen {
  const shares = sharesOwedBy(store, leaver, meter)
  if (meter.paymentMode === PaymentMode.prepaid) return sumOf(shares, ({ fee }) => fee)
  const noted = readingIn(delivery, meter)
  const latest = store.meterReadings.by('meter', meter.id).at(-1)
  // A form that is filled in again replaces its earlier reading.
  const isFormer = noted !== undefined && store.handovers.get(latest?.handoverId)?.bizId === leaver.id
  const former = isFormer ? shares.find(({ reading }) => reading === latest)?.reading : undefined
  const value = meter.brand === Brand.plain ? noted : meter.reading
  const isOwn = leaver.roomIds.includes(meter.roomId)
  // Of a shared meter, somebody else may have told a later reading since.
  const isOpen = () => (isOwn ? isOwnBalance(store, leaver, meter) : value! >= meter.lastRead.value)
  const isRunning = value !== undefined && (former || isOpen())
  const { time } = former?.last ?? meter.lastRead
  const ids = withForerunners(store, leaver.id)
  const running = isRunning
    ? sharesOf(store, meter, usageUpTo(meter, value, former?.last), time, store.now(), { id: leaver.id, time: day })
    : []
  return (
    sumOf(running, ({ roomId, usage, payerIds }) =>
      leaver.roomIds.includes(roomId) && (isOwn || payerIds.some(id => ids.includes(id))) ? costOf(meter, usage) : 0,
    ) + sumOf(shares, ({ reading, fee }) => (reading === former ? 0 : fee))
  )
}

/** Those of the rooms, those whose costs they share with others, and any that was one of these when it was read. */
function postpaidMetersOf(store: Store, leaver: Leaver): Meter[] {
  const present = leaver.roomIds.flatMap(id => [...store.meters.by('room', id), ...sharedMetersOf(store, id)])
  const isOwed = (meter: Meter) => sharesOwedBy(store, leaver, meter).length > 0
  return store.meters
    .all()
    .filter(meter => meter.role !== MeterRole.sub)
    .filter(meter => (present.includes(meter) && !isPrepaid(meter)) || isOwed(meter))
}

/** As they stood before the leaver's own settlement took them. */
export function balancesOf(store: Store, leaver: Leaver, day = today(store), delivery?: DeliveryForm): Balance[] {
  const moves = endingOf(store, leaver)?.balanceMoves ?? []
  const taken = (of: string) =>
    sumOf(
      moves.filter(move => (move.meterId ?? move.account) === of),
      move => -move.money,
    )
  const account = leaver.rowId ? undefined : store.contractAccounts.get(leaver.id)
  const ofMeter = (meter: Meter, what: string, money: Fen): Balance => ({
    subjectName: subjectOf(meter),
    comment: `${meter.name}：${what}`,
    money,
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
    ...keptFor(store, leaver).map(({ meterId, money }) =>
      ofMeter(store.meters.known(meterId)!, money < 0 ? '离房前的用量' : '离房时的余额', money),
    ),
    ...settledBefore(store, leaver),
    ...[...prepaidMetersOf(store, leaver)].map(([meter, roomIds]) =>
      ofMeter(meter, '预付费余额', sumOf(roomIds, id => balanceOf(meter, id)) + taken(meter.id)),
    ),
    ...postpaidMetersOf(store, leaver).map(meter =>
      ofMeter(meter, '未结清的用量', -usedBy(store, leaver, meter, day, delivery)),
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
  if (meter) bookMoney(store, meter, money, { by, comment, roomIds: roomId ? [roomId] : [] })
  else if (account) {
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
  const prepaid = prepaidMetersOf(store, leaver)
  const { ended } = store.tenantContracts.get(leaver.id) ?? store.checkIns.get(leaver.id) ?? {}
  // Whoever is still there has power until they leave.
  if (ended && ended.time >= today(store))
    for (const meter of prepaid.keys()) meter.guaranteeDeadline = lastMinuteOf(ended.time)
  for (const meter of postpaidMetersOf(store, leaver)) {
    // Whatever is used from now on is shared by those who stay.
    closeUsage(store, meter, by.name)
    if (charge && lines.some(line => line.belongingMeterId === meter.id))
      for (const share of sharesOwedBy(store, leaver, meter)) chargeShare(share, [charge])
  }
  function movesOf(line: QuitLine): BalanceMove[] {
    const { belongingMeterId, belongingDeviceType: account, changeRoomMeterId } = line
    if (account) return [{ account, money: signed(line.feeDirection, line.amount ?? 0) }]
    return [...prepaid]
      .filter(([{ id }]) => id === belongingMeterId)
      .flatMap(([meter, roomIds]) => roomIds.map(roomId => ({ meter, roomId, money: balanceOf(meter, roomId) })))
      .filter(({ money }) => money)
      .flatMap(({ meter, roomId, money }) => [
        {
          ...{ meterId: meter.id, roomId: roomId === meter.roomId ? undefined : roomId, money: -money },
          holderIds: meter.holderIds[roomId],
        },
        ...(changeRoomMeterId ? [{ meterId: changeRoomMeterId, money }] : []),
      ])
  }
  return lines.flatMap(line => {
    const moves = movesOf(line)
    for (const move of moves) apply(store, leaver.id, move, by.name, line.changeRoomMeterId ? '换房结转' : '退租结算')
    return moves
  })
}

/** What was settled of meters that have gone or changed hands since waits for the next checkout. */
export function restoreBalances(store: Store, { id, kind, balanceMoves, linesOfStays = {} }: Ending): void {
  // None for the quit of a single room, which is only ever edited: its lines keep what they had.
  const record = residenceById(store, id)
  for (const { meterId = '', roomId, holderIds, money, ...more } of balanceMoves) {
    const meter = store.meters.get(meterId)
    const isTheirs =
      isPrepaid(meter) &&
      (!roomId || sharedMetersOf(store, roomId).includes(meter)) &&
      meter.holderIds[roomId ?? meter.roomId]?.some(one => holderIds?.includes(one))
    // Of several in one room, one was settled with for it.
    const isSettled = (one: string) => linesOfStays[one]?.some(line => line.belongingMeterId === meterId)
    if (!holderIds || isTheirs) apply(store, id, { ...more, meterId, roomId, money: -money }, '', '撤销退租结算')
    else keepForCheckout(store.checkIns.get(holderIds.find(isSettled) ?? holderIds[0]) ?? record, meterId, -money)
  }
  function keepSettled(former: Residence | undefined, leaver: Leaver, lines?: QuitLine[]) {
    for (const { money, source } of settledBefore(store, leaver, lines))
      keepForCheckout(former, source.belongingMeterId!, money)
  }
  keepSettled(record, leaverOf(store, kind, id))
  for (const [stayId, lines] of Object.entries(linesOfStays))
    keepSettled(store.checkIns.get(stayId), leaverOf(store, 'checkIn', stayId), lines)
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
