import { shallowReactive, watch } from 'vue'
import { update } from '@/core/copy'
import { mobileIn } from '@/core/phone'
import { okReply, type Envelope, type Page } from '@/core/request'

export interface KeywordSearchOptions {
  /** Milliseconds without a key before the search goes out. */
  pause?: number
  /** Also searches without a keyword, and so at once. */
  whenEmpty?: boolean
}

/** Milliseconds for which the former hits stay while new ones are on their way, so that a quick line doesn't flicker. */
const QUICK = 500

/** Suggestions while the user types: one page, and only the answer to the present text counts. */
export function useKeywordSearch<Row>(
  keyword: () => string,
  ask: (keyword: string) => Promise<Envelope<Row[] | Page<Row>>>,
  { pause = 200, whenEmpty = false }: KeywordSearchOptions = {},
) {
  let latest = 0
  const search = shallowReactive({
    rows: [] as readonly Row[],
    /** "idle" while there is nothing to search for. */
    state: 'idle' as 'idle' | 'searching' | 'found' | 'failed',
    retry: () => send(keyword()),
    /** Whether it is known what there is to find. Where the answer was lost, it is asked for again. */
    isKnown() {
      if (search.state === 'failed') void send(keyword())
      return search.state !== 'searching'
    },
  })

  async function send(text: string): Promise<void> {
    const mine = ++latest
    search.state = 'searching'
    const reply = await okReply(ask(mobileIn(text) ?? text))
    if (mine !== latest) return
    search.rows = (Array.isArray(reply?.data) ? reply.data : reply?.data?.records) ?? []
    search.state = reply ? 'found' : 'failed'
  }

  watch(
    keyword,
    (text, before, onCleanup) => {
      latest++
      // What a text has found isn't all there is.
      if (!text) update(search, { rows: [], state: 'idle' })
      if (!text && !whenEmpty) return
      search.state = 'searching'
      const timer = setTimeout(() => void send(text), before === undefined ? 0 : pause)
      // On a slow line the former hits would pass for the answer, and be tapped for it.
      const late = setTimeout(() => search.state === 'searching' && (search.rows = []), pause + QUICK)
      onCleanup(() => [timer, late].forEach(clearTimeout))
    },
    { immediate: true },
  )
  return search
}
