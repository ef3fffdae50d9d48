/*
 * Checks how polls end: done, spent or stopped. Fake timers move the rounds on, and a mocked
 * screen context lets a test cover the screen.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { usePoll } from './usePoll'

const active = ref(true)
// The mock is hoisted above the imports; `active` is read only when the context is asked for.
vi.mock('@/core/navigation', () => ({ useScreenContext: () => ({ active }) }))

beforeEach(() => {
  vi.useFakeTimers()
  active.value = true
})
afterEach(() => vi.useRealTimers())

function start() {
  const scope = effectScope()
  let count = 0
  return { scope, poll: scope.run(usePoll)!, ask: vi.fn(async () => ++count) }
}

it('asks until the answer is final or its rounds are used, and outlasts a failure', async () => {
  const { poll, ask } = start()
  // The failure replaces one call without counting, so the answers after it are 1 and then 2.
  ask.mockRejectedValueOnce(new Error('offline'))
  const done = poll.run({ ask, until: count => count === 2 })
  // Its own key lets this poll run beside the first.
  const spent = poll.run({ key: 'other', ask: async () => 'busy', until: () => false, times: 2 })
  await vi.advanceTimersByTimeAsync(3000)
  expect(await done).toEqual({ how: 'done', value: 2 })
  expect(await spent).toEqual({ how: 'spent', value: 'busy' })
  expect(poll.isRunning()).toBe(false)
})

it('rests under another screen and ends with its own', async () => {
  const { scope, poll, ask } = start()
  const end = poll.run({ ask, until: () => false })
  active.value = false
  await vi.advanceTimersByTimeAsync(5000)
  expect(ask).not.toHaveBeenCalled()
  active.value = true
  // Coming back asks at once, with no time passing.
  await vi.advanceTimersByTimeAsync(0)
  scope.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await end).toEqual({ how: 'stopped' })
  // The single call is the one made on return; stopping the scope prevents more.
  expect(ask).toHaveBeenCalledOnce()
})

it('drops the late answer of a poll that another has replaced', async () => {
  const { poll, ask } = start()
  const until = vi.fn(() => true)
  const old = poll.run({ ask: () => new Promise(done => setTimeout(done, 500, 1)), until, first: 0 })
  await vi.advanceTimersByTimeAsync(100)
  void poll.run({ ask, until: () => false })
  // Now at 600 ms, past the old answer due at 500.
  await vi.advanceTimersByTimeAsync(500)
  expect(await old).toEqual({ how: 'stopped' })
  // The late answer isn't even judged, and the newer poll keeps running.
  expect(until).not.toHaveBeenCalled()
  expect(poll.isRunning()).toBe(true)
})
