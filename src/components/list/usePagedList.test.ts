/*
 * Drives the paged list against a back end worked by hand: requests wait in a queue until a test
 * lets them go, so answers can come late, fail or overtake each other. Creating the list sends the
 * first request at once. Tests then change the store or the filters between a request and its
 * answer, which is worked out from the store as it stands when let go. Where timing doesn't
 * matter, a plain `fetch` replies directly.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { expect, test } from 'vitest'
import type { Envelope, Page, PageQuery } from '@/core/request'
import { usePagedList } from './usePagedList'

interface Row {
  id: number
  name?: string
}
type Query = PageQuery & { id?: number; word?: string }

/** A back end of numbered records whose answers wait until they are let go. */
function setUp(count: number, { word = '', knowsIds = true } = {}) {
  const store = Array.from({ length: count }, (_, index): Row => ({ id: index + 1 }))
  const waiting: { query: Query; answer: (fail?: boolean) => Promise<void> }[] = []
  const filters = reactive({ query: { word } })
  const fetch = (page: PageQuery) =>
    new Promise<Envelope<Page<Row>>>((resolve, reject) => {
      // Copied when asked, so a later change of the filters doesn't reach a request under way. The
      // page comes last and can add the `id` of a single record.
      const query: Query = { ...filters.query, ...page }
      waiting.push({
        query,
        answer: async fail => {
          const found = store
            .filter(row => !knowsIds || query.id === undefined || row.id === query.id)
            .map(row => ({ ...row, name: query.word }))
          const begin = (query.current - 1) * query.size
          const records = found.slice(begin, begin + query.size)
          if (fail) reject(new Error('offline'))
          else
            resolve({
              code: '200',
              data: { records, total: found.length, pages: Math.ceil(found.length / query.size) },
            })
          // Gives the list's promises time to settle, so that a follow-up request already stands
          // in `waiting` when this returns.
          await new Promise(done => setTimeout(done))
        },
      })
    })
  const list = effectScope().run(() => usePagedList({ fetch, restartOn: filters }))!
  const answer = (fail?: boolean) => waiting.shift()!.answer(fail)
  return { list, filters, store, waiting, answer, ids: () => list.rows.map(row => row.id) }
}

test('a page that failed is asked for again, and no page is skipped', async () => {
  const { list, waiting, answer, ids } = setUp(25)
  await answer(true)
  expect([list.state, list.failure]).toEqual(['failed', '网络错误'])
  void list.loadNext()
  await answer()
  // The first call sets the state to `loading` before it waits, so the second returns and one
  // request goes out.
  void list.loadNext()
  void list.loadNext()
  expect(waiting).toHaveLength(1)
  await answer(true)
  expect([list.state, ids().length]).toEqual(['failed', 10])
  void list.loadNext()
  expect(waiting[0]!.query.current).toBe(2)
  await answer()
  void list.loadNext()
  await answer()
  expect([list.state, ids().length, list.total]).toEqual(['end', 25, 25])
})

test('records that have no id are all shown', async () => {
  // An empty id counts as none, so no row is taken for a duplicate of another.
  const records = Array.from({ length: 10 }, () => ({ id: '' }))
  const fetch = async () => ({ code: '200', data: { records, total: 20, pages: 2 } })
  const list = effectScope().run(() => usePagedList({ fetch }))!
  await new Promise(done => setTimeout(done))
  await list.loadNext()
  expect(list.rows).toHaveLength(20)
})

test('a list whose pages may be short goes on until one brings nothing new', async () => {
  const fetch = async ({ current }: PageQuery) => ({
    code: '200',
    data: { records: [{ id: Math.min(current, 3) }], total: 100, pages: 1 },
  })
  const list = effectScope().run(() => usePagedList({ fetch, goesOn: ({ total }) => total >= 100 }))!
  for (let page = 1; page <= 4; page++) {
    await new Promise(done => setTimeout(done))
    await list.loadNext()
  }
  expect([list.rows.length, list.state]).toEqual([3, 'end'])
})

// Without `pages`, 12 rows where 10 were asked for mean the end at once. 10 rows look like a full
// page, so it takes a second request, which brings nothing new, to end the list.
test.each([10, 12])('a list that comes whole, of %i rows and uncounted, has an end', async length => {
  const records = Array.from({ length }, (_, index) => ({ id: index + 1 }))
  const fetch = async () => ({ code: '200', data: { records } as Page<Row> })
  const list = effectScope().run(() => usePagedList({ fetch }))!
  await new Promise(done => setTimeout(done))
  await list.loadNext()
  await list.reload()
  await list.loadNext()
  expect([list.rows.length, list.state]).toEqual([length, 'end'])
})

