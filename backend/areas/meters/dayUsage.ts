// What meters have counted, day by day.
import { sumOf } from '@/areas/bills/rules/amounts'
import type { OfMeter } from '@/areas/meters/api/kinds'
import * as api from '@/areas/meters/api/records'
import { MeterRole, type MeterKind } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'
import type { PageQuery } from '@/core/endpoint'
import { withRight } from '../../checks'
import { addDays } from '../../clock'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { forEachKind } from './kinds'
import type { Meter } from './model'
import { hundredths } from './prices'
import { divide, usageBetween } from './sharing'
import { meterIn, outdoorUnitsOf, subMetersOf, tiedTo } from './state'

type Query = OfMeter & PageQuery & api.UsageBounds

/** A day is counted at the midnight that ends it. */
const usedBy = (store: Store, meters: Meter[], midnight: number): number =>
  hundredths(sumOf(meters, meter => usageBetween(store, meter, addDays(midnight, -1), midnight)))

function pageOf(days: api.DayUsage[], query: Query) {
  const least = query.powerDayUsageBegin ?? query.waterDayUsageBegin ?? 0
  const most = query.powerDayUsageEnd ?? query.waterDayUsageEnd ?? Infinity
  return page(days.filter(({ totalUsage }) => totalUsage >= least && totalUsage <= most).reverse(), query)
}

const ownUsage =
  (kind: MeterKind, withSubMeters = false) =>
  (query: Query, context: Context) => {
    const { store } = context
    const meter = meterIn(context, kind, query)
    const subMeters = withSubMeters ? subMetersOf(store, meter) : []
    const readySince = store.houses.rooms.get(meter.roomId)?.readySince ?? Infinity
    let vacancy: { vacantDate: number; vacantTotalUsage: number } | undefined
    const days = store.meterDays.by('meter', meter.id).map(({ id, createTime, usage, isVacant }) => {
      const day = addDays(createTime, -1)
      const { vacantDate = Math.min(readySince, day), vacantTotalUsage = 0 } = vacancy ?? {}
      vacancy = isVacant ? { vacantDate, vacantTotalUsage: hundredths(vacantTotalUsage + usage) } : undefined
      return { id, day, totalUsage: usage, subUsage: usedBy(store, subMeters, createTime), ...vacancy }
    })
    const dynamicColumnList = subMeters.length ? [{ prop: 'subUsage', label: '子表用电量(度)' }] : []
    return { dataContent: pageOf(days, query), dynamicColumnList }
  }

/** The part of an outdoor unit's day that falls to the meter or its sub meters. */
function partOf(store: Store, unit: Meter, meter: Meter, midnight: number): number {
  const sharers = tiedTo(store, unit)
  const parts = divide(
    usedBy(store, [unit], midnight),
    sharers.map(sub => usedBy(store, [sub], midnight)),
  )
  return sumOf(
    parts.filter((_part, index) => [sharers[index]!.id, sharers[index]!.pid].includes(meter.id)),
    part => part,
  )
}

export const dayUsageHandlers = [
  ...forEachKind((kind, marks) => withRight(marks.view, [answer(api.listDayUsage[kind], ownUsage(kind))])),
  ...withRight(meterMarks.electric.view, [
    answer(api.listDayUsage.withSubMeters, ownUsage('electric', true)),
    answer(api.listAssociatedUsage, (query, context) => {
      const { store } = context
      const meter = meterIn(context, 'electric', query)
      const units = query.meterType === MeterRole.outdoorUnit ? outdoorUnitsOf(store, meter) : undefined
      const others = units ?? tiedTo(store, meter)
      const midnights = new Set(others.flatMap(({ id }) => store.meterDays.by('meter', id).map(day => day.createTime)))
      const days = [...midnights]
        .sort((one, other) => one - other)
        .map(midnight => ({
          id: String(midnight),
          day: addDays(midnight, -1),
          totalUsage: usedBy(store, others, midnight),
          consumption: units && hundredths(sumOf(units, unit => partOf(store, unit, meter, midnight))),
        }))
      return pageOf(days, query)
    }),
  ]),
]
