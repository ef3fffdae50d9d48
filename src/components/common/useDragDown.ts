import { scrollerOf } from './scroll'

const FAR = 30

/** Handlers for `v-on` that tell when a finger has pulled a sheet down; what scrolls inside goes to its top first. */
export function useDragDown(handle: () => void) {
  let start: number | undefined
  return {
    touchstart: ({ touches, currentTarget }: TouchEvent) => {
      const isAtTop = !(currentTarget instanceof HTMLElement && scrollerOf(currentTarget)?.scrollTop)
      start = isAtTop ? touches[0]?.clientY : undefined
    },
    touchmove: ({ touches }: TouchEvent) => {
      if (start === undefined || (touches[0]?.clientY ?? 0) - start <= FAR) return
      start = undefined
      handle()
    },
    touchend: () => (start = undefined),
  }
}
