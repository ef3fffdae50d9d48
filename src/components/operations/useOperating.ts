import { ref, watch } from 'vue'
import { topScreen } from '@/core/navigation'
import { openings } from '../overlay/openings'

/**
 * Begins one operation at a time. On a slow line it can take seconds until one asks its first question, and each further
 * tap would bring that question once more. `isBegun` holds until something shows, or the operation has ended.
 */
export function useOperating() {
  const isBegun = ref(false)

  async function begin(operation: () => unknown): Promise<void> {
    if (isBegun.value) return
    isBegun.value = true
    const forget = watch([topScreen, openings], () => (isBegun.value = false), { once: true })
    try {
      await operation()
    } finally {
      forget()
      isBegun.value = false
    }
  }

  return { isBegun, begin }
}
