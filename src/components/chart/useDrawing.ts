import { ref, watch, type Ref, type ShallowRef } from 'vue'
import { tryToLoad } from '@/core/loadCode'
import type { ChartOption, createDrawing } from './engine'

let turn = Promise.resolve()
/** One chart a frame: a screen full of them would stall a slow phone. */
const ownFrame = () => (turn = turn.then(() => new Promise(done => requestAnimationFrame(() => done()))))

/** Keeps the option drawn in the element, at the element's size, for as long as the element is there. */
export function useDrawing(element: Readonly<ShallowRef<HTMLElement | null>>, option: Readonly<Ref<ChartOption>>) {
  const hasFailed = ref(false)
  let drawing: ReturnType<typeof createDrawing> | undefined

  async function draw() {
    const engine = await tryToLoad(() => import('./engine')).catch(() => undefined)
    if (!engine) return void (hasFailed.value = true)
    await ownFrame()
    const target = element.value
    // A screen below others has no size; it is drawn when it gets one.
    if (!target?.clientWidth) return
    drawing ??= engine.createDrawing(target)
    if (drawing.getWidth() !== target.clientWidth || drawing.getHeight() !== target.clientHeight) drawing.resize()
    drawing.setOption(option.value, { notMerge: true })
  }

  watch(option, () => element.value && draw(), { flush: 'post' })
  watch(
    element,
    (target, _before, onCleanup) => {
      if (!target) return
      const observer = new ResizeObserver(() => target.clientWidth && void draw())
      observer.observe(target)
      onCleanup(() => {
        observer.disconnect()
        drawing?.dispose()
        drawing = undefined
      })
    },
    { flush: 'post' },
  )

  return { hasFailed }
}
