/*
 * Drives the swipe handlers directly with made-up touches and reads the tab they leave behind. The
 * values sit at the limits: 50 px are enough and 49 aren't, a slant of 80 by 80 still counts, and
 * 301 ms are too long.
 */
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { useSwipeTabs } from './useSwipeTabs'

/** A touch as far as the handlers read it. */
function touch(type: string, x: number, y: number, timeStamp: number): TouchEvent {
  const event = new TouchEvent(type)
  const touches = [{ clientX: x, clientY: y }]
  // Own properties cover the event's read-only getters, so position and time are exactly those of
  // the case.
  return Object.defineProperties(event, {
    touches: { value: touches },
    changedTouches: { value: touches },
    timeStamp: { value: timeStamp },
  })
}

it.each<[string, string, { dx: number; dy?: number; ms?: number }, string]>([
  ['goes to the next tab', 'a', { dx: -50 }, 'b'],
  ['goes from the first to the last', 'a', { dx: 50 }, 'c'],
  ['goes from the last to the first', 'c', { dx: -80, dy: 80 }, 'a'],
  ['stays when the way is short', 'a', { dx: -49 }, 'a'],
  ['stays when the page is scrolled', 'a', { dx: -60, dy: 61 }, 'a'],
  ['stays when the finger is slow', 'a', { dx: -90, ms: 301 }, 'a'],
])('%s', (_, from, { dx, dy = 0, ms = 100 }, to) => {
  const tab = ref(from)
  const { touchstart, touchend } = useSwipeTabs(tab, () => ['a', 'b', 'c'])
  touchstart(touch('touchstart', 200, 200, 0))
  touchend(touch('touchend', 200 + dx, 200 + dy, ms))
  expect(tab.value).toBe(to)
})

it.each([
  ['ends a swipe where the finger comes to rest', 150, 'b'],
  ['counts the rest as a part of it', 251, 'a'],
])('%s', (_, ms, to) => {
  vi.useFakeTimers()
  const tab = ref('a')
  const { touchstart, touchmovePassive, touchend } = useSwipeTabs(tab, () => ['a', 'b', 'c'])
  touchstart(touch('touchstart', 200, 200, 0))
  touchmovePassive(touch('touchmove', 120, 200, ms))
  // The rest is added to the time of the last move: 150 + 50 stays within 300, 251 + 50 doesn't.
  vi.advanceTimersByTime(50)
  expect(tab.value).toBe(to)
  // The first swipe has used up its start, so lifting the finger doesn't go on to "c".
  touchend(touch('touchend', 120, 200, ms + 100))
  expect(tab.value).toBe(to)
  vi.useRealTimers()
})
