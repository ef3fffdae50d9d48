import { watch, type WatchSource } from 'vue'
import { answerOf, isOk, isServiceFailure, type CallOptions, type Envelope } from '@/core/request'
import { useSaveWaits } from './useSubmit'

interface Asking {
  /** Asks anew whenever one of these changes. Only the newest question counts then. */
  on?: WatchSource<unknown>[]
  /** A save that follows at once waits for the answer too. */
  flush?: 'sync'
}

/**
 * For what the fields of a form offer. `ask` hands `options` on to its request, or answers undefined where there is nothing
 * to ask. `take` gets the reply; a refused one holds nothing. Where the connection is lost, it gets undefined once, and the
 * next taps ask again: without the answer the form can't be filled in, and who leaves it to try anew loses what was typed.
 * A service that breaks down is asked once more, and then stands by what it says: it may never say anything else.
 * Saves wait while the newest question is on its way, as does the function that is answered.
 */
export function askUntilCome<Data>(
  ask: (options: CallOptions) => Promise<Envelope<Data>> | undefined,
  take: (reply: Pick<Envelope<Data>, 'data'> | undefined) => void,
  { on = [], flush }: Asking = {},
): () => Promise<void> {
  const saveWaitsFor = useSaveWaits()
  let newest: Promise<void> | undefined

  watch(
    on,
    (_now, _before, onCleanup) => {
      let isWanted = true
      let hasBroken = false
      const dropped = new Promise<void>(resolve =>
        onCleanup(() => {
          isWanted = false
          resolve()
        }),
      )

      async function settle(asked: Promise<Envelope<Data>>, options: CallOptions) {
        const reply = await Promise.race([answerOf(asked), dropped])
        if (!isWanted) return
        const isBroken = !!reply && isServiceFailure(reply)
        const hasCome = reply && (!isBroken || hasBroken)
        hasBroken ||= isBroken
        if (hasCome) take(isOk(reply) ? reply : {})
        else if (!options.silent) take(undefined)
        if (!hasCome) addEventListener('pointerdown', () => isWanted && attempt({ silent: 'wholly' }), { once: true })
      }
      function attempt(options: CallOptions) {
        const asked = ask(options)
        if (asked) saveWaitsFor((newest = settle(asked, options)))
      }
      attempt({})
    },
    { immediate: true, flush },
  )

  return async () => {
    for (let awaited; awaited !== newest;) await (awaited = newest)
  }
}
