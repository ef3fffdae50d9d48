import { toRaw } from 'vue'

const keys = new WeakMap<object, symbol>()

/** The `key` of a row that has no id yet: its component stays with it when one before it is removed. */
export function keyOf(row: object): symbol {
  const key = keys.get(toRaw(row)) ?? Symbol()
  keys.set(toRaw(row), key)
  return key
}
