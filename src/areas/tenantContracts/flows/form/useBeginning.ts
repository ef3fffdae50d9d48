import { ref } from 'vue'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import type { Latest } from '@/components/form/useLatest'
import { isRequestFailure } from '@/core/request'

interface Draft {
  form: object
  /** What is asked before somebody can type, if that has to be waited for. */
  latest?: Latest
  keepAsLeft(): unknown
}

/**
 * Begins the form of a screen, and puts back what was typed before the session ended. `begin` answers false when what
 * it starts from couldn't be loaded; what it would ask waits until the form is `whole`. `name` says which form it is.
 */
export function useBeginning(
  draft: Draft,
  name: string,
  begin: (whole: Promise<void>) => Promise<boolean | undefined>,
) {
  const hasFailed = ref(false)
  /** All that proposes something has done so, which would replace what is typed before. */
  const isReady = ref(false)
  const restore = useKeptDraft(name, draft.form)
  let tellWhole = () => {}
  const whole = new Promise<void>(resolve => (tellWhole = resolve))

  async function load() {
    hasFailed.value = false
    try {
      hasFailed.value = !(await begin(whole))
    } catch (error) {
      hasFailed.value = true
      if (!isRequestFailure(error)) throw error
    }
    if (hasFailed.value) return
    await draft.latest?.settled()
    restore()
    isReady.value = true
    if (isRestored(draft.form)) await draft.keepAsLeft()
    tellWhole()
  }
  void load()
  return { hasFailed, isReady, load }
}
