import type { Ref } from 'vue'

export interface Swipe {
  /** The least way, in px. */
  far?: number
  /** It takes no more milliseconds. */
  quick?: number
  /** What begins this near to the left edge is the phone's own gesture. */
  edge?: number
  /** A finger that rests for so many milliseconds has ended its swipe before it is lifted; 0: it hasn't. */
  rest?: number
}

/**
 * Handlers for `v-on` on what stands below a row of tabs: a quick swipe sideways
 * goes to the tab beside, and from the last to the first.
 */
export function useSwipeTabs<Value>(
  tab: Ref<Value>,
  tabs: () => readonly Value[],
  { far = 50, quick = 300, edge = -1, rest = 50 }: Swipe = {},
) {
  let start: { x: number; y: number; time: number } | undefined
  let resting: ReturnType<typeof setTimeout> | undefined

  function judge({ changedTouches: [touch], timeStamp }: TouchEvent, rested = 0) {
    clearTimeout(resting)
    if (!start || !touch) return
    const [dx, dy] = [touch.clientX - start.x, touch.clientY - start.y]
    if (Math.abs(dx) < far || Math.abs(dx) < Math.abs(dy) || timeStamp + rested - start.time > quick) return
    start = undefined
    const all = tabs()
    const next = all.indexOf(tab.value) + (dx < 0 ? 1 : -1)
    if (all.length > 1) tab.value = all.at(next % all.length)!
  }

  return {
    touchstart: ({ touches: [touch], target, currentTarget, timeStamp: time }: TouchEvent) => {
      const isOurs = touch && touch.clientX > edge && !scrollsSideways(target, currentTarget)
      start = isOurs ? { x: touch.clientX, y: touch.clientY, time } : undefined
    },
    // By its name Vue lets the page scroll without waiting for it.
    touchmovePassive: (event: TouchEvent) => {
      clearTimeout(resting)
      if (start && rest) resting = setTimeout(judge, rest, event, rest)
    },
    touchend: judge,
  }
}

/** A strip inside, such as further tabs, keeps its swipes for itself. */
function scrollsSideways(target: EventTarget | null, root: EventTarget | null): boolean {
  for (let box = target; box instanceof Element && box !== root; box = box.parentElement) {
    if (box.scrollWidth > box.clientWidth && /auto|scroll/.test(getComputedStyle(box).overflowX)) return true
  }
  return false
}
