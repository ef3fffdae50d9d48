import { defineComponent, h, onErrorCaptured, onUnmounted, onUpdated, shallowReactive, type PropType } from 'vue'
import UndrawnNote from './UndrawnNote.vue'

type Draw = (given?: never) => unknown

/** Vue tells where an error arose: in words, and in a build by the number that ends an address. */
const WHILE_DRAWING = /^(setup function|render function|component update)$|#runtime-(0|1|15)$/

/** A slot as a component of its own. */
export const SlotContent = defineComponent({
  props: { draw: Function as PropType<Draw>, given: Object },
  setup: props => () => props.draw?.(props.given as never),
})

/**
 * What can't be drawn leaves a hole, and everything around it stays. The function that this returns gives
 * the note to draw below, for as long as there is a hole.
 */
export function useUndrawn() {
  const holes = shallowReactive(new Set<unknown>())
  onErrorCaptured((error, component, place) => {
    if (!WHILE_DRAWING.test(place)) return
    console.error(error)
    if (component && !holes.has(component)) {
      const isHole = () => (component.$el as Node | null)?.nodeType === Node.COMMENT_NODE
      onUpdated(() => isHole() || holes.delete(component), component.$)
      onUnmounted(() => holes.delete(component), component.$)
    }
    holes.add(component ?? error)
    return false
  })
  return () => holes.size > 0 && h(UndrawnNote)
}

/**
 * Draws a slot as a component of its own, so that a frame which moves with the finger doesn't draw its whole
 * content anew at every step, and says so when something in it can't be drawn.
 */
export const SlotBoundary = defineComponent({
  props: { draw: Function as PropType<Draw> },
  setup(props) {
    const note = useUndrawn()
    return () => [h(SlotContent, { draw: props.draw }), note()]
  },
})
