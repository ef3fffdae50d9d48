import { ref } from 'vue'

/**
 * Runs a save once at a time: while one is under way, further taps do nothing. The
 * action answers true when the record is saved and the screen is leaving; then it
 * stays closed, so that a late tap can't save twice. Any other outcome frees it.
 */
export function useSubmit<Args extends unknown[]>(action: (...args: Args) => Promise<boolean | void>) {
  const busy = ref(false)

  async function submit(...args: Args): Promise<void> {
    if (busy.value) return
    busy.value = true
    let leaving: boolean | void = false
    try {
      leaving = await action(...args)
    } finally {
      if (!leaving) busy.value = false
    }
  }

  return { busy, submit }
}
