/*
 * Ties one chart drawing to an element and an option. A new option, or a size that the observer
 * reports, queues work through `inTurn`. That work loads the engine if need be, and otherwise
 * creates, resizes or refills the drawing.
 */
import { ref, watch, type Ref, type ShallowRef } from 'vue'
import { tryToLoad } from '@/core/loadCode'
import type { ChartOption, createDrawing } from './engine'
import { distanceFromSight, inTurn, leaveTurn } from './turns'

/**
 * Shared by all callers; after a failed load it stays undefined, so a later redraw tries again.
 */
let engine: { createDrawing: typeof createDrawing } | undefined

/** Keeps the option drawn in the element, at the element's size, for as long as the element is there. */
export function useDrawing(element: Readonly<ShallowRef<HTMLElement | null>>, option: Readonly<Ref<ChartOption>>) {
  const hasFailed = ref(false)
  const isDrawn = ref(false)
  let drawing: ReturnType<typeof createDrawing> | undefined
  let drawnOption: ChartOption | undefined

  const redraw = () => element.value && inTurn(element.value, engine ? draw : loadEngine)

  async function loadEngine() {
    engine ??= await tryToLoad(() => import('./engine')).catch(() => undefined)
    // Queued anew, so that drawing gets a turn apart from loading.
    if (engine) redraw()
    else hasFailed.value = true
  }

  async function draw() {
    const target = element.value
    // A screen below others has no size; it is drawn when it gets one.
    if (!target?.clientWidth) return
    drawing ??= engine!.createDrawing(target)
    if (drawing.getWidth() !== target.clientWidth || drawing.getHeight() !== target.clientHeight) drawing.resize()
    // A mere change of size ends here, since the option is still the same object.
    if (drawnOption === option.value) return
    drawnOption = option.value
    drawing.setOption({ ...drawnOption, animation: !distanceFromSight(target) }, { notMerge: true })
    isDrawn.value = true
  }

  watch(option, redraw, { flush: 'post' })
  watch(
    element,
    (target, _before, onCleanup) => {
      if (!target) return
      // Observing also reports the size at the start, which brings the first drawing.
      const observer = new ResizeObserver(([entry]) => entry!.contentRect.width && redraw())
      observer.observe(target)
      onCleanup(() => {
        observer.disconnect()
        leaveTurn(target)
        drawing?.dispose()
        // Without this a new element would meet a disposed drawing.
        drawing = drawnOption = undefined
        isDrawn.value = false
      })
    },
    { flush: 'post' },
  )

  return { hasFailed, isDrawn }
}
