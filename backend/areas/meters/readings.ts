import { meterReading, type MeterReading } from '@/areas/meters/api/reading'
import { BillingMethod } from '@/areas/meters/codes'
import { answer, fail } from '../../context'
import { forEachKind } from './kinds'

import { meterIn } from './state'

/** How long the vendor takes to fetch a reading. */
const DELAY = 2500

// An operation is known by the moment at which it began, so nothing has to be kept of it.
export const readingHandlers = forEachKind(kind => [
  answer(meterReading[kind].start, (query, context) => {
    const { isFaulty, isOnline } = meterIn(context, kind, query)
    if (isFaulty || !isOnline) fail(isFaulty ? '设备异常，请检查设备' : '设备离线，抄表失败')
    return { operationId: String(context.store.now()) }
  }),
  answer(meterReading[kind].result, ({ id, operationId }, context): MeterReading => {
    const { isSilent, isFailing, reading } = meterIn(context, kind, { id })
    if (isSilent || context.store.now() < Number(operationId) + DELAY) return { latestReading: null }
    return isFailing ? fail('设备执行失败，请重试') : { latestReading: reading, billingMethod: BillingMethod.counter }
  }),
])
