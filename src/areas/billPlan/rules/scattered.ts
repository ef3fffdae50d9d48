import { toYuan, type Fen } from '@/core/money'
import type { ScatteredPeriod } from '../api'

// The scattered periods of a contract, on their way from the gateway and to it.

/** An end of the term without one may come as an empty record. */
export const onlySet = (period?: ScatteredPeriod | null) => (period?.beginTime ? period : undefined)

/** With the monthly rent that it is a part of. An empty record says that there is none, or no longer. */
export function scatteredToWire(period?: ScatteredPeriod, rent?: Fen): ScatteredPeriod {
  const set = onlySet(period)
  return set ? { ...set, status: true, price: toYuan(rent) } : ({} as ScatteredPeriod)
}
