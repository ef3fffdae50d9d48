import { watch } from 'vue'
import { useRecord, type RecordState } from '@/components/frame/useRecord'
import { useScreen } from '@/core/navigation'
import type { Envelope } from '@/core/request'

/** Figures that follow their query. They are asked for anew on a pull, and whenever the user comes back to the screen. */
export function useStat<Query, Data>(
  ask: (query: Query) => Promise<Envelope<Data>>,
  query: () => NoInfer<Query>,
): RecordState<Data> {
  const record = useRecord(() => ask(query()))
  const { onPullDown, onShow } = useScreen()
  watch(() => JSON.stringify(query()), record.reload)
  onPullDown(record.reload)
  onShow(first => {
    if (!first) void record.reload()
  })
  return record
}
