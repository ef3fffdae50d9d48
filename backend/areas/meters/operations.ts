import * as api from '@/areas/meters/api/operations'
import { AllocationMode, MeterChange, MeterRole, OperationResult, OrderState } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'
import { toFen } from '@/core/money'
import { requireAmount, requireRight, withRight } from '../../checks'
import { answer, fail } from '../../context'
import { unbindMeter } from './actions'
import { closeUsage, endShares } from './closing'
import { forEachKind } from './kinds'
import { carryOutNow, moveBalance, noteChange, ordersFor, requireReachable, send } from './orders'
import { meterIn, subMetersOf } from './state'

const results: Record<OrderState, OperationResult> = {
  [OrderState.running]: OperationResult.running,
  [OrderState.done]: OperationResult.done,
  [OrderState.failed]: OperationResult.failed,
}

const ofBothKinds = forEachKind((kind, marks) => [
  answer(api.powerOff[kind], (query, context) => {
    requireRight(context, marks.powerOff)
    const meter = meterIn(context, kind, query)
    return send(context, meter, ordersFor(context, meter).powerOff(query.valveForcePowerOff))
  }),
  answer(api.powerOn[kind], (query, context) => {
    requireRight(context, marks.powerOn)
    if (query.guaranteeDeadline) requireRight(context, meterMarks.electric.guarantee)
    const meter = meterIn(context, kind, query)
    return send(context, meter, ordersFor(context, meter).powerOn(query.guaranteeDeadline))
  }),
  answer(api.clearMeter[kind], (query, context) => {
    requireRight(context, marks.clear)
    const meter = meterIn(context, kind, query)
    const roomId = query.isAllocation ? (query.houseId ?? fail('请选择房间')) : undefined
    const order = ordersFor(context, meter).clear(roomId)
    meter.roomToClear = query.sendingMethod ? roomId : undefined
    // What a phone takes to the meter is booked when the meter has answered it.
    return query.sendingMethod ? {} : send(context, meter, order)
  }),
  answer(api.setOverdraft[kind], (query, context) => {
    requireRight(context, marks.overdraft)
    const meter = meterIn(context, kind, query)
    return send(context, meter, ordersFor(context, meter).overdraft(query.overdraft, query.comment))
  }),
  answer(api.setPaymentMode[kind], (query, context) => {
    requireRight(context, marks.paymentMode)
    const meter = meterIn(context, kind, { ...query, id: query.electricMeterIdList?.[0] })
    if (meter.role !== MeterRole.main) fail('仅主表支持调整付费模式')
    requireReachable(meter)
    carryOutNow(context, meter, ordersFor(context, meter).paymentMode(query.paymentMode, query.overdraft))
    return {}
  }),
  answer(api.setUnitPrice[kind], (query, context) => {
    requireRight(context, marks.price)
    const { multiRatePrice, unitPrice, extraFeeSettingList: extraFees, comment } = query
    for (const price of multiRatePrice ? Object.values(multiRatePrice) : [unitPrice])
      requireAmount(toFen(price), '单价')
    for (const fee of extraFees ?? []) requireAmount(toFen(fee.unitPrice), '附加费用', { min: 0 })
    for (const id of query[`${kind}MeterIdList`] ?? []) {
      const meter = meterIn(context, kind, { id })
      closeUsage(context.store, meter, context.me.employee.name)
      const [from, to] = [meter.multiRatePrice ?? meter.unitPrice, multiRatePrice ?? unitPrice]
      noteChange(context.store, meter, context.me.employee.name, MeterChange.unitPrice, from, to, comment)
      Object.assign(meter, {
        unitPrice: unitPrice ?? meter.unitPrice,
        multiRatePrice,
        extraFees: extraFees ?? meter.extraFees,
      })
    }
  }),
  answer(api.removeMeter[kind], (query, context) => {
    requireRight(context, marks.unbind)
    const meter = meterIn(context, kind, query)
    if (subMetersOf(context.store, meter).length) fail('请先解绑子表后再解绑主表')
    unbindMeter(context.store, meter)
  }),
  ...withRight(marks.view, [
    answer(api.syncMeter[kind], (query, context) => void meterIn(context, kind, query)),
    answer(api.starSync[kind], (query, context) => {
      const meter = meterIn(context, kind, query)
      return send(context, meter, ordersFor(context, meter).sync())
    }),
    answer(api.starInit[kind], (query, context) => {
      const meter = meterIn(context, kind, query)
      return send(context, meter, ordersFor(context, meter).init())
    }),
    answer(api.getOperationResult[kind], (query, context) => {
      const order = context.store.meterLogs.get(query.operationId) ?? fail('操作不存在')
      meterIn(context, kind, { id: order.meterId })
      return { result: results[order.state!] }
    }),
  ]),
])

export const operationHandlers = [
  ...ofBothKinds,
  answer(api.editElectricInfo, ({ id, uuid, name }, context) => {
    requireRight(context, meterMarks.electric.edit)
    const meter = meterIn(context, 'electric', { id })
    const isTaken = context.store.meters
      .all()
      .some(other => other.id !== id && other.tenantId === meter.tenantId && other.sn === uuid)
    if (isTaken) fail('该设备序列号已被绑定')
    Object.assign(meter, { sn: uuid, name })
  }),
  answer(api.setAllocationMode, ({ electricMeterIdList, pubAllocationMode }, context) => {
    requireRight(context, meterMarks.electric.allocation)
    const { store, me } = context
    for (const id of electricMeterIdList) {
      const meter = meterIn(context, 'electric', { id })
      if (meter.pubAllocationMode === pubAllocationMode) continue
      const leaving = pubAllocationMode === AllocationMode.none ? Object.keys(meter.roomBalances ?? {}) : []
      endShares(store, meter, leaving, me.employee.name, '已调整分摊模式')
      meter.pubAllocationMode = pubAllocationMode
    }
  }),
  answer(api.endGuarantee, (query, context) => {
    requireRight(context, meterMarks.electric.guarantee)
    const meter = meterIn(context, 'electric', query)
    meter.guaranteeDeadline = undefined
    moveBalance(context.store, meter, 0)
  }),
]
