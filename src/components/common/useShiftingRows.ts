import { watch } from 'vue'
import { useScreenContext } from '@/core/navigation'

/**
 * Rows that come or go put others in their place, under a finger that is already on its way. Whenever `rows` reads
 * otherwise, the part that scrolls has just come into sight (`styles/taps.css`).
 */
export function useShiftingRows(rows: () => string | number): void {
  const context = useScreenContext()
  watch(
    rows,
    () => {
      const part = context?.scroller
      if (!part) return
      part.style.animation = 'none'
      // The animation begins anew only where the page was laid out without it.
      part.getBoundingClientRect()
      part.style.animation = ''
    },
    { flush: 'post' },
  )
}
