import { meterReading, type MeterReading } from '@/areas/meters/api/reading'
import { answer, fail } from '../../context'
import { findMeter } from './state'

/** How long the vendor takes to fetch a reading. */
const DELAY = 2500

// An operation is known by the moment at which it began, so nothing has to be kept of it.
export const readingHandlers = Object.values(meterReading).flatMap(({ start, result }) => [
  answer(start, ({ id }, context) =>
    findMeter(context, id).isOnline ? { operationId: String(context.store.now()) } : fail('设备离线，抄表失败'),
  ),
  answer(result, ({ id, operationId }, context): MeterReading => {
    const { isSilent, reading } = findMeter(context, id)
    const isReady = !isSilent && context.store.now() >= Number(operationId) + DELAY
    return isReady ? { latestReading: reading, billingMethod: 2 } : { latestReading: null }
  }),
])
