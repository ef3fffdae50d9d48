import { onScopeDispose } from 'vue'

const HOLD = 400
const TOLERANCE = 10

/** The tap that a lifted finger makes lands on whatever lies under it by then, such as the sheet that has just opened. */
function swallowTap(): void {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const stop = () => listening.abort()
  const swallow = (event: Event) => {
    event.stopPropagation()
    event.preventDefault()
    stop()
  }
  addEventListener('click', swallow, options)
  addEventListener('pointerdown', stop, options)
  addEventListener('keydown', stop, options)
}

/**
 * Handlers for `v-on` that tell a long press from taps and scrolling. The tap that a long press ends with
 * goes nowhere, unless `handle` answers false since nothing is to be held there.
 */
export function useLongPress(handle: (event: PointerEvent) => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start: PointerEvent | undefined
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  return {
    pointerdown(event: PointerEvent) {
      stop()
      start = event
      timer = setTimeout(() => {
        if (handle(event) !== false) swallowTap()
      }, HOLD)
    },
    pointermove(event: PointerEvent) {
      if (start && Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > TOLERANCE) stop()
    },
    pointerup: stop,
    pointercancel: stop,
    pointerleave: stop,
    contextmenu: (event: Event) => event.preventDefault(),
  }
}
