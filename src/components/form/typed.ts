import { toRaw } from 'vue'

const typedParts = new WeakMap<object, object>()
const places = new WeakMap<object, (field: string) => string>()

/** Of a record that also holds what is worked out, `typed` is what people have done, each field where `placeOf` says. */
export function tellTyped(record: object, typed: object, placeOf = (field: string): string => field): void {
  typedParts.set(toRaw(record), typed)
  places.set(toRaw(record), placeOf)
}

/** What of a form would be lost if it were left. */
export const typedIn = <Values extends object>(values: Values): object => typedParts.get(toRaw(values)) ?? values

/** What people have chosen in a field, though something else may be prescribed by now. */
export const chosenIn = <Values extends object, Field extends keyof Values & string>(form: Values, field: Field) =>
  (typedIn(form) as Record<string, unknown>)[places.get(toRaw(form))?.(field) ?? field] as Values[Field] | undefined
