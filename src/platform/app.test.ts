/*
 * Tests how the app opens addresses and notices that a user has returned. Modules of the phone are
 * mocked, and the platform is a mutable object, so one test can play Android and the next an
 * iPhone. Returning is simulated by document events under fake timers.
 */
import { expect, it, vi } from 'vitest'
import { openUrl, returnToApp, visitAppSettings, visitPage } from './app'
import type * as Result from './result'

/**
 * Hoisted, because the mock factories run before the module's ordinary constants exist.
 */
const platform = vi.hoisted(() => ({ isPhone: false, phoneSystem: 'web' }))
// Getters rather than copied values, so that a change to `platform` is seen after the import. As
// `attempt`, onPhone runs its callback here too.
vi.mock('./result', async original => {
  const result = await original<typeof Result>()
  return Object.defineProperties(
    { ...result, onPhone: result.attempt },
    { isPhone: { get: () => platform.isPhone }, phoneSystem: { get: () => platform.phoneSystem } },
  )
})
const open = vi.hoisted(() => vi.fn())
vi.mock('capacitor-native-settings', () => ({ NativeSettings: { open }, AndroidSettings: {}, IOSSettings: {} }))

const browser = vi.hoisted(() => ({ addListener: vi.fn(), open: vi.fn() }))
vi.mock('@capacitor/browser', () => ({ Browser: browser }))

const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))

it('hands on web pages, and no address that is code or a file', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  for (const url of ['javascript:alert(1)', ' JavaScript:alert(1)', 'data:text/html,1', 'file:///etc/hosts', 'http://'])
    expect(await openUrl(url), url).toEqual({ ok: false, reason: 'failed' })
  expect(await openUrl('https://example.com/')).toMatchObject({ ok: true })
  expect(open).toHaveBeenCalledOnce()
})

it('stops listening for the end of a page that could not be opened', async () => {
  const remove = vi.fn()
  browser.addListener.mockResolvedValue({ remove })
  browser.open.mockRejectedValue(new Error())
  expect(await visitPage('https://example.com/')).toMatchObject({ ok: false })
  expect(remove).toHaveBeenCalledOnce()
})

// The first visible spell lasts 1000 of the 2000 ms needed, and hiding cancels its timer. The
// count then starts afresh: nothing at 1999 ms, done at 2000.
it('counts the user as back once they have stayed', async () => {
  vi.useFakeTimers()
  const isSeen = vi.spyOn(document, 'visibilityState', 'get')
  const turn = (state: DocumentVisibilityState) => {
    isSeen.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const back = vi.fn()
  void returnToApp(2000).then(back)
  for (const state of ['hidden', 'visible', 'hidden'] as const) {
    turn(state)
    await vi.advanceTimersByTimeAsync(1000)
  }
  await vi.advanceTimersByTimeAsync(60_000)
  turn('visible')
  await vi.advanceTimersByTimeAsync(1999)
  expect(back).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(back).toHaveBeenCalled()
  vi.useRealTimers()
})

it('counts those as back who did not let the app open the other one', async () => {
  vi.useFakeTimers()
  const back = vi.fn()
  void returnToApp(2000).then(back)
  // The document stays visible throughout, so only "pause" can stop the timer that "resume" has
  // started.
  for (const event of ['resume', 'pause']) document.dispatchEvent(new Event(event))
  await vi.advanceTimersByTimeAsync(5000)
  expect(back).not.toHaveBeenCalled()
  document.dispatchEvent(new Event('resume'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(back).toHaveBeenCalled()
  vi.useRealTimers()
})

// The order in which the two systems tell it.
it.each([
  ['android', async () => comeBack()],
  ['ios', async () => void setTimeout(comeBack, 1000)],
])('on %s, knows when the user is back from the settings', async (phoneSystem, visit) => {
  // On Android the mocked call itself brings the user back before it resolves; on an iPhone it
  // resolves at once and the return follows after 1000 ms.
  Object.assign(platform, { isPhone: true, phoneSystem })
  vi.useFakeTimers()
  open.mockImplementation(visit)
  const back = vi.fn()
  void visitAppSettings().then(back)
  // One ms short of the iPhone's return, so only Android may have ended; the next 10 ms carry the
  // iPhone past it.
  await vi.advanceTimersByTimeAsync(999)
  expect(back).toHaveBeenCalledTimes(phoneSystem === 'android' ? 1 : 0)
  await vi.advanceTimersByTimeAsync(10)
  expect(back).toHaveBeenCalledWith({ ok: true, value: undefined })
  vi.useRealTimers()
})
