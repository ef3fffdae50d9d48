import { Capacitor } from '@capacitor/core'

/** Every phone service answers like this and never throws; what to tell the user is the caller's business. */
export type PlatformResult<Value = void> =
  | { ok: true; value: Value }
  | { ok: false; reason: 'cancelled' | 'denied' | 'unavailable' | 'failed' }

export const done = <Value>(value: Value): PlatformResult<Value> => ({ ok: true, value })
export const refused = (reason: 'cancelled' | 'denied' | 'unavailable' | 'failed'): PlatformResult<never> => ({ ok: false, reason })

export const isPhone = Capacitor.isNativePlatform()
export const phoneSystem = Capacitor.getPlatform() as 'ios' | 'android' | 'web'

/** Runs a plugin's call; whatever it throws becomes "failed". */
export async function attempt<Value>(call: () => Promise<Value>): Promise<PlatformResult<Value>> {
  try {
    return done(await call())
  } catch {
    return refused('failed')
  }
}
