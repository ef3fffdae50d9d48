// Drawing a chart takes a slow phone longer than a frame, and so does starting the engine.
// Charts therefore take turns, and none has its turn while something scrolls.

/** So long after the last movement, scrolling counts as over. */
const REST = 100

let restsAt = 0
addEventListener('scroll', () => (restsAt = performance.now() + REST), { capture: true, passive: true })

const waiting = new Map<HTMLElement, () => Promise<void>>()
let isServing = false

async function calmMoment() {
  // Scrolling is told at the start of a frame, so only then is it certain that there was none.
  do await new Promise(requestAnimationFrame)
  while (performance.now() < restsAt)
  await new Promise(done => setTimeout(done))
}

/** 0 for what is in sight. */
export function distanceFromSight(element: HTMLElement): number {
  const { top, bottom } = element.getBoundingClientRect()
  return Math.max(0, top - innerHeight, -bottom)
}

async function serve() {
  isServing = true
  while (waiting.size) {
    await calmMoment()
    const [nearest] = [...waiting].sort(([one], [other]) => distanceFromSight(one) - distanceFromSight(other))
    if (!nearest) break
    const [element, work] = nearest
    waiting.delete(element)
    await work().catch(reportError)
  }
  isServing = false
}

/** Does the element's work when its turn has come, in place of what it was still waiting to do. */
export function inTurn(element: HTMLElement, work: () => Promise<void>): void {
  waiting.set(element, work)
  if (!isServing) void serve()
}

export const leaveTurn = (element: HTMLElement) => waiting.delete(element)
