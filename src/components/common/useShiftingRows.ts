import { watch } from 'vue'
import { useScreenContext } from '@/core/navigation'

/**
 * Rows that come or go put others in their place, under a finger that is already on its way. To be called then: the part
 * that scrolls has just come into sight (`styles/taps.css`).
 */
export function useShift(): () => void {
  const context = useScreenContext()
  return () => {
    const part = context?.scroller
    if (!part) return
    part.style.animation = 'none'
    // The animation begins anew only where the page was laid out without it.
    part.getBoundingClientRect()
    part.style.animation = ''
  }
}

/** `rows` reads otherwise whenever some have come or gone. */
export const useShiftingRows = (rows: () => string | number) => watch(rows, useShift(), { flush: 'post' })
