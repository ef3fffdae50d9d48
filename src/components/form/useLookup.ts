import { shallowRef, type Ref } from 'vue'
import type { CallOptions, Envelope } from '@/core/request'
import { askUntilCome } from './askUntilCome'

type Answer<Data> = Readonly<Ref<Pick<Envelope<Data>, 'data'> | undefined>>

/**
 * Looks something up, anew whenever the text changes. The answer is undefined until it has come, and always belongs to the
 * present text. Hand `options` on to the request: where the connection is lost, the next taps ask again.
 */
export function useLookup<Data>(
  text: () => string,
  ask: (text: string, options: CallOptions) => Promise<Envelope<Data>> | undefined,
): Answer<Data> {
  const answer: Ref<Pick<Envelope<Data>, 'data'> | undefined> = shallowRef()
  askUntilCome(
    options => {
      answer.value = undefined
      return ask(text(), options)
    },
    reply => (answer.value = reply),
    { on: [text] },
  )
  return answer
}

/** The same for a question that stays as it is: what a form offers. */
export const useAnswer = <Data>(ask: (options: CallOptions) => Promise<Envelope<Data>> | undefined) =>
  useLookup(
    () => '',
    (_, options) => ask(options),
  )
