import { onScopeDispose } from 'vue'

const HOLD = 400
const TOLERANCE = 10

/** Handlers for `v-on` that tell a long press from taps and scrolling. The tap that a long press ends with goes nowhere. */
export function useLongPress(handle: (event: PointerEvent) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start: PointerEvent | undefined
  let wasLong = false
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  return {
    pointerdown(event: PointerEvent) {
      stop()
      start = event
      wasLong = false
      timer = setTimeout(() => {
        wasLong = true
        handle(event)
      }, HOLD)
    },
    pointermove(event: PointerEvent) {
      if (start && Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > TOLERANCE) stop()
    },
    pointerup: stop,
    pointercancel: stop,
    pointerleave: stop,
    contextmenu: (event: Event) => event.preventDefault(),
    clickCapture(event: Event) {
      if (wasLong) event.stopPropagation()
      wasLong = false
    },
  }
}
