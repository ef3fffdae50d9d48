/*
 * Takes prepaid recharges for meters, previews them, bills them and revokes them. A recharge is
 * either booked as done, which credits the meter at once, or as awaited, which credits nothing
 * until `settleAwaitedRecharges` finds its bill settled. Both ways go through `bookRecharge`, and
 * every change to the balance made here goes through `credit`, so a recharge's status tells
 * whether its money has been booked. Money is held in fen and turned into yuan for answers, while
 * prices and amounts sent by a form are in yuan.
 */
import { BillStatus } from '@/areas/bills/codes'
import { Brand } from '@/areas/devices/rules/brands'
import type { CostBearer } from '@/areas/meters/api/bills'
import * as api from '@/areas/meters/api/recharges'
import { ChargeType, PaymentMode, RechargeStatus } from '@/areas/meters/codes'
import { isSetBlePowerLumio } from '@/areas/meters/rules/bluetooth'
import { payBeforeRecharge } from '@/areas/meters/rules/decisions'
import { mayRevoke } from '@/areas/meters/rules/operations'
import { isStanding } from '@/areas/meters/rules/recharge'
import { LARGEST_AMOUNT, toFen, toYuan } from '@/core/money'
import { requireAmount, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { ownPayer, payerOf, stateOf } from '../bills/state'
import { residents } from '../checkIns/actions'
import { visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { currentContract } from '../tenantContracts/actions'
import { billRooms, haveLeft, payersIn, plainBillSet, requireParty, withdrawBill } from './billing'
import { openMeter } from './holders'
import { forEachKind } from './kinds'
import type { Meter, MeterRecharge } from './model'
import { bookMoney, ordersFor, send } from './orders'
import { costOf, feeLines, hundredths, priceOf } from './prices'
import { prepayingRooms } from './sharing'
import { kindOf, meterIn, runtimeModeOf } from './state'

/**
 * Takes yuan, not fen: 100 yuan at 0.6 a unit gives 166.67. A price of zero gives a quantity of 0
 * instead of dividing by it.
 */
const quantityFor = (meter: Meter, money: number) => (priceOf(meter) ? hundredths(money / priceOf(meter)) : 0)

/**
 * A `sign` of -1 books the opposite amount: revoking 50 yuan books -5000 fen. Revoking a negative
 * recharge adds money, so it lifts the cut until recharge just as a normal one does.
 */
function credit(store: Store, meter: Meter, { money, createName, roomIds }: MeterRecharge, sign = 1): void {
  // From here on its balance decides again.
  if (sign * money > 0 && meter.isCutUntilRecharge)
    Object.assign(meter, { isCutUntilRecharge: false, isCutForArrears: true })
  bookMoney(store, meter, sign * money, { by: createName, comment: sign > 0 ? '充值' : '撤销充值', roomIds })
}

/** The rooms of a shared meter that a recharge is for. Those of a water meter that are lived in can be recharged all at once. */
function roomsFor(store: Store, meter: Meter, roomId: string | undefined): string[] {
  const roomIds = prepayingRooms(store, meter).map(({ id }) => id)
  if (roomId) return roomIds.includes(roomId) ? [roomId] : fail('该房间不参与此设备的分摊')
  // An empty list is the normal result for a meter that no rooms share by prepaying. A shared
  // meter other than water must have its room named, because the money cannot be assigned
  // otherwise.
  return meter.water || !roomIds.length ? roomIds.filter(id => payersIn(store, id).length) : fail('请选择要充值的房间')
}

export function bookRecharge(
  store: Store,
  meter: Meter,
  { feeAmount, comment, subHouseList }: Pick<api.RechargeOrder, 'feeAmount' | 'comment' | 'subHouseList'>,
  createName: string,
  status: RechargeStatus = RechargeStatus.done,
): MeterRecharge {
  if (meter.paymentMode !== PaymentMode.prepaid || meter.brand === Brand.plain) fail('仅预付费智能设备支持充值')
  // Negative amounts are allowed, to take money back. Zero is falsy and so ends in the failure on
  // the right.
  const money = requireAmount(toFen(feeAmount), '充值金额', { min: -LARGEST_AMOUNT }) || fail('充值金额不能为0')
  const roomIds = roomsFor(store, meter, subHouseList?.id)
  const roomId = subHouseList?.id ?? meter.roomId
  openMeter(store, meter, createName, roomIds)
  // `money` is in fen, but the quantity is worked out from the yuan of the form. `bizIds` keeps
  // the contract and residents of the paying room as they are now; listing finds the recharge by
  // them later, and revoking uses them to see whether those people have left.
  const recharge = store.meterRecharges.add({
    ...{ id: store.newId(), meterId: meter.id, createTime: store.now(), money, status, createName, comment },
    quantity: quantityFor(meter, feeAmount),
    roomIds,
    bizIds: [currentContract(store, roomId) ?? [], residents(store, roomId)].flat().map(({ id }) => id),
  })
  // An awaited recharge must not be credited here, or it would count twice once its bill is paid.
  if (status === RechargeStatus.done) credit(store, meter, recharge)
  return recharge
}

/** A recharge that waits for its bill goes through when that is paid, and lapses with it. */
export function settleAwaitedRecharges(store: Store): void {
  // Loops over a copy, because changing a status can alter the very list that is being read.
  for (const recharge of [...store.meterRecharges.by('status', String(RechargeStatus.awaited))]) {
    const bill = store.bills.get(recharge.billId)
    // A missing bill has no status, so it counts as neither unsettled nor settled and the recharge
    // is revoked.
    const status = bill && stateOf(store, bill).status
    if (status === BillStatus.unsettled) continue
    const isPaid = status === BillStatus.settled
    // Once changed, the recharge is no longer awaited, so a second run cannot credit it again.
    store.meterRecharges.change(recharge, { status: isPaid ? RechargeStatus.done : RechargeStatus.revoked })
    if (isPaid) credit(store, store.meters.get(recharge.meterId)!, recharge)
  }
}

const statusNames: Record<number, string> = {
  [RechargeStatus.awaited]: '待支付',
  [RechargeStatus.done]: '充值成功',
  [RechargeStatus.revoked]: '已撤销',
}

const toRows = (store: Store, recharges: readonly MeterRecharge[]): api.Recharge[] =>
  newestFirst(recharges).map(
    ({ id, money, quantity, status, createTime, createName, comment, billId, cancelReason, roomIds }) => ({
      ...{ id, status, createName, comment, billId, cancelReason, statusName: statusNames[status]! },
      ...{ feeAmount: toYuan(money), chargeAmount: quantity, chargeTime: createTime },
      roomName: roomIds.length === 1 ? placeOf(store, roomIds[0]).roomName : undefined,
    }),
  )

/** The same recharge, for which nobody has paid yet. */
const awaitedBefore = ({ store }: Context, meter: Meter, { feeAmount, subHouseList }: api.RechargeOrder) =>
  store.meterRecharges
    .by('meter', meter.id)
    .findLast(
      ({ status, money, roomIds }) =>
        status === RechargeStatus.awaited &&
        money === toFen(feeAmount) &&
        (!subHouseList || roomIds.includes(subHouseList.id)),
    )

const payingRoom = (meter: Meter, { subHouseList }: api.RechargeOrder) => subHouseList?.id ?? meter.roomId

/** A meter that keeps its balance itself has yet to hear of it; one that is out of reach does when it is synchronised. */
function deliver(context: Context, meter: Meter) {
  const keepsBalance = isSetBlePowerLumio({ ...meter, runtimeMode: runtimeModeOf(context.store, meter) })
  return keepsBalance && meter.isOnline ? send(context, meter, ordersFor(context, meter).sync()) : {}
}

function isBorneBy(
  store: Store,
  billId: string | undefined,
  roomId: string,
  { bizType, payerName, payerPhone }: CostBearer,
) {
  const bill = store.bills.get(billId)
  // A recharge just booked has no bill yet and ends here, which makes the caller create one.
  if (bill?.sourceId !== requireParty(store, roomId, bizType).sourceId) return false
  const asked = { ...bill, payer: ownPayer(store, bill, { payerName, payerPhone }) }
  // Both sides are resolved by the same function, so the payers are compared as the bill would
  // have them, not as the raw input spells them.
  const [one, other] = [bill, asked].map(about => payerOf(store, about))
  return one!.payerName === other!.payerName && one!.payerPhone === other!.payerPhone
}

export const rechargeHandlers = forEachKind((kind, marks) => [
  answer(kind === 'water' ? api.listWaterRecharges : api.listElectricRecharges, (query, { store, me }) => {
    const isVisible = visibleTo(store, me)
    const recharges = store.meterRecharges.all().filter(({ bizIds, meterId, unbound }) => {
      // A recharge that carries its own `unbound` meter is judged by that one; the store is asked
      // otherwise.
      const meter = unbound ?? store.meters.get(meterId)!
      if (!bizIds.includes(query.bizId) || meter.tenantId !== me.enterprise.tenantId) return false
      const room = store.houses.rooms.get(meter.roomId)
      return (
        !!room && isVisible(room) && kindOf(meter) === kind && (!meter.water || is(query.waterMeterType, meter.water))
      )
    })
    return page(toRows(store, recharges), query)
  }),
  ...withRight(marks.view, [
    answer(api.listMeterRecharges[kind], (query, context) =>
      page(toRows(context.store, context.store.meterRecharges.by('meter', meterIn(context, kind, query).id)), query),
    ),
  ]),
  ...withRight(marks.recharge, [
    answer(api.calculateRecharge[kind], (query, context) => {
      const meter = meterIn(context, kind, query)
      // The amount sent is either money or a quantity, and the answer gives the other. At 0.6 a
      // unit, 30 yuan returns 50, and 50 units cost 60 × 50 = 3000 fen, returned as 30 yuan.
      const byMoney = query.chargeType === ChargeType.money
      const money = byMoney ? toFen(query.amount) : costOf(meter, query.amount)
      const quantity = byMoney ? quantityFor(meter, query.amount) : query.amount
      const feeItemList = feeLines(meter, meter, quantity, money).map(line => ({
        ...line,
        feeAmount: toYuan(line.feeAmount),
      }))
      return { amount: byMoney ? quantity : toYuan(money), feeItemList }
    }),
    answer(api.rechargeMeter[kind], (order, context) => {
      const meter = meterIn(context, kind, order)
      if (meter.isFaulty) fail('设备异常，请检查设备')
      const deptId = context.store.houses.rooms.get(meter.roomId)?.home.deptId
      // Must come before booking, which credits at once. Where payment comes first, the recharge
      // has to go through `applyForRecharge`.
      if (decided(context.store, payBeforeRecharge(kind), deptId).isOn) fail('该门店的充值须先由费用承担方支付')
      const recharge = bookRecharge(context.store, meter, order, context.me.employee.name)
      const { electricFeeBill, waterFeeBill } = order
      // Water sends a single bill that holds the settings of the set as well, so it serves as
      // both; the other kind already sends a set with its list.
      const bills = waterFeeBill ? { ...waterFeeBill, billList: [waterFeeBill] } : electricFeeBill
      // Negative recharges get no bill. For the others, the room in each bill is replaced by the
      // one being recharged, whatever the form sent.
      if (order.isGenBill && recharge.money > 0) {
        const houseId = payingRoom(meter, order)
        const billList = bills?.billList.map(bill => ({ ...bill, houseId }))
        recharge.billId = billRooms(
          context,
          [houseId],
          recharge.id,
          bills && billList && { ...bills, billList },
        )[0]!.billId
      }
      return deliver(context, meter)
    }),
    answer(api.applyForRecharge[kind], (order, context) => {
      const { store, me } = context
      const meter = meterIn(context, kind, order)
      const bearer = order[`${kind}FeeBill`] ?? fail('请选择费用承担方')
      const roomId = payingRoom(meter, order)
      // Asking again for the same amount reuses the recharge still waiting for payment, so
      // repeated requests do not pile up. With the same bearer the old bill is returned; with
      // another one it is withdrawn and replaced.
      const recharge =
        awaitedBefore(context, meter, order) ??
        bookRecharge(store, meter, order, me.employee.name, RechargeStatus.awaited)
      if (!isBorneBy(store, recharge.billId, roomId, bearer)) {
        // Stopping here keeps one recharge from having two bills that could both be paid.
        if (recharge.billId && !withdrawBill(context, recharge.id, recharge.billId, '更换费用承担方'))
          fail('原账单已在支付中，不可更换费用承担方')
        const feeList = feeLines(meter, meter, recharge.quantity, recharge.money)
        recharge.billId = billRooms(context, [roomId], recharge.id, plainBillSet([{ ...bearer, feeList }]))[0]!.billId
      }
      return { billId: recharge.billId! }
    }),
  ]),
  ...withRight(marks.revoke, [
    answer(api.revokeRecharge[kind], (query, context) => {
      const { store, me } = context
      const meter = meterIn(context, kind, query)
      // Searching among this meter's recharges means that an id belonging to another meter is not
      // found.
      const recharge = store.meterRecharges.by('meter', meter.id).find(({ id }) => id === query.chargeId)
      if (!mayRevoke(kind, { brand: meter.brand, runtimeMode: runtimeModeOf(store, meter) }))
        fail('该设备不支持撤销充值')
      if (!recharge || !isStanding(recharge)) fail('该充值记录不可撤销')
      const isAwaited = recharge.status === RechargeStatus.awaited
      const [roomId = meter.roomId] = recharge.roomIds.length === 1 ? recharge.roomIds : []
      const sharing = prepayingRooms(store, meter).map(({ id }) => id)
      // Applies to money already credited: once a room stops sharing, its balance has been settled
      // and there is nothing left to take back. An awaited recharge has added nothing, so it skips
      // this check and the next.
      if (!isAwaited && recharge.roomIds.some(id => !sharing.includes(id)))
        fail('房间已不参与分摊，余额已结清，不可撤销')
      if (!isAwaited && haveLeft(store, roomId, recharge.bizIds)) fail('充值的租客已离房，余额已结清，不可撤销')
      const isWithdrawn = withdrawBill(context, recharge.id, recharge.billId, '撤销充值')
      // An awaited recharge whose bill cannot be withdrawn may still be paid, so it has to stand.
      // One that is done is revoked even if its bill stays.
      if (isAwaited && !isWithdrawn) fail('充值账单已在支付中，不可撤销')
      store.meterRecharges.change(recharge, { status: RechargeStatus.revoked, cancelReason: query.cancelReason })
      // Booked under the name of whoever revokes it, not of whoever made the recharge.
      if (!isAwaited) credit(store, meter, { ...recharge, createName: me.employee.name }, -1)
    }),
  ]),
])
