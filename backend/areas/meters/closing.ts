// What a meter has counted or holds when its account is closed: for others, for another price or way of paying, or for good.
import { FeeDirection } from '@/areas/bills/codes'
import { shareOut, sumOf } from '@/areas/bills/rules/amounts'
import { Brand } from '@/areas/devices/rules/brands'
import { Bearer, BillingMethod, MeterRole, PaymentMode, RechargeStatus } from '@/areas/meters/codes'
import { toFen, type Fen } from '@/core/money'
import { today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import { feeSubjects } from '../billPlan/generator'
import { addBill } from '../bills/bills'
import type { Charge } from '../bills/model'
import { residenceById, type Residence } from '../tenantContracts/residence'
import { haveLeft, requireParty, unsettledAmong, usualBearer } from './billing'
import type { Meter, Reading } from './model'
import { costOf, hundredths } from './prices'
import { sharesOf } from './sharing'
import { billsOfShare, subjectOf } from './state'

/** Its shares, with their parts of the money. A meter that shows money has no usage to weigh them by. */
export function pricedShares({ terms, shares, value }: Reading): (Reading['shares'][number] & { fee: Fen })[] {
  const total =
    terms.billingMethod === BillingMethod.money
      ? toFen(value)
      : costOf(
          terms,
          sumOf(shares, share => share.usage),
        )
  const fees = shareOut(
    total,
    shares.map(share => share.usage),
  )
  return shares.map((share, index) => ({ ...share, fee: fees[index]! }))
}

const unbilledShares = (store: Store, reading: Reading) =>
  reading.isPostpaid ? pricedShares(reading).filter(share => share.fee > 0 && !billsOfShare(store, share).length) : []

/** Those for which somebody still has to be billed. */
export const openShares = (store: Store, reading: Reading) =>
  unbilledShares(store, reading).filter(share => !unsettledAmong(store, share.payerIds))

/** Bills an open share. Those that it had before are void, and no longer its own. */
export function chargeShare(share: { charges: Charge[] }, charges: readonly Charge[]): void {
  if (charges.length) share.charges.splice(0, share.charges.length, ...charges)
}

export const feeOf = (reading: Reading): Fen => sumOf(pricedShares(reading), share => share.fee)

/** What it has used since `last`. Where a counter that is read by hand began, nobody was asked: its first reading tells. */
export function usageUpTo({ brand, billingMethod, bindTime, lastRead }: Meter, value: number, last = lastRead): number {
  if (billingMethod === BillingMethod.money) return 0
  if (billingMethod === BillingMethod.balance) return Math.max(hundredths(last.value - value), 0)
  if (brand === Brand.plain && !last.value && last.time === bindTime) return 0
  return value < last.value ? fail('本次抄表读数不能小于上次!') : hundredths(value - last.value)
}

type NewReading = Pick<Reading, 'value' | 'createName'> & Partial<Reading>

export function bookReading(store: Store, meter: Meter, reading: NewReading): Reading {
  const { unitPrice, multiRatePrice, extraFees, billingMethod, pubAllocationMode, lastRead: last } = meter
  const { value, time = store.now() } = reading
  const usage = usageUpTo(meter, value)
  Object.assign(meter, { reading: value, lastRead: { value, time } })
  return store.meterReadings.add({
    ...{ id: store.newId(), meterId: meter.id, createTime: store.now(), time, last, usage, comment: '', fileIds: [] },
    shares: sharesOf(store, meter, usage, last.time, time).map(share => ({ ...share, charges: [] })),
    terms: { unitPrice, multiRatePrice, extraFees, billingMethod, pubAllocationMode },
    isPostpaid: meter.paymentMode === PaymentMode.postpaid,
    ...reading,
  })
}

export function dropReading(store: Store, meter: Meter, reading: Reading): void {
  store.meterReadings.remove(reading)
  meter.lastRead = reading.last
  if (meter.brand === Brand.plain) meter.reading = reading.last.value
}

/** What it, and its outdoor unit, have counted on credit so far belongs to those who used it, at the price until now. */
export function closeUsage(store: Store, meter: Meter, createName: string): void {
  const outdoorUnit = store.meters.get(meter.outdoorUnitId)
  if (outdoorUnit) closeUsage(store, outdoorUnit, createName)
  if (meter.paymentMode === PaymentMode.postpaid && meter.reading > meter.lastRead.value)
    bookReading(store, meter, { value: meter.reading, createName })
}

/** What somebody had on a meter, or owes for it, waits for their checkout. False where there is nobody or nothing. */
export function keepForCheckout(former: Residence | undefined, meterId: string, money: Fen): boolean {
  if (!former || !money) return false
  former.keptBalances ??= []
  const kept = former.keptBalances.find(one => one.meterId === meterId)
  if (kept) kept.money += money
  else former.keptBalances.push({ meterId, money })
  return true
}

/** A recharge that is still to be paid would reach nobody once the meter has changed. */
export function refuseWhileAwaited(store: Store, { id }: Meter): void {
  if (store.meterRecharges.by('meter', id).some(({ status }) => status === RechargeStatus.awaited))
    fail('该设备有待支付的充值，请先处理充值账单')
}

function billResident(store: Store, meter: Meter, roomId: string, money: Fen, comment: string): Charge[] {
  const { id: subjectId, name: subjectName } = feeSubjects.find(({ name }) => name === subjectOf(meter))!
  const [day, bearer] = [today(store), usualBearer(store, roomId)]
  if (!money || bearer === Bearer.company) return []
  const { source, sourceId, customerId } = requireParty(store, roomId, bearer)
  const direction = money > 0 ? FeeDirection.pay : FeeDirection.receive
  const { id: billId, lines } = addBill(store, {
    ...{ source, sourceId, customerId, tenantId: meter.tenantId, roomIds: [roomId], begin: day, end: day, due: day },
    ...{ name: `${subjectName}${money > 0 ? '余额' : ''}结算`, comment: `${meter.name}${comment}` },
    lines: [{ subjectId, subjectName, direction, money: Math.abs(money), isOfMeter: true }],
  })
  return [{ billId, lineId: lines[0]!.id }]
}

function settleBalance(store: Store, meter: Meter, roomId: string, money: Fen, comment: string): void {
  const former = unsettledAmong(store, meter.holderIds[roomId])
  if (!keepForCheckout(former, meter.id, money)) billResident(store, meter, roomId, money, comment)
}

/** What is left on it belongs to those who live there, and what they have used on credit is owed by them. */
export function settleAccount(store: Store, meter: Meter, createName: string, comment: string): void {
  if (meter.paymentMode === PaymentMode.prepaid) {
    const balances = meter.roomBalances ?? { [meter.roomId]: toFen(meter.balance) }
    for (const [roomId, money] of Object.entries(balances)) settleBalance(store, meter, roomId, money, comment)
    return
  }
  closeUsage(store, meter, createName)
  for (const reading of store.meterReadings.by('meter', meter.id))
    for (const share of openShares(store, reading))
      if (!haveLeft(store, share.roomId, share.payerIds))
        chargeShare(share, billResident(store, meter, share.roomId, -share.fee, comment))
}

/** Rooms no longer share in its costs. What they have used so far is theirs, and what they have paid ahead is given back. */
export function endShares(store: Store, meter: Meter, roomIds: readonly string[], by: string, comment: string): void {
  refuseWhileAwaited(store, meter)
  closeUsage(store, meter, by)
  const { roomBalances = {} } = meter
  for (const roomId of roomIds) settleBalance(store, meter, roomId, roomBalances[roomId] ?? 0, comment)
  // The company takes over the money on the meter, so that nobody's power is cut.
  meter.roomBalances = Object.fromEntries(Object.entries(roomBalances).filter(([id]) => !roomIds.includes(id)))
}

/** Whoever of them is still to be settled with. A lessee whose occupants pay from now on is so in the end, too. */
export const toSettleWith = (store: Store, ids: readonly string[] = []): Residence | undefined =>
  unsettledAmong(store, ids) ?? ids.map(id => residenceById(store, id)).find(stay => stay && !stay.ended)

/** The readings go with their meter, but not what others than its present payers still owe for them. */
export function dropReadings(store: Store, meter: Meter): void {
  for (const reading of [...store.meterReadings.by('meter', meter.id)]) {
    // A sub meter's usage is owed for its main meter, which has counted it too.
    if (meter.role !== MeterRole.sub)
      for (const { payerIds, fee } of unbilledShares(store, reading))
        keepForCheckout(toSettleWith(store, payerIds), meter.id, -fee)
    store.meterReadings.remove(reading)
  }
}
