import { change, post, type ById } from '@/core/endpoint'

/** A reading, or the operation to ask about while the vendor fetches one. */
export interface MeterReading {
  operationId?: string
  latestReading?: number | null
  /** What the reading is: 1 a balance, 2 the counter, 3 an amount of money. */
  billingMethod?: 1 | 2 | 3
}

const readingOf = (family: 'electric_meter' | 'water_meter') => ({
  start: change<ById, MeterReading>(`/app2b/sd/${family}/start_reading`, { repeatable: true }),
  result: post<ById & { operationId: string }, MeterReading>(`/app2b/sd/${family}/get_reading_result`, { fresh: true }),
})

export const meterReading = { electric: readingOf('electric_meter'), water: readingOf('water_meter') }
