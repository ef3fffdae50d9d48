import { computed, onScopeDispose, reactive, ref, type Ref, type ShallowRef } from 'vue'
import { openVibrate } from '@/platform/haptics'

const LONG_PRESS = 350
const TOLERANCE = 10

interface Cells<Item> {
  /** The element in which the cells stand absolutely; it takes `listeners`. */
  box: Readonly<ShallowRef<HTMLElement | null>>
  keyOf: (item: Item) => string
  columns: number
  /** Of one cell, in px. */
  height: number
}

/** An order that the user changes: a long press lifts a cell and the others make room. A finger that moves at once scrolls. */
export function useDragSort<Item>(items: Ref<Item[]>, { box, keyOf, columns, height }: Cells<Item>) {
  const lifted = ref<string>()
  const wasLifted = ref(false)
  const finger = reactive({ x: 0, y: 0 })
  let start = { x: 0, y: 0 }
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  // Elements keep their place in the page and only move on the screen: a finger never loses the one it holds.
  const drawn = computed(() =>
    items.value.map((item, index) => ({ item, index })).sort((a, b) => (keyOf(a.item) < keyOf(b.item) ? -1 : 1)),
  )

  function follow(event: PointerEvent): DOMRect {
    const area = box.value!.getBoundingClientRect()
    finger.x = event.clientX - area.left
    finger.y = event.clientY - area.top
    return area
  }

  function press(event: PointerEvent, item: Item) {
    follow(event)
    start = { ...finger }
    wasLifted.value = false
    timer = setTimeout(() => {
      wasLifted.value = true
      lifted.value = keyOf(item)
      openVibrate()
    }, LONG_PRESS)
  }

  function move(event: PointerEvent) {
    const area = follow(event)
    if (!lifted.value) {
      if (Math.hypot(finger.x - start.x, finger.y - start.y) > TOLERANCE) clearTimeout(timer)
      return
    }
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