test('the newest query wins, whatever arrives last', async () => {
  const { list, filters, waiting } = setUp(30)
  await waiting.shift()!.answer()
  void list.loadNext()
  filters.query.word = 'a'
  await nextTick()
  filters.query.word = 'b'
  await nextTick()
  // A new search doesn't wait for the page under way, so three requests are out together. Answers
  // to an earlier start are dropped.
  const [nextPage, first, second] = waiting
  await second!.answer()
  await first!.answer()
  await nextPage!.answer()
  expect(list.rows.map(row => row.name)).toEqual(Array(10).fill('b'))
  expect([list.state, list.stale]).toEqual(['more', false])
})

test('rows of the filters before go when the new ones bring nothing', async () => {
  const { list, filters, waiting, answer } = setUp(30)
  await answer()
  void list.loadNext()
  await answer()
  filters.query.word = 'a'
  await nextTick()
  expect([list.stale, list.rows.length, list.total]).toEqual([true, 20, 0])
  await answer(true)
  expect([list.stale, list.rows.length, list.state]).toEqual([false, 0, 'failed'])
  void list.loadNext()
  expect(waiting[0]!.query.current).toBe(1)
})

test('a search that fails after one without hits has not found nothing', async () => {
  const { list, filters, store, answer, ids } = setUp(0)
  await answer()
  expect(list.state).toBe('end')
  filters.query = { word: 'b' }
  store.push({ id: 1 })
  await nextTick()
  // The first search left page 1 counted as come. Unless the new filters set that back to 0, this
  // failure would restore `end`.
  await answer(true)
  expect(list.state).toBe('failed')
  void list.loadNext()
  await answer()
  expect(ids()).toEqual([1])
})

test('a failed reload keeps the rows and the place in the pages', async () => {
  const { list, waiting, answer } = setUp(30)
  await answer()
  void list.loadNext()
  await answer()
  // Asks for 20 rows as page 1. The failure leaves the last page that came at 2, so the next is 3.
  void list.reload()
  await answer(true)
  expect([list.state, list.rows.length]).toEqual(['more', 20])
  void list.loadNext()
  expect(waiting[0]!.query.current).toBe(3)
})

test('a next page skips what has moved into it', async () => {
  const { list, store, answer, ids } = setUp(20)
  await answer()
  // Page 2 now holds 10 to 19; 10 is already shown, so nine rows are added.
  store.unshift({ id: 99 })
  void list.loadNext()
  await answer()
  expect(ids()).toEqual(Array.from({ length: 19 }, (_, index) => index + 1))
})

test.each([
  { count: 25, length: 21 },
  { count: 11, length: 11 },
])('a next page passes over nothing that has moved up out of it: %o', async ({ count, length }) => {
  const { list, store, answer, ids } = setUp(count)
  await answer()
  // Of 25, page 2 now begins at 12. The count fell to 24, so page 1 is asked for again and yields
  // 11 first. Of 11, page 2 is empty and 11 comes from page 1 alone.
  store.splice(2, 1)
  void list.loadNext()
  await answer()
  await answer()
  expect(ids()).toEqual(Array.from({ length }, (_, index) => index + 1))
})

test('a refreshed row stays in its place', async () => {
  const { list, store, answer } = setUp(12)
  await answer()
  void list.refreshRow(3)
  store[2] = { id: 3 }
  list.patchRow(1, { name: 'patched' })
  await answer()
  expect(list.rows[0]!.name).toBe('patched')
  expect(list.rows[2]).toEqual({ id: 3, name: '' })
})

