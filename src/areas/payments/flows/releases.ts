import { watch } from 'vue'
import { showAgain } from '@/core/navigation'
import { session } from '@/core/session'
import { cancelPay } from '../api/agentPay'

/** The numbers of batches that are held for a transaction that the user has left, with who held them. */
const held = new Map<string, string>()

const isAtWork = (owner: string) => session.isSignedIn.value && owner === session.owner()

let freeing: Promise<void> = Promise.resolve()
/** Until then what was left reads as held. */
export const whenFreed = (): Promise<void> => freeing

const free = (numbersOrIds: readonly string[]): Promise<void> => (freeing = sendReleases(numbersOrIds))

async function sendReleases(numbersOrIds: readonly string[]): Promise<void> {
  const answered = await Promise.all(
    numbersOrIds.map(async str => {
      // Also a refusal is an answer: they are paid, or free already.
      const reply = await cancelPay({ str }, { silent: 'wholly' }).catch(() => undefined)
      if (reply) held.delete(str)
      return !!reply
    }),
  )
  // The screen below has been read while the payments were still held.
  if (answered.includes(true)) showAgain()
}

const freeHeld = () => free([...held].flatMap(([number, owner]) => (isAtWork(owner) ? number : [])))

/** Frees a batch for others; without a connection or a session, as soon as there is one again. */
export function releaseBatch(number: string, owner: string): Promise<void> {
  held.set(number, owner)
  return freeHeld()
}

/** Frees payments whose batch is unknown: now or never, as an id also frees whatever batch they are paid in later. */
export async function releasePayments(ids: readonly string[], owner: string): Promise<void> {
  if (isAtWork(owner)) await free(ids)
}

/** It is being paid after all: the reply came later than the end of the session. */
export function keepHeld(number: string): void {
  held.delete(number)
}

addEventListener('online', () => void freeHeld())
watch(session.employee, () => void freeHeld())
