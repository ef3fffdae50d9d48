import { toRaw } from 'vue'

const typedParts = new WeakMap<object, object>()

/** Of a record that also holds what is worked out, `typed` is what people have done. */
export const tellTyped = (record: object, typed: object): void => void typedParts.set(toRaw(record), typed)

/** What of a form would be lost if it were left. */
export const typedIn = <Values extends object>(values: Values): object => typedParts.get(toRaw(values)) ?? values
