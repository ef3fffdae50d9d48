import { onScopeDispose, shallowReactive, watch } from 'vue'
import { useScreenContext } from '@/core/navigation'

export interface Poll<Value> {
  /** Its endpoint must be `fresh`, or a kept reply answers. A failure counts as a round without an answer. */
  ask: () => Promise<Value | undefined>
  /** Hears every answer; true ends the poll. */
  until: (value: Value) => boolean
  /** Milliseconds from one answer to the next question. */
  every?: number
  /** Milliseconds before the first question; `every` by default. */
  first?: number
  /** How often to ask at most. */
  times?: number
  /** Polls of different keys run side by side; a new one of the same key stops the old. */
  key?: string
}

export type PollEnd<Value> =
  | { how: 'done'; value: Value }
  /** All rounds are used; `value` is the last answer, if any came. */
  | { how: 'spent'; value: Value | undefined }
  | { how: 'stopped' }

/** Asks again and again for something that takes time. It rests while another screen covers this one, and ends with it. */
export function usePoll() {
  const active = useScreenContext()?.active
  const running = shallowReactive(new Map<string, AbortController>())
  let isGone = false

  /** Resolves once the time has passed and the screen is on top, or when the poll is stopped. */
  function turn(delay: number, signal: AbortSignal): Promise<void> {
    return new Promise(resolve => {
      let unwatch: (() => void) | undefined
      const end = () => {
        clearTimeout(timer)
        unwatch?.()
        signal.removeEventListener('abort', end)
        resolve()
      }
      const timer = setTimeout(() => {
        if (active?.value === false) unwatch = watch(active, end)
        else end()
      }, delay)
      signal.addEventListener('abort', end)
    })
  }

  async function run<Value>(poll: Poll<Value>): Promise<PollEnd<Value>> {
    const { ask, until, every = 1000, first = every, times = Infinity, key = '' } = poll
    if (isGone) return { how: 'stopped' }
    stop(key)
    const control = new AbortController()
    const { signal } = control
    running.set(key, control)
    try {
      let last: Value | undefined
      for (let round = 0; round < times; round++) {
        await turn(round ? every : first, signal)
        const value = signal.aborted ? undefined : await ask().catch(() => undefined)
        if (signal.aborted) return { how: 'stopped' }
        if (value === undefined) continue
        if (until(value)) return { how: 'done', value }
        last = value
      }
      return { how: 'spent', value: last }
    } finally {
      if (running.get(key) === control) running.delete(key)
    }
  }

  /** Stops the poll of this key; without a key, all of them. */
  function stop(key?: string): void {
    for (const name of key === undefined ? [...running.keys()] : [key]) {
      running.get(name)?.abort()
      running.delete(name)
    }
  }

  onScopeDispose(() => {
    isGone = true
    stop()
  })

  return { run, stop, isRunning: (key = '') => running.has(key) }
}
