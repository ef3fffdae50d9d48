// Tests that the lists of this area share; like those of the bills, one that nobody asked for is nothing.
import { fail } from '../../context'
import type { Store } from '../../store'
import { departmentsBelow } from '../accounts/departments'
import { isSet } from '../bills/filters'

export const equal = <Row>(wanted: unknown, valueOf: (row: Row) => unknown) =>
  isSet(wanted) && ((row: Row) => String(valueOf(row)) === String(wanted))

export function inDepartment<Row>(store: Store, deptId: string | undefined, deptOf: (row: Row) => string | undefined) {
  const departments = departmentsBelow(store, deptId)
  return departments.length && ((row: Row) => departments.includes(deptOf(row) ?? ''))
}

export function mentioning<Row>(keyword: string | undefined, textsOf: (row: Row) => (string | undefined)[]) {
  const wanted = keyword?.trim()
  return wanted && ((row: Row) => textsOf(row).some(text => text?.includes(wanted)))
}

/** The records of a batch, each once. */
export const chosen = <Row>(ids: readonly string[] | undefined, find: (id: string) => Row): Row[] =>
  ids?.length ? [...new Set(ids)].map(id => find(id)) : fail('至少选择一条记录')
