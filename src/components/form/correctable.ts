import { written } from './putBack'

/**
 * For rows that give way to a longer one. A row that is changed once more, with nothing else touched meanwhile, counts from the
 * rows as they were before, so that a slip loses none. `stays`: what the row is known by.
 */
export function correctable<Row>() {
  let last: { stays: string; index: number; from: readonly Row[]; to: string } | undefined
  return (
    rows: readonly Row[],
    index: number,
    stays: string,
    change: (rows: readonly Row[], index: number) => Row[],
  ): Row[] => {
    const first = last?.stays === stays && last.to === written(rows) ? last : { stays, index, from: rows }
    const next = change(first.from, first.index)
    last = { ...first, to: written(next) }
    return next
  }
}
