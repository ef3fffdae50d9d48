/*
 * Lists, links and releases the sub meters of electric meters. A sub meter can hang on two others:
 * on its main meter through pid and on an outdoor unit through outdoorUnitId. The handlers read or
 * change these links, closing usage before a link to an outdoor unit is made or a link is cut.
 */
import * as api from '@/areas/meters/api/subMeters'
import { MeterRole } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'
import { requireRight, withRight } from '../../checks'
import { answer, fail } from '../../context'
import { page } from '../../queries'
import { deviceMatcher } from '../devices/search'
import { placeOf } from '../houses/whereabouts'
import { unbindMeter } from './actions'
import { closeUsage } from './closing'
import { meterIn, tiedTo } from './state'

export const subMeterHandlers = withRight(meterMarks.electric.view, [
  answer(api.listAssociatedMeters, ({ electricId, meterType }, context) => {
    const { store } = context
    const meter = meterIn(context, 'electric', { id: electricId })
    // Asked for the main meter, this follows pid upwards and yields one meter or none; otherwise
    // it goes down to the meters tied to this one.
    const found = meterType === MeterRole.main ? [store.meters.get(meter.pid) ?? []].flat() : tiedTo(store, meter)
    return found.map(({ id, sn, roomId, meterSubType, associationTime, bindTime }) => ({
      ...{ id, sn, meterSubType, fullAddress: placeOf(store, roomId).fullAddress },
      allocationAssociationTime: associationTime ?? bindTime,
    }))
  }),
  answer(api.listBindableSubMeters, ({ authAccountId, sn = '', ...query }, context) => {
    const meters = context.store.meters
      .all()
      .filter(meter => meter.role === MeterRole.sub && !meter.outdoorUnitId)
      .filter(meter => meter.authAccountId === authAccountId && meter.sn.includes(sn))
      .filter(deviceMatcher(context, query))
      .map(({ id, sn, roomId }) => ({
        electricMeterId: id,
        sn,
        fullAddress: placeOf(context.store, roomId).fullAddress,
      }))
    return page(meters, query)
  }),
  answer(api.associateSubMeters, ({ meterId, meterIds }, context) => {
    const outdoorUnit = meterIn(context, 'electric', { meterId })
    if (outdoorUnit.role !== MeterRole.outdoorUnit) fail('仅空调外机表可关联子表')
    // Must come before the links change: sharesOf weighs an outdoor unit's usage by the meters
    // tied to it, so newcomers would otherwise bear part of what was used before they joined.
    closeUsage(context.store, outdoorUnit, context.me.employee.name)
    for (const id of meterIds) {
      const sub = meterIn(context, 'electric', { id })
      // An id listed twice fails the second time, because the first pass has already set its
      // outdoor unit.
      if (sub.role !== MeterRole.sub || sub.outdoorUnitId) fail('子表已被关联，请刷新后重试')
      Object.assign(sub, { outdoorUnitId: meterId, associationTime: context.store.now() })
    }
  }),
  answer(api.releaseSubMeter, (query, context) => {
    const sub = meterIn(context, 'electric', query)
    if (sub.role !== MeterRole.sub) fail('该设备不是子表')
    // Only the link is cut here and the meter stays in its room. Any other type unbinds it, which
    // takes a further right.
    if (query.meterType === MeterRole.outdoorUnit) {
      closeUsage(context.store, sub, context.me.employee.name)
      // It leaves the outdoor unit in which it shares, or else its main meter.
      sub[sub.outdoorUnitId ? 'outdoorUnitId' : 'pid'] = undefined
      return
    }
    requireRight(context, meterMarks.electric.unbind)
    unbindMeter(context.store, sub)
  }),
])
