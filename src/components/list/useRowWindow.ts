import { onBeforeUnmount, shallowRef, watch, type ShallowRef } from 'vue'
import { scrollerOf } from '../common/scroll'

/** How far above and below the visible part rows are drawn, in px. */
const AROUND = 600
const AT_FIRST = 10

/**
 * The part of a long list that is drawn: the rows in sight and some around them, from
 * `first` to before `last`. The others are only space, so that the last of two thousand
 * scrolls like the first. `box` holds the space above, these rows, and the space below.
 */
export function useRowWindow(box: Readonly<ShallowRef<HTMLElement | null>>, rows: () => readonly object[]) {
  const part = shallowRef({ first: 0, last: AT_FIRST, above: 0, below: 0 })
  /** Of each row down to the last one drawn; those below may be others by the time they are drawn again. */
  const heights: number[] = []
  let scroller: HTMLElement | undefined
  let frame = 0

  /** Measures what is drawn; answers how high a row is on average. */
  function measure({ children }: HTMLElement): number {
    const tops = [...children].slice(1).map(child => child.getBoundingClientRect().top)
    tops.slice(1).forEach((next, index) => (heights[part.value.first + index] = next - tops[index]!))
    heights.length = part.value.first + tops.length - 1
    return (tops.at(-1)! - tops[0]!) / Math.max(1, tops.length - 1)
  }

  /** Once a frame, also where the finger moves while rows are still owed. */
  function followSoon(): void {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(follow)
  }

  function follow(): void {
    // Nothing can be measured in what is hidden.
    if (!box.value || !scroller?.clientHeight) return
    const count = rows().length
    const usual = measure(box.value)
    const heightOf = (index: number) => heights[index] ?? usual
    const begin = scroller.getBoundingClientRect().top - box.value.getBoundingClientRect().top - AROUND
    const end = begin + scroller.clientHeight + 2 * AROUND

    let [first, above] = [0, 0]
    while (first < count - 1 && above + heightOf(first) < begin) above += heightOf(first++)
    let [last, bottom] = [first, above]
    while (last < count && bottom < end) bottom += heightOf(last++)
    // One more row a frame, so that a slow phone keeps up with the finger.
    if (last > part.value.last + 1 && first < part.value.last) {
      last = part.value.last + 1
      followSoon()
    }
    const next = { first, last, above, below: Math.round(usual * (count - last)) }
    if (Object.values(next).join() !== Object.values(part.value).join()) part.value = next
  }

  watch(
    rows,
    () => {
      if (!scroller && box.value) {
        scroller = scrollerOf(box.value)
        scroller?.addEventListener('scroll', followSoon, { passive: true })
      }
      followSoon()
    },
    { flush: 'post' },
  )
  onBeforeUnmount(() => {
    cancelAnimationFrame(frame)
    scroller?.removeEventListener('scroll', followSoon)
  })
  return part
}
