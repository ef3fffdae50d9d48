import { BleCode, BleError } from '@/platform/radio/types'

export const delay = (time: number) => new Promise<void>(done => setTimeout(done, time))

/** Settles once: as the call does, or when the time is over. The call itself goes on. */
export function withTimeout<Value>(call: Promise<Value>, time: number, label = 'ble'): Promise<Value> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new BleError(BleCode.ownLimit, `${label}:timeout`)), time)
    call.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

/** For calls whose failure changes nothing. */
export const ignoring = (call: Promise<unknown> | undefined): Promise<unknown> => Promise.resolve(call).catch(() => {})

/** A timer of which only the latest start counts. */
export function createTimer() {
  let timer: ReturnType<typeof setTimeout> | undefined
  return {
    start(time: number, action: () => void): void {
      clearTimeout(timer)
      timer = setTimeout(action, time)
    },
    cancel: () => clearTimeout(timer),
  }
}

/** What the phone is given to open its adapter, or to confirm notifications. */
export const STEP_TIME = 8000
