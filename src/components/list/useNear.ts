import { inject, onBeforeUnmount, onMounted, provide, ref, type InjectionKey, type Ref, type ShallowRef } from 'vue'
import { scrollerOf } from '../common/scroll'

/** How far from the visible part something counts as near: a fast swipe doesn't outrun what is drawn ahead. */
const AHEAD = 500

const observers = new WeakMap<HTMLElement, IntersectionObserver>()
const told = new WeakMap<Element, Ref<boolean>>()

function observerOf(scroller: HTMLElement): IntersectionObserver {
  const known = observers.get(scroller)
  if (known) return known
  const tell = (entries: IntersectionObserverEntry[]) => {
    for (const { target, isIntersecting } of entries) {
      const near = told.get(target)
      // A screen below others hides all it holds; it keeps what is drawn for the way back.
      if (near && (isIntersecting || target.checkVisibility())) near.value = isIntersecting
    }
  }
  const observer = new IntersectionObserver(tell, { root: scroller, rootMargin: `${AHEAD}px 0px` })
  observers.set(scroller, observer)
  return observer
}

/** The state that an element provides to those inside it, which are drawn after it. */
interface Surroundings {
  scroller: HTMLElement | undefined
  /** It has just appeared in sight, so its content may be in sight too. */
  isNew: boolean
}
const surroundingsKey: InjectionKey<Surroundings> = Symbol('surroundings')

/**
 * True while the element is in sight or close to it. What is drawn only then costs
 * nothing in long lists; the element keeps its height by itself.
 */
export function useNear(element: Readonly<ShallowRef<HTMLElement | null>>): Ref<boolean> {
  const near = ref(false)
  const outer = inject(surroundingsKey, undefined)
  const own: Surroundings = { scroller: undefined, isNew: false }
  provide(surroundingsKey, own)
  let observer: IntersectionObserver | undefined

  onMounted(() => {
    const target = element.value!
    const scroller = (own.scroller = outer?.scroller ?? scrollerOf(target))
    if (!scroller) return void (near.value = true)
    // What is in sight shows at once, so that no frame is empty; the rest follows.
    if (outer?.isNew ?? true) {
      near.value = own.isNew = target.getBoundingClientRect().top < scroller.getBoundingClientRect().bottom
      requestAnimationFrame(() => (own.isNew = false))
    }
    told.set(target, near)
    observer = observerOf(scroller)
    observer.observe(target)
  })
  onBeforeUnmount(() => element.value && observer?.unobserve(element.value))
  return near
}
