import { ref, watch } from 'vue'
import { topScreen } from '@/core/navigation'
import { openings } from '../overlay/openings'

/**
 * Begins one operation at a time. On a slow line it can take seconds until one asks its first question, and each further
 * tap would bring that question once more. `isBegun` holds until something shows, or the operation has ended.
 */
export function useOperating() {
  const isBegun = ref(false)
  let newest = 0

  async function begin(operation: () => unknown): Promise<void> {
    if (isBegun.value) return
    isBegun.value = true
    const mine = ++newest
    // One that has shown something may end while the next has just begun.
    const release = () => void (mine === newest && (isBegun.value = false))
    const forget = watch([topScreen, openings], release, { once: true })
    try {
      await operation()
    } finally {
      forget()
      release()
    }
  }

  return { isBegun, begin }
}
