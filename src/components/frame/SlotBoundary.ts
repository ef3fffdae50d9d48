import type { FunctionalComponent, Slot } from 'vue'

/**
 * Draws a slot as a component of its own, so that a frame which moves with the
 * finger doesn't draw its whole content anew at every step.
 */
export const SlotBoundary: FunctionalComponent<{ draw?: Slot }> = ({ draw }) => draw?.()
SlotBoundary.props = ['draw']
