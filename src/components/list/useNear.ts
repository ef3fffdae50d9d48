import { onBeforeUnmount, onMounted, ref, type Ref, type ShallowRef } from 'vue'
import { useScreenContext } from '@/core/navigation'
import { scrollerOf } from '../common/scroll'

/** How far from the visible part something counts as near: a fast swipe doesn't outrun what is drawn ahead. */
const AHEAD = 900

const observers = new WeakMap<HTMLElement, IntersectionObserver>()
const listeners = new WeakMap<Element, (isNear: boolean) => void>()

function observerOf(scroller: HTMLElement): IntersectionObserver {
  const known = observers.get(scroller)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const { target, isIntersecting } of entries) listeners.get(target)?.(isIntersecting)
  }
  const observer = new IntersectionObserver(tell, { root: scroller, rootMargin: `${AHEAD}px 0px` })
  observers.set(scroller, observer)
  return observer
}

/**
 * True while the element is in sight or close to it. What is drawn only then costs
 * nothing in long lists; the element keeps its height by itself.
 */
export function useNear(element: Readonly<ShallowRef<HTMLElement | null>>): Ref<boolean> {
  const near = ref(false)
  const screen = useScreenContext()
  let observer: IntersectionObserver | undefined

  onMounted(() => {
    const target = element.value!
    const scroller = scrollerOf(target)
    if (!scroller) return void (near.value = true)
    // Measured at once, so that the first page has no empty frame.
    near.value = target.getBoundingClientRect().top < scroller.getBoundingClientRect().bottom + AHEAD
    listeners.set(target, isNear => {
      // On a screen below another one nothing is in sight; it stays as it is for the way back.
      if (isNear || screen?.active.value !== false) near.value = isNear
    })
    observer = observerOf(scroller)
    observer.observe(target)
  })
  onBeforeUnmount(() => element.value && observer?.unobserve(element.value))
  return near
}
