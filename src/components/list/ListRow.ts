import { defineComponent, h, type PropType } from 'vue'
import { SlotContent, useUndrawn } from '../common/SlotBoundary'

/**
 * One row, drawn by the list's slot. As a component of its own it is drawn again
 * only when its record or something that the slot reads has changed, so a list of
 * two thousand rows takes in another page as quickly as a short one.
 */
export const ListRow = defineComponent({
  props: {
    row: { type: Object, required: true },
    draw: { type: Function as PropType<(props: { row: never }) => unknown>, required: true },
  },
  setup(props) {
    const note = useUndrawn()
    return () => h('div', [h(SlotContent, { draw: props.draw as never, given: { row: props.row } }), note()])
  },
})
