/*
 * Clicks buttons against a fake gateway and counts the covers in loadings. A request to /slow
 * hangs until a test calls the function kept in answers, while /kept resolves at once.
 */
import { expect, test, vi } from 'vitest'
import { connectEndpoints, post, type Envelope } from './endpoint'
import { loadings } from './feedback'
import { addBackHandler, goBack } from './navigation'

const answers = new Map<string, (reply: Envelope) => void>()
connectEndpoints(({ url }) => (url === '/kept' ? Promise.resolve({}) : new Promise(done => answers.set(url, done))))
await import('./slowTaps')

const [ask, askKept] = [post('/slow'), post('/kept')]
/**
 * Long enough for the zero timeout in which a tap decides whether to cover.
 */
const pause = () => new Promise(done => setTimeout(done, 20))

/** Taps a button of a screen, and answers the screen. */
async function tap(handler: (screen: HTMLElement) => unknown): Promise<HTMLElement> {
  document.body.innerHTML = `<section class="screen"><button></button></section>`
  const screen = document.querySelector<HTMLElement>('.screen')!
  const target = screen.querySelector('button')!
  target.addEventListener('click', () => void handler(screen))
  target.click()
  await pause()
  return screen
}

test('a tap covers the screen until its answer has come', async () => {
  await tap(() => ask())
  expect(loadings).toHaveLength(1)
  // Nothing is awaited any more, but the cover lifts only in a later task, hence the pause.
  answers.get('/slow')!({})
  await pause()
  expect(loadings).toHaveLength(0)
})

test('nothing is covered where the tap has shown something', async () => {
  await tap(screen => {
    // The added text ends the tap before its timeout runs, so two open requests still bring no
    // cover.
    screen.append('…')
    void askKept()
    void ask()
  })
  expect(loadings).toHaveLength(0)
})

test('a question that opens later can be answered, and a step back reaches what lies below the cover', async () => {
  const screen = await tap(() => ask())
  expect(loadings).toHaveLength(1)
  // It has to be a direct child: under a cover only the screen's own child list is watched.
  screen.append(document.createElement('div'))
  await pause()
  expect(loadings).toHaveLength(0)

  await tap(() => ask())
  expect(loadings).toHaveLength(1)
  // Notes whether the cover had already gone when the step back arrived here.
  const below = vi.fn(() => loadings.length === 0)
  const forget = addBackHandler(below, undefined, true)
  goBack()
  expect(below).toHaveReturnedWith(true)
  forget()
})
