import type { ScatteredPeriod } from '../api'

// The scattered periods of a contract, on their way from the gateway and to it.

/** An end of the term without one may come as an empty record. */
export const onlySet = (period?: ScatteredPeriod | null) => (period?.beginTime ? period : undefined)

export function switchedOn(period?: ScatteredPeriod): ScatteredPeriod | undefined {
  const set = onlySet(period)
  return set && { ...set, status: true }
}
