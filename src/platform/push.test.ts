/*
 * Runs the push functions as if on a phone, with both notification plugins mocked. The id, the
 * pending question and the registered listeners live in the module and outlast a test, so the
 * first test must start before any id is known.
 */
import { LocalNotifications } from '@capacitor/local-notifications'
import { PushNotifications } from '@capacitor/push-notifications'
import { afterEach, expect, it, vi } from 'vitest'
import { getPushClientId, listenForPush } from './push'

vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: { addListener: vi.fn(), register: vi.fn(() => Promise.resolve()) },
}))
vi.mock('@capacitor/local-notifications', () => ({ LocalNotifications: { addListener: vi.fn() } }))
vi.mock('./result', async original => ({ ...(await original<object>()), isPhone: true }))
afterEach(() => vi.useRealTimers())

it('asks the phone once for all who wait, gives up in time, and knows an id that came late', async () => {
  vi.useFakeTimers()
  // Holds the listener from the first registration; later ones reuse it, because listeners are
  // added once.
  let tell = (_: { value: string }) => {}
  vi.mocked(PushNotifications.addListener).mockImplementation(((event: string, listener: typeof tell) => {
    if (event === 'registration') tell = listener
    return Promise.resolve({ remove: () => Promise.resolve() })
  }) as typeof PushNotifications.addListener)

  const first = Promise.all([getPushClientId(), getPushClientId()])
  await vi.advanceTimersByTimeAsync(2000)
  expect(await first).toEqual(['', ''])
  expect(PushNotifications.register).toHaveBeenCalledTimes(1)

  // The timeout cleared the shared promise, so this call registers again.
  const second = getPushClientId()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await second).toBe('')
  expect(PushNotifications.register).toHaveBeenCalledTimes(2)
  // Nobody waits any more, yet the listener stores the id, and the next call returns it at once.
  tell({ value: 'client-1' })
  expect(await getPushClientId()).toBe('client-1')
})

it('hears taps on its own notifications where no push service is set up', async () => {
  vi.mocked(PushNotifications.addListener).mockRejectedValue(new Error('not implemented'))
  // Returns before its listeners are added, hence the polling; the local listener comes before the
  // push one that rejects.
  listenForPush({ click() {}, receive() {} })
  await expect.poll(() => LocalNotifications.addListener).toHaveBeenCalled()
})
