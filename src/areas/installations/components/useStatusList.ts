import { computed, ref } from 'vue'
import { emptySearch, type KeywordSearch } from '@/components/frame/search'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { toneColor, type StateLooks } from '@/core/codes'
import type { Envelope, Page, PageQuery } from '@/core/endpoint'

interface StatusList<Row, Name extends string, Code extends number, Counts> {
  codes: Record<Name, Code>
  looks: StateLooks<Code>
  fetch: (query: KeywordSearch & PageQuery, status: number | '') => Promise<Envelope<Page<Row>>>
  count: (query: KeywordSearch) => Promise<Envelope<Counts>>
  /** What the answer leaves out is 0. */
  countOf: (counts: Counts, name: Name) => number | undefined
  /** Without it the total is the sum of the counts. */
  totalOf?: (counts: Counts) => number
}

/** A list with a search, and over it the count of each status, which narrows it. */
export function useStatusList<Row extends object, Name extends string, Code extends number, Counts>(
  options: StatusList<Row, Name, Code, Counts>,
) {
  const { codes, looks, fetch, count, countOf, totalOf } = options
  const search = ref(emptySearch())
  const status = ref(0)
  const list = usePagedList({
    fetch: page => fetch({ ...search.value, ...page }, status.value || ''),
    restartOn: () => [search.value, status.value],
  })
  const { figures } = useFigures(() => search.value, count)

  const counts = computed(() => {
    const all = figures.value
    const each = (Object.keys(codes) as Name[]).map(name => {
      const { text, tone } = looks[codes[name]]
      return {
        key: codes[name] as number,
        name: text,
        color: toneColor(tone),
        value: all && (countOf(all, name) ?? 0),
      }
    })
    const sum = all && each.reduce((total, { value = 0 }) => total + value, 0)
    const total = all && totalOf ? totalOf(all) : sum
    return [{ key: 0, name: '全部', color: 'var(--themeColor)', value: total }, ...each]
  })
  return { search, status, list, counts }
}
