import { formatDate } from '@/core/date'

type Fields = Record<string, unknown>

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const isList = (value: unknown): value is unknown[] => Array.isArray(value)

/** A value as a text to compare. What is empty in one way is the same as what is empty in another. */
export const written = (values: unknown) =>
  JSON.stringify(values, (_key, value: unknown) => (value === null || value === '' ? undefined : value))

/** The same of a record that was kept as JSON. */
export const writtenIn = (json: string) => written(JSON.parse(json))

/**
 * How a form stands without what was typed, once its record has filled it anew: what the record doesn't fill is as it was
 * `before`. `typed`: the form until then.
 */
export function refilled(now: object, before: object, typed: object): object {
  if (isList(now)) return now
  const [fresh, old, mine] = [now as Fields, before as Fields, typed as Fields]
  const unfilled = Object.keys(fresh).filter(name => written(fresh[name]) === written(mine[name]))
  return { ...fresh, ...Object.fromEntries(unfilled.map(name => [name, old[name]])) }
}

/** Inputs write "" where nothing stood. But null is something: a proposed value that was emptied (`useChoices`). */
const asTyped = (value: unknown) =>
  JSON.stringify(value, (_key, member: unknown) => (member === '' ? undefined : member))
const isSame = (one: unknown, other: unknown) => asTyped(one) === asTyped(other)

/** As text. That of a fee is a list which ends with its subject's, and may lack the subject's group. */
const idOf = (row: unknown): string => (isObject(row) ? String([row.id].flat().at(-1) ?? '') : '')

/** What was added comes with an id once it is saved, also where the reply to that was lost. A typed day may come as a moment. */
const isSaved = (added: unknown, row: unknown) =>
  Object.entries(added as Fields).every(([name, value]) => {
    const stored = (row as Fields)[name]
    return !value || isSame(value, stored) || value === formatDate(stored as number)
  })

/** Rows are the same by their ids: what was added or removed stays so, and the others are renewed. */
function putBackRows(now: unknown[], before: unknown[], typed: unknown[]): void {
  const find = (rows: unknown[], row: unknown) => rows.find(one => idOf(one) === idOf(row))
  const kept = now.filter(row => !find(before, row) || find(typed, row))
  for (const row of kept) {
    const mine = find(typed, row)
    if (mine) putBack(row as Fields, (find(before, row) ?? {}) as Fields, mine as Fields)
  }
  const come = now.filter(row => !find(before, row))
  const added = typed.filter(row =>
    idOf(row) ? !find(before, row) && !find(now, row) : !come.some(one => isSaved(row, one)),
  )
  now.splice(0, now.length, ...kept, ...added)
}

/** Puts back into a record that was filled anew what had been changed in it since `before`. */
export function putBack(now: object, before: object, typed: object): void {
  if (isList(now) && isList(typed)) {
    // A list that nobody else has changed comes back in its own order.
    if (isList(before) && [...now, ...before].every(idOf) && !isSame(now, before)) putBackRows(now, before, typed)
    else now.splice(0, now.length, ...typed)
    return
  }
  const [fresh, old, mine] = [now as Fields, before as Fields, typed as Fields]
  for (const name of Object.keys({ ...old, ...mine })) {
    // A proposed text that was emptied (`useChoices`) stands where nobody had chosen anything.
    const isEmptied = mine[name] === '' && !(name in old)
    if (!isEmptied && isSame(old[name], mine[name])) continue
    const part = fresh[name]
    // A record within the form belongs together: one person's account never lands under another's name.
    if (isObject(part) && isObject(mine[name])) putBack(part, isList(part) ? (old[name] ?? []) : part, mine[name])
    else fresh[name] = mine[name]
  }
}
