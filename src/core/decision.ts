import type { Decision } from './api/configuration'
import { parseJsonSafe } from './text'

/** One thing that a company or a department decides, and what its answer means. */
export interface DecisionRule<Value> {
  bizPoint: string
  mark: string
  module: string
  /** Also gets undefined: when nothing was decided, or the question failed. */
  read: (decided: Decision | undefined) => Value
}

/** Declares a decision; areas keep theirs in `rules/decisions.ts`, where the back end finds them too. */
export const decision = <Value>(
  module: string,
  bizPoint: string,
  mark: string,
  read: DecisionRule<Value>['read'],
): DecisionRule<Value> => ({ module, bizPoint, mark, read })

// The usual ways to read one.

export const unlessOff = (decided: Decision | undefined): boolean => decided?.onOff !== 0
export const ifOn = (decided: Decision | undefined): boolean => decided?.onOff === 1

export const numberOr =
  (fallback: number) =>
  (decided: Decision | undefined): number => {
    const value = decided?.value ?? ''
    return value === '' || Number.isNaN(Number(value)) ? fallback : Number(value)
  }

export const jsonOr =
  <Value>(fallback: Value) =>
  (decided: Decision | undefined): Value =>
    parseJsonSafe(decided?.value, fallback)
