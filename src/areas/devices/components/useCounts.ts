import { shallowRef, watch } from 'vue'
import { useScreen } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'

/** The counts over a list. They follow its criteria, and are asked for anew whenever the user comes back. */
export function useCounts<Query, Counts>(query: () => Query, ask: (query: Query) => Promise<Envelope<Counts>>) {
  const counts = shallowRef<Counts>()
  let newest = 0

  async function reload() {
    const mine = ++newest
    const reply = await okReply(ask(query()))
    if (reply && mine === newest) counts.value = reply.data
  }

  watch(() => JSON.stringify(query()), reload, { immediate: true })
  const { onShow, onPullDown } = useScreen()
  onShow(first => void (first || reload()))
  onPullDown(reload)
  return counts
}
