import type { IconName } from './icons'
import type { HeldMarks, Mark } from './marks'

/** One thing that may be done with a record now. */
export interface OperationItem<Type extends string = string> {
  type: Type
  name: string
  icon: IconName
  /** The lower, the earlier. */
  sort: number
}

/** An operation of a menu's table: who may see it, and for which records. */
export interface MenuEntry<Rec, Type extends string> extends Omit<OperationItem<Type>, 'name'> {
  name: string | ((record: Rec) => string)
  /** One of these marks must be held; everybody sees an entry without any. */
  marks?: readonly Mark[]
  when?: (record: Rec) => boolean
}

/** The operations that the record's state and the person's marks leave; equal sorts keep the table's order. */
export function buildMenu<Rec, Type extends string>(
  entries: readonly MenuEntry<Rec, Type>[],
  record: Rec,
  marks: HeldMarks,
): OperationItem<Type>[] {
  return entries
    .filter(entry => !entry.marks || entry.marks.some(mark => marks.has(mark)))
    .filter(entry => !entry.when || entry.when(record))
    .map(({ type, name, icon, sort }) => ({ type, name: typeof name === 'string' ? name : name(record), icon, sort }))
    .sort((one, other) => one.sort - other.sort)
}

/** True for any of the values; a missing one is none of them. */
export const isOneOf = <Value>(value: Value | undefined, ...values: Value[]): boolean =>
  value !== undefined && values.includes(value)
