import { watch } from 'vue'
import { showAgain } from '@/core/navigation'
import { session } from '@/core/session'
import { cancelPay } from '../api/agentPay'

/** Payments that are held for a transaction that the user has left, by the number of their batch, with who held them. */
const held = new Map<string, string>()

async function send(): Promise<void> {
  const own = [...held].filter(([, owner]) => session.isSignedIn.value && owner === session.owner())
  const answered = await Promise.all(
    own.map(async ([number]) => {
      // Also a refusal is an answer: they are paid, or free already.
      const reply = await cancelPay({ str: number }, { silent: 'wholly' }).catch(() => undefined)
      return !!reply && held.delete(number)
    }),
  )
  // The screen below has been read while the payments were still held.
  if (answered.includes(true)) showAgain()
}

/** Frees payments for others; without a connection or a session, as soon as there is one again. */
export function releasePayments(numbers: readonly string[], owner: string): Promise<void> {
  for (const number of numbers) held.set(number, owner)
  return send()
}

/** They are being paid after all: the reply came later than the end of the session. */
export function keepHeld(numbers: readonly string[]): void {
  for (const number of numbers) held.delete(number)
}

addEventListener('online', () => void send())
watch(session.employee, () => void send())
