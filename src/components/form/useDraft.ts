import { onScopeDispose } from 'vue'
import { session } from '@/core/session'
import { storage } from '@/core/storage'

const drafts = new Map<string, object>()

/**
 * Keeps what was typed when the session ends under the form, and fills it in when the same person opens the
 * same form again. `name` says which form and which record. Drafts stay in memory only.
 */
export function useDraft(name: string, form: object): void {
  const key = `${storage.get<string>('empAccountId')}/${name}`
  const begun = session.number()
  Object.assign(form, drafts.get(key))
  drafts.delete(key)
  onScopeDispose(() => {
    if (session.number() !== begun) drafts.set(key, { ...form })
  })
}
