import { EventEmitter } from 'node:events'

/**
 * Runs the work, and puts everything that can be reached from `root` back as it was when the work throws.
 * Records are restored in place, so whatever points to one keeps pointing to the right one.
 */
export function allOrNothing<Value>(root: object, work: () => Value): Value {
  const before = copyAll(root)
  try {
    return work()
  } catch (error) {
    for (const [object, copy] of before) restore(object, copy)
    throw error
  }
}

/** File contents are never changed in place; connections and timers are no records. */
const isRecord = (object: object) =>
  !(ArrayBuffer.isView(object) || object instanceof EventEmitter || 'unref' in object)

/** A shallow copy of every object below the root. */
function copyAll(root: object): Map<object, object> {
  const copies = new Map<object, object>()
  const waiting = [root]
  const reach = (value: unknown) => {
    if (typeof value === 'object' && value !== null) waiting.push(value)
  }
  for (let object = waiting.pop(); object; object = waiting.pop()) {
    if (copies.has(object) || !isRecord(object)) continue
    if (Array.isArray(object) || object instanceof Set) {
      copies.set(object, [...object])
      object.forEach(reach)
    } else if (object instanceof Map) {
      copies.set(object, [[...object.keys()], [...object.values()]])
      object.forEach(reach)
    } else {
      const copy: Record<string, unknown> = { ...object }
      copies.set(object, copy)
      for (const key in copy) reach(copy[key])
    }
  }
  return copies
}

function restore(object: object, copy: object): void {
  if (Array.isArray(object)) {
    const items = copy as unknown[]
    if (object.length !== items.length) object.length = items.length
    items.forEach((item, index) => Object.is(object[index], item) || (object[index] = item))
  } else if (object instanceof Set) {
    object.clear()
    for (const item of copy as unknown[]) object.add(item)
  } else if (object instanceof Map) {
    const [keys, values] = copy as [unknown[], unknown[]]
    object.clear()
    keys.forEach((key, index) => object.set(key, values[index]))
  } else {
    const [now, then] = [object, copy] as [Record<string, unknown>, Record<string, unknown>]
    for (const key of Object.keys(now)) if (!(key in then)) delete now[key]
    // `Reflect.set` passes over fields that are computed by a getter.
    for (const key in then) if (!Object.is(now[key], then[key])) Reflect.set(now, key, then[key])
  }
}
