import { shallowReactive } from 'vue'
import { useScreen } from '@/core/navigation'

/** So far a finger may slip without meaning the other way. */
const SLIP = 12

/** How far the screen is scrolled, and whether it was on the way down: round buttons then make way for those of the rows. */
export function useScrollWay(): Readonly<{ top: number; isDown: boolean }> {
  const way = shallowReactive({ top: 0, isDown: false })
  let turn = 0
  useScreen().onScroll(top => {
    way.top = top
    if (top > 0 && Math.abs(top - turn) < SLIP) return
    way.isDown = top > Math.max(turn, 0)
    turn = top
  })
  return way
}
