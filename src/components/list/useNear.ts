import { onBeforeUnmount, onMounted, ref, type Ref, type ShallowRef } from 'vue'
import { scrollerOf } from '../common/scroll'

/** How far from the visible part something counts as near: a fast swipe doesn't outrun what is drawn ahead. */
const AHEAD = 900

const observers = new WeakMap<HTMLElement, IntersectionObserver>()
const told = new WeakMap<Element, Ref<boolean>>()

function observerOf(scroller: HTMLElement): IntersectionObserver {
  const known = observers.get(scroller)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const { target, isIntersecting } of entries) {
      const near = told.get(target)
      if (near) near.value = isIntersecting
    }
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
  let observer: IntersectionObserver | undefined

  onMounted(() => {
    const target = element.value!
    const scroller = scrollerOf(target)
    if (!scroller) return void (near.value = true)
    // Measured at once, so that the first page has no empty frame.
    near.value = target.getBoundingClientRect().top < scroller.getBoundingClientRect().bottom + AHEAD
    told.set(target, near)
    observer = observerOf(scroller)
    observer.observe(target)
  })
  onBeforeUnmount(() => element.value && observer?.unobserve(element.value))
  return near
}
