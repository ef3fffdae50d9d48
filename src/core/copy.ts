/** A deep copy of plain data. Unlike `structuredClone`, it also takes reactive records. */
export function copyOf<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyOf) as Value
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, copyOf(member)])) as Value
}

/** Some fields of a record, or nothing when a condition isn't met. */
type Patch<Target> = Partial<Target> | false | '' | 0 | null | undefined

/** Writes into a record that is there. Unlike `Object.assign`, it lets the compiler ask whether the fields are its own. */
export function update<Target extends object>(target: Target, ...patches: Patch<NoInfer<Target>>[]): Target {
  return Object.assign(target, ...patches)
}

/** The record with these fields only. */
export const pick = <Whole extends object, Key extends keyof Whole>(
  whole: Whole,
  keys: readonly Key[],
): Pick<Whole, Key> => Object.fromEntries(keys.map(key => [key, whole[key]])) as Pick<Whole, Key>

/** 0 is a value. */
export const isFilled = (value: unknown) => (Array.isArray(value) ? value.length > 0 : (value ?? '') !== '')

/** The fields that have a value. */
export const filledOf = <Fields extends object>(fields: Fields): Partial<Fields> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => isFilled(value))) as Partial<Fields>

/** The fields in which an edited copy differs from what it was made of. */
export const editsIn = <Whole extends object>(edited: Whole, before: NoInfer<Whole>): Partial<Whole> =>
  pick(
    edited,
    (Object.keys(edited) as (keyof Whole)[]).filter(key => JSON.stringify(edited[key]) !== JSON.stringify(before[key])),
  )

/** The same object, live, with `parts` in place of its own; they may be getters. */
export const withParts = <Whole extends object, Parts extends object>(
  whole: Whole,
  parts: Parts,
): Omit<Whole, keyof Parts> & Parts =>
  Object.create(whole, Object.getOwnPropertyDescriptors(parts)) as Omit<Whole, keyof Parts> & Parts

/**
 * An edit as it goes out. A gateway may keep what it isn't sent, so what stood there `before` and was emptied goes as null;
 * what the record never told stays out.
 */
export function withEmptied<Sent extends object>(sent: Sent, before: object): Sent {
  const held = before as Record<string, unknown>
  const emptied = Object.entries(sent).filter(([key, value]) => value === undefined && isFilled(held[key]))
  return { ...sent, ...Object.fromEntries(emptied.map(([key]) => [key, null])) }
}

/** Some gateways send null for what others leave out. */
export function dropNulls(value: unknown): void {
  if (Array.isArray(value)) return value.forEach(dropNulls)
  if (typeof value !== 'object' || value === null) return
  const fields = value as Record<string, unknown>
  for (const name in fields) {
    if (fields[name] === null) delete fields[name]
    else dropNulls(fields[name])
  }
}
