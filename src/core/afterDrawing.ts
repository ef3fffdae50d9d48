/** Resolves when the frame is on the screen that shows what has changed by now: for work that would hold it up. */
export const afterDrawing = () =>
  new Promise<void>(done => requestAnimationFrame(() => requestAnimationFrame(() => done())))
