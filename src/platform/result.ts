import type { CapacitorGlobal } from '@capacitor/core'

export type RefusalReason = 'cancelled' | 'denied' | 'unavailable' | 'failed'

/** Every phone service answers like this and never throws; what to tell the user is the caller's business. */
export type PlatformResult<Value = void> = { ok: true; value: Value } | { ok: false; reason: RefusalReason }

export const done = <Value>(value: Value): PlatformResult<Value> => ({ ok: true, value })
export const refused = (reason: RefusalReason): PlatformResult<never> => ({ ok: false, reason })

// A phone's bridge is there before the app. The rest of Capacitor comes with the first plugin, which browsers never load.
const bridge = (globalThis as { Capacitor?: CapacitorGlobal }).Capacitor
export const phoneSystem = (bridge?.getPlatform() ?? 'web') as 'ios' | 'android' | 'web'
export const isPhone = phoneSystem !== 'web'

/** Runs a plugin's call; `reasonOf` reads what it throws, and without an answer that is "failed". */
export async function attempt<Value>(
  call: () => Promise<Value>,
  reasonOf?: (error: { code?: string; message?: string }) => RefusalReason | undefined,
): Promise<PlatformResult<Value>> {
  try {
    return done(await call())
  } catch (error) {
    return refused(reasonOf?.(Object(error)) ?? 'failed')
  }
}

/** The same for what only phones can do. */
export const onPhone: typeof attempt = (call, reasonOf) =>
  isPhone ? attempt(call, reasonOf) : Promise.resolve(refused('unavailable'))
