import { formatDate, type DateValue } from '../src/core/date'

export { flag } from '../src/core/number'

/** One page of the records, as every list answers. A size of -1 asks for all rows. */
export function page<Row>(rows: Row[], { current = 1, size = 10 }: { current?: number; size?: number }) {
  const length = Number(size) < 0 ? Math.max(rows.length, 1) : Number(size)
  const start = (Number(current) - 1) * length
  return { records: rows.slice(start, start + length), total: rows.length, pages: Math.ceil(rows.length / length) }
}

/**
 * Bounds arrive as texts or moments and mean whole days, the last one included; an empty bound is none.
 * What has no time yet lies within no bounds.
 */
export function isWithinDays(time: DateValue | undefined, begin?: DateValue | null, end?: DateValue | null): boolean {
  const day = formatDate(time)
  return (!begin || day >= formatDate(begin)) && (!end || (day !== '' && day <= formatDate(end)))
}

/** Of two that came in the same millisecond, the later one. */
export const newestFirst = <Row extends { createTime: number }>(rows: readonly Row[]): Row[] =>
  [...new Set(rows)].reverse().sort((one, other) => other.createTime - one.createTime)

// A criterion that isn't set holds for everything.
export const isSet = <Value>(value: Value | '' | null | undefined): value is Value => (value ?? '') !== ''
/** A value that takes long to find comes as a function. */
export const is = (wanted: unknown, value: unknown) =>
  !isSet(wanted) || String(wanted) === String(typeof value === 'function' ? value() : value)
export const isAmong = (wanted: readonly unknown[] | null | undefined, value: unknown) =>
  !wanted?.length || wanted.map(String).includes(String(value))
