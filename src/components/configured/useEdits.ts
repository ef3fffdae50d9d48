import { reactive, watch } from 'vue'
import { copyOf, update } from '@/core/copy'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * A copy of a record to edit in a pop-up. What the user hasn't touched follows the
 * record, so that an answer that arrives meanwhile isn't lost; `submit` writes the rest back.
 */
export function useEdits<Model extends object>(model: () => Model) {
  let base = copyOf(model())
  const copy = reactive(copyOf(base)) as Model
  /** Also where it reads as before: a value that was only proposed is settled by that. */
  const written = new Set<unknown>()
  const draft = new Proxy(copy, {
    set(target, field, value) {
      written.add(field)
      return Reflect.set(target, field, value)
    },
  })
  const fields = (...records: Model[]) => Object.keys(update({}, ...records)) as (keyof Model)[]
  const isEdited = (field: keyof Model) => written.has(field) || !isSame(copy[field], base[field])

  watch(
    () => copyOf(model()),
    next => {
      for (const field of fields(base, next))
        if (!isEdited(field) && !isSame(base[field], next[field])) copy[field] = copyOf(next[field])
      base = next
    },
  )

  function submit(): void {
    for (const field of fields(base, copy).filter(isEdited)) model()[field] = copyOf(copy[field])
  }

  return { draft, submit }
}
