import { shallowRef, watch } from 'vue'
import { useScreen } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'

/**
 * The counts and sums over a list. They are those of the criteria or none: unknown until the answer has come, and again
 * when it fails. They are asked for anew with the list, by a pull or after a failure, and when the user comes back.
 *
 * They wait while there are no criteria. They stay whole while the list is narrowed by what they count: `unnarrowed`
 * gives those criteria their empty values.
 */
export function useFigures<Query extends object, Figures>(
  criteria: () => Query | null | undefined,
  ask: (criteria: Query) => Promise<Envelope<Figures>>,
  unnarrowed: Partial<NoInfer<Query>> = {},
) {
  const figures = shallowRef<Figures>()
  const whole = { ...unnarrowed, sort: undefined, order: undefined }
  let counted = ''
  let newest = 0

  /** Worked out whenever it is needed, for a period like "yesterday" moves on by itself. */
  function wanted(): string {
    const chosen = criteria()
    return chosen ? JSON.stringify({ ...chosen, ...whole }) : ''
  }

  async function count() {
    const mine = ++newest
    const asked = wanted()
    if (asked !== counted) figures.value = undefined
    counted = asked
    if (!asked) return
    const reply = await okReply(ask(JSON.parse(asked) as Query))
    if (mine === newest) figures.value = reply?.data
  }

  watch(wanted, count, { immediate: true })
  const { onPullDown, onShow, onRetry } = useScreen()
  onPullDown(count)
  onRetry(count)
  onShow(first => void (first || count()))

  return { figures, count }
}
