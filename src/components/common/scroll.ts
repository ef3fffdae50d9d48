import { watch, type ShallowRef, type WatchSource } from 'vue'
import { useScreenContext } from '@/core/navigation'

/** The nearest box around the element that scrolls. */
export function scrollerOf(element: HTMLElement): HTMLElement | undefined {
  for (let box = element.parentElement; box; box = box.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box
  }
  return undefined
}

/** Puts a row that is out of sight into the middle of the list around it; the page behind stays where it is. */
export function showRow(row: Element | null | undefined): void {
  const scroller = row instanceof HTMLElement ? scrollerOf(row) : undefined
  if (!row || !scroller) return
  const [place, view] = [row.getBoundingClientRect(), scroller.getBoundingClientRect()]
  const below = (place.top + place.bottom - view.top - view.bottom) / 2
  if (Math.abs(below) > view.height / 2) scroller.scrollTop += below
}

/** What is found by another text begins at the top: of the part that scrolls around `field`, or else of the screen. */
export function useTopFor(text: WatchSource, field?: () => HTMLElement | undefined): void {
  const screen = useScreenContext()
  watch(text, () => {
    const box = field?.()
    const scroller = (box && scrollerOf(box)) ?? screen?.scroller
    scroller?.scrollTo({ top: 0 })
  })
}

/** For what may stand over the part that scrolls, as tabs and searches do: another choice there is read from its top. */
export function useTopUnder(choice: WatchSource, box: () => Element | null): void {
  const screen = useScreenContext()
  watch(choice, () => {
    if (box()?.closest('[data-head]')) screen?.scroller?.scrollTo({ top: 0 })
  })
}

/** Keeps the chosen one of a strip that scrolls sideways in sight, with its left neighbour. The page behind goes on scrolling. */
export function useChosenInSight(strip: Readonly<ShallowRef<HTMLElement | null>>, chosen: () => number): void {
  watch(
    [chosen, strip],
    ([index, box], [, before]) => {
      const [first, neighbour] = [0, Math.max(0, index - 1)].map(
        place => box?.children[place] as HTMLElement | undefined,
      )
      if (index < 0 || !first || !neighbour) return
      box!.scrollTo({ left: neighbour.offsetLeft - first.offsetLeft, behavior: before ? 'smooth' : 'instant' })
    },
    { flush: 'post' },
  )
}

/**
 * For forms: `scrollToView('.scroll_payerName')` brings the first such element of
 * this screen into view with room above it. False when there is none.
 */
export function useScrollToView() {
  const screen = useScreenContext()
  return (selector: string, offset = -100): boolean => {
    const element = screen?.root?.querySelector<HTMLElement>(selector)
    const scroller = element && scrollerOf(element)
    if (!scroller) return false
    const top = element.getBoundingClientRect().top - scroller.getBoundingClientRect().top
    scroller.scrollBy({ top: top + offset, behavior: 'smooth' })
    return true
  }
}
