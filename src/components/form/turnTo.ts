import { toRaw } from 'vue'
import { pick, update } from '@/core/copy'

/** What was entered in a record under each of its kinds, as long as its form is open. */
const entered = new WeakMap<object, Map<string, object>>()

/**
 * Fills the fields that belong to a record's kind when another one is chosen: with what was entered there before, so that a
 * slip loses nothing, else with `blank`. Nothing of one kind goes out with another. True when the kind had been filled in.
 */
export function turnTo<Form extends object>(form: Form, from: unknown, to: unknown, blank: Partial<Form>): boolean {
  const fields = Object.keys(blank) as (keyof Form)[]
  const kinds = entered.get(toRaw(form)) ?? new Map<string, object>()
  entered.set(toRaw(form), kinds)
  const keyOf = (kind: unknown) => `${fields.join()}/${String(kind)}`
  const former = kinds.get(keyOf(to))
  kinds.set(keyOf(from), pick(form, fields))
  update<object>(form, blank, former)
  return !!former
}

/** The same as the `cb` of the column for `kind`. */
export const turning =
  <Form extends object>(kind: keyof Form, blank: NoInfer<Partial<Form>>) =>
  (form: Form, before: unknown): boolean =>
    turnTo(form, before, form[kind], blank)
