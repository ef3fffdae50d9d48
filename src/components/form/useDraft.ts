import { onScopeDispose, toRaw } from 'vue'
import { update } from '@/core/copy'
import { session } from '@/core/session'

const drafts = new Map<string, object>()
const restored = new WeakSet<object>()

/** It holds what the user typed before the session ended. */
export const isRestored = (form: object | undefined): boolean => !!form && restored.has(toRaw(form))

/**
 * Keeps what was typed when the session ends under the form, and fills it in when the same person opens the
 * same form in the same company again. `name` says which form and which record, also where the record came as the screen's input.
 * Of a form that nobody touched nothing stays, for its record may have changed by then. Drafts stay in memory only.
 */
export const useDraft = (name: string, form: object): void => useKeptDraft(name, form)()

/** The same for a form that loads first: it fills in what was kept with the function that is answered. */
export function useKeptDraft(name: string, form: object): () => void {
  const key = `${session.owner()}/${name}`
  const begun = session.number()
  const kept = drafts.get(key)
  drafts.delete(key)
  let untouched = JSON.stringify(form)
  onScopeDispose(() => {
    if (session.number() !== begun && JSON.stringify(form) !== untouched) drafts.set(key, { ...form })
  })
  return () => {
    untouched = JSON.stringify(form)
    if (!kept) return
    const before = partsOf(form).map(part => JSON.stringify(part))
    update(form, kept)
    partsOf(form).forEach((part, index) => JSON.stringify(part) !== before[index] && restored.add(toRaw(part)))
  }
}

/** The form, and those that it holds. */
const partsOf = (form: object): object[] => [
  form,
  ...Object.values(form).map((part: unknown) => (typeof part === 'object' && part ? part : {})),
]
