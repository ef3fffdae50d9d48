import { onScopeDispose } from 'vue'
import type { CallOptions } from '@/core/request'
import { saveWaitsFor } from './useSubmit'

/**
 * For what the fields of a form offer. `ask` answers whether it has come. Where it hasn't, the next taps ask again: without it
 * the form can't be filled in, and who leaves it to try anew loses what was typed. A save waits for whatever is asked.
 */
export function askUntilCome(ask: (options: CallOptions) => Promise<boolean>): void {
  let isGone = false
  onScopeDispose(() => (isGone = true), true)

  async function attempt(options: CallOptions) {
    if (isGone || (await ask(options).catch(() => false))) return
    addEventListener('pointerdown', () => saveWaitsFor(attempt({ silent: 'wholly' })), { once: true })
  }
  saveWaitsFor(attempt({}))
}
