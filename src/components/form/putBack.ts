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

/** For what was typed, null is something: a proposed value that was emptied (`useChoices`). */
const isSame = (one: unknown, other: unknown) => {
  const [text, otherText] = [one, other].map(value =>
    JSON.stringify(value, (_key, member: unknown) => (member === '' ? undefined : member)),
  )
  return text === otherText
}

/** As text. That of a fee is a list which ends with its subject's, and may lack the subject's group. */
function idOf(row: unknown): string | undefined {
  const id = isObject(row) ? row.id : undefined
  return String((isList(id) ? id.at(-1) : id) || '') || undefined
}
const haveIds = (rows: unknown[]) => rows.every(row => idOf(row))

/** A typed day comes back as a moment. */
const saysSame = (typed: unknown, stored: unknown) =>
  isSame(typed, stored) || (typeof stored === 'number' && typed === formatDate(stored))

/** What was added comes with an id once it is saved, also where the reply to that was lost. */
const isSaved = (added: unknown, row: unknown) =>
  isObject(added) &&
  isObject(row) &&
  Object.values(added).some(Boolean) &&
  Object.entries(added).every(([name, value]) => !value || saysSame(value, row[name]))

/** Rows are the same by their ids: what was added or removed stays so, and the others are renewed. */
function putBackRows(now: unknown[], before: unknown[], typed: unknown[]): void {
  const find = (rows: unknown[], row: unknown) => rows.find(one => idOf(one) === idOf(row))
  const kept = now.filter(row => !find(before, row) || find(typed, row))
  for (const row of kept) {
    const mine = find(typed, row)
    if (mine) putBack(row as Fields, (find(before, row) ?? {}) as Fields, mine as Fields)
  }
  const come = kept.filter(row => !find(before, row) && !find(typed, row))
  const added = typed.filter(row => {
    if (idOf(row)) return !find(before, row) && !find(now, row)
    const place = come.findIndex(one => isSaved(row, one))
    if (place >= 0) come.splice(place, 1)
    return place < 0
  })
  now.splice(0, now.length, ...kept, ...added)
}

/** Puts back into a record that was filled anew what had been changed in it since `before`. */
export function putBack(now: object, before: object, typed: object): void {
  if (isList(now) && isList(typed)) {
    // A list that nobody else has changed comes back in its own order.
    if (isList(before) && haveIds(now) && haveIds(before) && !isSame(now, before)) putBackRows(now, before, typed)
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
