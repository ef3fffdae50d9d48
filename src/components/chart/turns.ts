// Drawing a chart takes a slow phone longer than a frame, and so does starting the engine.
// Charts therefore take turns, and none has its turn while something scrolls or figures in sight are about to come.

/** So long after the last movement, scrolling counts as over. */
const REST = 100
/** So long charts give way to figures that are still to come; a slow answer holds up none. */
const COURTESY = 300

let restsAt = 0
addEventListener('scroll', () => (restsAt = performance.now() + REST), { capture: true, passive: true })

const waiting = new Map<HTMLElement, () => Promise<void>>()
let isServing = false

const areFiguresAwaited = () =>
  [...document.querySelectorAll<HTMLElement>('.screen:not(.below) [aria-busy="true"]')].some(
    placeholder => !distanceFromSight(placeholder),
  )

async function calmMoment(courtesyEndsAt: number) {
  // Scrolling is told at the start of a frame, so only then is it certain that there was none.
  do await new Promise(requestAnimationFrame)
  while (performance.now() < restsAt || (performance.now() < courtesyEndsAt && areFiguresAwaited()))
  await new Promise(done => setTimeout(done))
}

/** 0 for what is in sight. */
export function distanceFromSight(element: HTMLElement): number {
  const { top, bottom } = element.getBoundingClientRect()
  return Math.max(0, top - innerHeight, -bottom)
}

async function serve() {
  isServing = true
  const courtesyEndsAt = performance.now() + COURTESY
  while (waiting.size) {
    await calmMoment(courtesyEndsAt)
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
