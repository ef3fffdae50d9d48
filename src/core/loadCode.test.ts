import { afterEach, expect, it, vi } from 'vitest'
import { change } from './endpoint'
import { tryAgain } from './loadCode'
import { HOME, open, screens } from './navigation'
import { resetNavigation } from './navigation/navigator'
import './request'

const sent: string[] = []

/** Ends once it has gone out, since what it still loads would fail after the tests. */
async function beginChange() {
  void change('/save')()
  await expect.poll(() => sent).toHaveLength(1)
}

afterEach(() => {
  sent.length = 0
  resetNavigation()
  vi.unstubAllGlobals()
})

it.each([
  ['loads the page anew', true, () => {}],
  ['keeps the page while a change is on its way', false, beginChange],
  ['keeps the page until a save that has gone out has ended', false, () => (screens[0]!.isSending = true)],
])('%s where the server answers, but the code can’t be loaded', async (_name, isAnew, begin) => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  vi.stubGlobal('fetch', (url: string) => {
    sent.push(url)
    return url === location.pathname ? new Response() : new Promise(() => {})
  })
  void open(HOME)
  await begin()
  const outcome = tryAgain(() => Promise.reject(new Error('No such file'))).catch(() => 'failed')
  if (isAnew) await expect.poll(() => reload.mock.calls.length).toBe(1)
  else expect(await outcome).toBe('failed')
  expect(reload).toHaveBeenCalledTimes(Number(isAnew))
})
