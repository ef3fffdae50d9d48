import { computed, onScopeDispose, reactive, ref, type Ref, type ShallowRef } from 'vue'
import { openVibrate } from '@/platform/haptics'
import { scrollerOf } from '../common/scroll'

const LONG_PRESS = 350
const TOLERANCE = 10
/** How near to its edge a held cell scrolls the list, and how far with each frame, in px. */
const EDGE = 40
const STEP = 6

interface Cells<Item> {
  /** The element in which the cells stand absolutely; it takes `listeners`. */
  box: Readonly<ShallowRef<HTMLElement | null>>
  keyOf: (item: Item) => string
  columns: number
  /** Of one cell, in px. */
  height: number
}

/**
 * An order that the user changes: a long press lifts a cell and the others make room. Held at the edge, it scrolls a long
 * list on. A finger that moves at once scrolls.
 */
export function useDragSort<Item>(items: Ref<Item[]>, { box, keyOf, columns, height }: Cells<Item>) {
  const lifted = ref<string>()
  const wasLifted = ref(false)
  const finger = reactive({ x: 0, y: 0 })
  /** Where on the screen the finger came down, and where it is now. */
  let start = { x: 0, y: 0 }
  let touch = start
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  // Elements keep their place in the page and only move on the screen: a finger never loses the one it holds.
  const drawn = computed(() =>
    items.value.map((item, index) => ({ item, index })).sort((a, b) => (keyOf(a.item) < keyOf(b.item) ? -1 : 1)),
  )

  function follow(): DOMRect {
    const area = box.value!.getBoundingClientRect()
    finger.x = touch.x - area.left
    finger.y = touch.y - area.top
    return area
  }

  function scrollAtEdge() {
    const scroller = lifted.value && box.value && scrollerOf(box.value)
    if (!scroller) return
    const { top, bottom } = scroller.getBoundingClientRect()
    // A cell that was lifted at the edge stays until it is moved on.
    const way = touch.y - start.y
    const step =
      way < -TOLERANCE && touch.y < top + EDGE ? -STEP : way > TOLERANCE && touch.y > bottom - EDGE ? STEP : 0
    if (step) {
      scroller.scrollTop += step
      arrange()
    }
    requestAnimationFrame(scrollAtEdge)
  }

  function press(event: PointerEvent, item: Item) {
    start = touch = { x: event.clientX, y: event.clientY }
    follow()
    wasLifted.value = false
    timer = setTimeout(() => {
      wasLifted.value = true
      lifted.value = keyOf(item)
      openVibrate()
      follow()
      scrollAtEdge()
    }, LONG_PRESS)
  }

  function move(event: PointerEvent) {
    touch = { x: event.clientX, y: event.clientY }
    if (lifted.value) return arrange()
    if (Math.hypot(touch.x - start.x, touch.y - start.y) > TOLERANCE) clearTimeout(timer)
  }

  /** Puts the held cell where the finger is. */
  function arrange() {
    const area = follow()
    const within = (value: number, end: number) => Math.min(Math.max(0, value), end)
    const column = within(Math.floor((finger.x / area.width) * columns), columns - 1)
    const target = within(Math.floor(finger.y / height) * columns + column, items.value.length - 1)
    const from = items.value.findIndex(item => keyOf(item) === lifted.value)
    if (target === from) return
    const next = [...items.value]
    next.splice(target, 0, ...next.splice(from, 1))
    items.value = next
  }

  function release() {
    clearTimeout(timer)
    lifted.value = undefined
  }

  const listeners = {
    pointermove: move,
    pointerup: release,
    pointercancel: release,
    pointerleave: release,
    touchmove: (event: Event) => void (lifted.value && event.preventDefault()),
    contextmenu: (event: Event) => event.preventDefault(),
  }
  return { drawn, lifted, wasLifted, finger, press, listeners }
}
