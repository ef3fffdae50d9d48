/*
 * Joins a search box to a paged list: the typed name is cleaned, sent with each page request, and
 * also decides when the list starts over.
 */
import { ref } from 'vue'
import type { BookSearch, Found } from '@/areas/people/api/books'
import { emptySearch } from '@/components/frame/search'
import { usePagedList } from '@/components/list/usePagedList'
import type { Envelope, PageQuery } from '@/core/request'

/** A list that follows the name in the search box. `source` starts it anew when it changes. */
export function useBookSearch<Row extends object>(
  ask: (query: BookSearch) => Promise<Envelope<Found<Row>>>,
  idField: keyof Row & string,
  source?: () => unknown,
) {
  const search = ref(emptySearch())
  // Whitespace is removed everywhere, not just at the ends, and the rest is cut to 100 characters.
  const name = () => search.value.fuzzyKeyword.replace(/\s/g, '').slice(0, 100)

  // The reply carries no page count, so it is worked out: 41 records at 20 a page make 3 pages. A
  // reply without data becomes an empty page with 0 pages, and keeps its other fields.
  async function fetch(page: PageQuery) {
    const reply = await ask({ ...page, name: name() })
    const { records = [], total = 0 } = reply.data?.data ?? {}
    return { ...reply, data: { ...page, records, total, pages: Math.ceil(total / page.size) } }
  }

  // The cleaned name is compared, so typing a space does not reload the list.
  return { search, list: usePagedList<Row>({ fetch, idField, restartOn: () => `${name()} ${source?.()}` }) }
}