// Without 4, page 2 of 25 runs from 12 to 21, so 21 fills the gap. Of 21 records 20 are left, just
// two pages, and `more` turns into `end`. Behind 20 of 20 nothing moves up.
test.each([
  { count: 25, removed: 4, last: 21, length: 20, state: 'more' },
  { count: 21, removed: 4, last: 21, length: 20, state: 'end' },
  { count: 20, removed: 20, last: 19, length: 19, state: 'end' },
])(
  'a row that no longer matches leaves, and the list is filled up: %o',
  async ({ count, removed, last, length, state }) => {
    const { list, store, waiting, answer, ids } = setUp(count)
    await answer()
    void list.loadNext()
    await answer()
    void list.refreshRow(removed)
    store.splice(removed - 1, 1)
    await answer()
    expect(waiting[0]!.query).toMatchObject({ current: 2, size: 10 })
    expect(waiting[0]!.query.id).toBeUndefined()
    await answer()
    expect([ids().at(-1), ids().length, ids().includes(removed), list.state]).toEqual([last, length, false, state])
  },
)

test('a row that stays though it no longer matches keeps none out of the list', async () => {
  const { list, store, answer, ids } = setUp(25)
  await answer()
  // Page 1 yields 11 after the first removal and 12 after the second, while 3 and 5 stay in the
  // rows. Page 2 then runs from 13 to 22.
  for (const gone of [3, 5]) {
    store.splice(
      store.findIndex(({ id }) => id === gone),
      1,
    )
    void list.refill()
    await answer()
  }
  void list.loadNext()
  await answer()
  expect([ids(), list.total]).toEqual([Array.from({ length: 22 }, (_, index) => index + 1), 23])
})

test('a row leaves once the next page has come', async () => {
  const { list, store, waiting, answer, ids } = setUp(25)
  await answer()
  store.splice(3, 1)
  void list.refreshRow(4)
  void list.loadNext()
  await answer()
  // The removal waits for the page under way; otherwise its own request would be a second one
  // here.
  expect(waiting).toHaveLength(1)
  while (waiting.length) await answer()
  expect(ids()).toEqual(store.slice(0, ids().length).map(({ id }) => id))
})

test('a row that was handed in again under another id stands in the list', async () => {
  const { list, store, answer, ids } = setUp(12)
  await answer()
  void list.refreshRow(3)
  store.splice(2, 1)
  store.unshift({ id: 99 })
  await answer()
  await answer()
  expect([ids(), list.total]).toEqual([[99, 1, 2, 4, 5, 6, 7, 8, 9, 10], 12])
})

test('a row that leaves changes no order, though others have come in above', async () => {
  const { list, store, answer, ids } = setUp(25)
  await answer()
  void list.loadNext()
  await answer()
  void list.refreshRow(3)
  store.splice(2, 1)
  // Page 2 now runs from 9 to 18. It goes in where 9 stood, at index 7; aimed at index 10, it
  // would land behind 19 and 20.
  store.unshift({ id: 98 }, { id: 99 }, { id: 100 })
  await answer()
  await answer()
  expect(ids()).toEqual([1, 2, ...Array.from({ length: 17 }, (_, index) => index + 4)])
})

test('a list that cannot be asked for one record is asked for all that it shows', async () => {
  const { list, store, waiting, answer, ids } = setUp(25, { knowsIds: false })
  await answer()
  void list.loadNext()
  await answer()
  // The back end ignores the id and sends page 1, which lacks 14, so the list reloads its 20 rows
  // in one request. They count as two pages, and page 3 of 10 follows.
  void list.refreshRow(14)
  store.splice(13, 1)
  await answer()
  expect(waiting[0]!.query).toMatchObject({ current: 1, size: 20 })
  await answer()
  expect([ids().length, ids().includes(14), list.total, list.state]).toEqual([20, false, 24, 'more'])
  void list.loadNext()
  expect(waiting[0]!.query).toMatchObject({ current: 3, size: 10 })
})

test('a reload brings what is new and keeps the place in the list', async () => {
  const { list, store, answer, ids } = setUp(35)
  await answer()
  void list.loadNext()
  await answer()
  store.unshift({ id: 99 })
  void list.reload()
  await answer()
  expect([ids().length, ids()[0], list.state]).toEqual([20, 99, 'more'])
})

test('an answer to a refresh that comes after a new search changes nothing', async () => {
  const { list, filters, store, waiting, answer } = setUp(12)
  await answer()
  void list.refreshRow(3)
  // Taken out of the queue so that `answer` serves the new search. Its late, empty reply would
  // remove row 3 if it still counted.
  const refresh = waiting.shift()!
  filters.query.word = 'a'
  await nextTick()
  await answer()
  store.splice(2, 1)
  await refresh.answer()
  expect(list.rows).toHaveLength(10)
})
