import { watch } from 'vue'
import { useRecord, type RecordState } from '@/components/frame/useRecord'
import { useScreen } from '@/core/navigation'
import type { Envelope } from '@/core/request'

/**
 * Figures that belong to their query: another one's go as soon as it changes. They are asked for anew on a pull, and
 * whenever the user comes back to the screen.
 */
export function useStat<Query, Data>(
  ask: (query: Query) => Promise<Envelope<Data>>,
  query: () => NoInfer<Query>,
): RecordState<Data> {
  const record = useRecord(() => ask(query()))
  // A query may change by itself: "today" does.
  const wanted = () => JSON.stringify(query())
  let asked = wanted()

  function load() {
    const isOther = wanted() !== asked
    asked = wanted()
    return isOther ? record.restart() : record.reload()
  }
  watch(wanted, load)
  const { onPullDown, onShow } = useScreen()
  onPullDown(load)
  onShow(first => void (first || load()))
  return record
}
