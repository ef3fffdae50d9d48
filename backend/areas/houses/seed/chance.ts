/** Figures that look drawn at random and are the same on every start. */
export interface Chance {
  /** A whole number from `from` to `to`, both included. */
  between: (from: number, to: number) => number
  pick: <Value>(values: readonly Value[]) => Value
}

export function createChance(seed: number): Chance {
  let state = seed
  const next = () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
  const between = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))
  return { between, pick: values => values[between(0, values.length - 1)]! }
}
