import { BillStatus } from '@/areas/bills/codes'
import { Brand } from '@/areas/devices/rules/brands'
import * as api from '@/areas/meters/api/recharges'
import { ChargeType, MeterChange, PaymentMode, RechargeStatus } from '@/areas/meters/codes'
import { mayRevoke } from '@/areas/meters/rules/operations'
import { LARGEST_AMOUNT, toFen, toYuan } from '@/core/money'
import { requireAmount, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { stateOf } from '../bills/state'
import { residents } from '../checkIns/actions'
import { visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { currentContract } from '../tenantContracts/actions'
import { billMeter, plainBillSet } from './billing'
import { forEachKind } from './kinds'
import type { Meter, MeterRecharge } from './model'
import { moveBalance, noteChange } from './orders'
import { costOf, feeLines, hundredths, priceOf } from './prices'
import { kindOf, meterIn, runtimeModeOf } from './state'

const quantityFor = (meter: Meter, money: number) => (priceOf(meter) ? hundredths(money / priceOf(meter)) : 0)

function credit(store: Store, meter: Meter, { money, createName }: MeterRecharge, sign = 1): void {
  const before = meter.balance
  moveBalance(store, meter, sign * money)
  noteChange(store, meter, createName, MeterChange.balance, before, meter.balance, sign > 0 ? '充值' : '撤销充值')
}

export function bookRecharge(
  store: Store,
  meter: Meter,
  { requestNo, feeAmount, comment }: Pick<api.RechargeOrder, 'requestNo' | 'feeAmount' | 'comment'>,
  createName: string,
  status: number = RechargeStatus.done,
): MeterRecharge {
  if (meter.paymentMode !== PaymentMode.prepaid || meter.brand === Brand.plain) fail('仅预付费智能设备支持充值')
  const money = requireAmount(toFen(feeAmount), '充值金额', { min: -LARGEST_AMOUNT }) || fail('充值金额不能为0')
  if (money < 0 && !comment) fail('请输入备注')
  const recharge = store.meterRecharges.add({
    ...{ id: store.newId(), meterId: meter.id, createTime: store.now(), requestNo, money, status, createName, comment },
    quantity: quantityFor(meter, feeAmount),
    bizIds: [currentContract(store, meter.roomId) ?? [], residents(store, meter.roomId)].flat().map(({ id }) => id),
  })
  if (status === RechargeStatus.done) credit(store, meter, recharge)
  return recharge
}

/** A recharge that waits for its bill goes through when that is paid, and lapses with it. */
export function settleAwaitedRecharges(store: Store): void {
  for (const recharge of [...store.meterRecharges.by('status', String(RechargeStatus.awaited))]) {
    const bill = store.bills.get(recharge.billId)
    const status = bill && stateOf(store, bill).status
    if (status === BillStatus.unsettled) continue
    const isPaid = status === BillStatus.settled
    store.meterRecharges.change(recharge, { status: isPaid ? RechargeStatus.done : RechargeStatus.revoked })
    if (isPaid) credit(store, store.meters.get(recharge.meterId)!, recharge)
  }
}

const statusNames: Record<number, string> = {
  [RechargeStatus.awaited]: '待支付',
  [RechargeStatus.done]: '充值成功',
  [RechargeStatus.revoked]: '已撤销',
}

const toRows = (recharges: readonly MeterRecharge[]): api.Recharge[] =>
  newestFirst(recharges).map(
    ({ id, money, quantity, status, createTime, createName, comment, billId, cancelReason }) => ({
      ...{ id, status, createName, comment, billId, cancelReason, statusName: statusNames[status]! },
      ...{ feeAmount: toYuan(money), chargeAmount: quantity, chargeTime: createTime },
    }),
  )

const bookedBefore = ({ store }: Context, meter: Meter, { requestNo }: api.RechargeOrder) =>
  store.meterRecharges.by('meter', meter.id).find(recharge => requestNo && recharge.requestNo === requestNo)

export const rechargeHandlers = forEachKind((kind, marks) => [
  answer(kind === 'water' ? api.listWaterRecharges : api.listElectricRecharges, (query, { store, me }) => {
    const isVisible = visibleTo(store, me)
    const recharges = store.meterRecharges.all().filter(({ bizIds, meterId }) => {
      const meter = store.meters.get(meterId)!
      if (!bizIds.includes(query.bizId) || meter.tenantId !== me.enterprise.tenantId) return false
      const room = store.houses.rooms.get(meter.roomId)
      return (
        !!room && isVisible(room) && kindOf(meter) === kind && (!meter.water || is(query.waterMeterType, meter.water))
      )
    })
    return page(toRows(recharges), query)
  }),
  ...withRight(marks.view, [
    answer(api.listMeterRecharges[kind], (query, context) =>
      page(toRows(context.store.meterRecharges.by('meter', meterIn(context, kind, query).id)), query),
    ),
  ]),
  ...withRight(marks.recharge, [
    answer(api.calculateRecharge[kind], (query, context) => {
      const meter = meterIn(context, kind, query)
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
      if (bookedBefore(context, meter, order)) return {}
      const recharge = bookRecharge(context.store, meter, order, context.me.employee.name)
      const { electricFeeBill, waterFeeBill } = order
      const bills = waterFeeBill ? { ...waterFeeBill, billList: [waterFeeBill] } : electricFeeBill
      if (order.isGenBill && recharge.money > 0) recharge.billId = billMeter(context, meter, recharge.id, bills)
      return {}
    }),
    answer(api.applyForRecharge[kind], (order, context) => {
      const { store, me } = context
      const meter = meterIn(context, kind, order)
      const bearer = order[`${kind}FeeBill`] ?? fail('请选择费用承担方')
      const recharge =
        bookedBefore(context, meter, order) ??
        bookRecharge(store, meter, order, me.employee.name, RechargeStatus.awaited)
      const lines = feeLines(meter, meter, recharge.quantity, recharge.money)
      recharge.billId ??= billMeter(context, meter, recharge.id, plainBillSet(bearer, lines))
      return { billId: recharge.billId, fullAddress: placeOf(store, meter.roomId).fullAddress }
    }),
  ]),
  ...withRight(marks.revoke, [
    answer(api.revokeRecharge[kind], (query, context) => {
      const { store, me } = context
      const meter = meterIn(context, kind, query)
      const recharge = store.meterRecharges.by('meter', meter.id).find(({ id }) => id === query.chargeId)
      if (!mayRevoke(kind, { brand: meter.brand, runtimeMode: runtimeModeOf(store, meter) }))
        fail('该设备不支持撤销充值')
      if (recharge?.status !== RechargeStatus.done) fail('该充值记录不可撤销')
      store.meterRecharges.change(recharge, {
        status: RechargeStatus.revoked,
        cancelReason: query.cancelReason || fail('请输入撤销原因'),
      })
      credit(store, meter, { ...recharge, createName: me.employee.name }, -1)
    }),
  ]),
])
