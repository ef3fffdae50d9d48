import { shallowRef, watch, type Ref } from 'vue'
import { isServiceFailure, type CallOptions, type Envelope } from '@/core/request'
import { askUntilCome } from './askUntilCome'

/**
 * Looks something up, anew whenever the text changes. The answer is undefined until it has come, and always belongs to the
 * present text. Hand `options` on to the request: where the connection is lost, the next taps ask again.
 */
export function useLookup<Answer>(
  text: () => string,
  ask: (text: string, options: CallOptions) => Promise<Answer> | undefined,
): Readonly<Ref<Answer | undefined>> {
  const answer = shallowRef<Answer>()
  watch(
    text,
    (value, _, onCleanup) => {
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      answer.value = undefined
      askUntilCome(async options => {
        if (!isCurrent) return true
        const found = await ask(value, options)
        // In silence, a service that broke down answers like any other.
        if (isServiceFailure((found ?? {}) as Envelope)) return false
        if (isCurrent) answer.value = found
        return true
      })
    },
    { immediate: true },
  )
  return answer
}

/** The same for a question that stays as it is: what a form offers. */
export const useAnswer = <Answer>(ask: (options: CallOptions) => Promise<Answer> | undefined) =>
  useLookup(
    () => '',
    (_, options) => ask(options),
  )
