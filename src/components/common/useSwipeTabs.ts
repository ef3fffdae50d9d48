import type { Ref } from 'vue'

const FAR = 50
const QUICK = 300

/**
 * Handlers for `v-on` on what stands below a row of tabs: a quick swipe sideways
 * goes to the tab beside, and from the last to the first.
 */
export function useSwipeTabs<Value>(tab: Ref<Value>, tabs: () => readonly Value[]) {
  let start: { x: number; y: number; time: number } | undefined

  return {
    touchstart: ({ touches: [touch], target, currentTarget, timeStamp: time }: TouchEvent) => {
      start =
        touch && !scrollsSideways(target, currentTarget) ? { x: touch.clientX, y: touch.clientY, time } : undefined
    },
    touchend: ({ changedTouches: [touch], timeStamp }: TouchEvent) => {
      if (!start || !touch) return
      const [dx, dy] = [touch.clientX - start.x, touch.clientY - start.y]
      if (Math.abs(dx) < FAR || Math.abs(dx) < Math.abs(dy) || timeStamp - start.time > QUICK) return
      const all = tabs()
      const next = all.indexOf(tab.value) + (dx < 0 ? 1 : -1)
      if (all.length > 1) tab.value = all.at(next % all.length)!
    },
  }
}

/** A strip inside, such as further tabs, keeps its swipes for itself. */
function scrollsSideways(target: EventTarget | null, root: EventTarget | null): boolean {
  for (let box = target; box instanceof Element && box !== root; box = box.parentElement) {
    if (box.scrollWidth > box.clientWidth && /auto|scroll/.test(getComputedStyle(box).overflowX)) return true
  }
  return false
}
