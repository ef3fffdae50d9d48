import type { Envelope } from './types'

const IN_FLIGHT = 10_000
const KEPT = 1_500

interface Entry {
  waiters: { resolve: (reply: Envelope) => void; reject: (error: unknown) => void }[]
  reply: Envelope | undefined
  expires: number
  isChange: boolean
}

/**
 * Lets identical requests share one answer while it is on its way, and repeats a
 * successful one for a moment after it came. A change is shared for all of its way and no longer:
 * made again, it is a change of its own. Everybody gets a copy of their own, in a task of its own: `noteAsker` knows one
 * asker at a time.
 */
export function createReplyCache(now: () => number = Date.now) {
  const entries = new Map<string, Entry>()

  const removeDead = () => {
    for (const [key, entry] of entries) if (now() > entry.expires) entries.delete(key)
  }

  return {
    /** An answer to share, or undefined when the caller has to send the request itself. */
    join(key: string): Promise<Envelope> | undefined {
      const entry = entries.get(key)
      if (!entry || now() > entry.expires) return undefined
      if (!entry.reply) return new Promise((resolve, reject) => entry.waiters.push({ resolve, reject }))
      return Promise.resolve(structuredClone(entry.reply))
    },
    /** Announces a request that is being sent; the answers settle whoever joined it. */
    begin(key: string, isChange = false) {
      removeDead()
      const entry: Entry = { waiters: [], reply: undefined, expires: isChange ? Infinity : now() + IN_FLIGHT, isChange }
      entries.set(key, entry)
      const forget = () => {
        if (entries.get(key) === entry) entries.delete(key)
      }
      return {
        succeed(reply: Envelope, isSuccess: boolean) {
          for (const waiter of entry.waiters.splice(0)) {
            const copy = structuredClone(reply)
            setTimeout(() => waiter.resolve(copy))
          }
          if (isChange || !isSuccess || !reply.data) return forget()
          entry.reply = structuredClone(reply)
          entry.expires = now() + KEPT
        },
        fail(error: unknown) {
          for (const waiter of entry.waiters.splice(0)) setTimeout(() => waiter.reject(error))
          forget()
        },
      }
    },
    /** Something was changed: what was read before, or is being read, may no longer be true. */
    dropReads() {
      for (const [key, entry] of entries) if (!entry.isChange) entries.delete(key)
    },
    clear: () => entries.clear(),
  }
}
