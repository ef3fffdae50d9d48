import { ref, shallowRef, watch } from 'vue'
import { openPlace, type QueryFor, type Route } from '@/core/navigation'
import { isOk, type Envelope, type Page, type PageQuery } from '@/core/request'
import { openVibrate } from '@/platform/haptics'

type Id = string | number

/** What a list needs of its filters. */
export interface ListFilters {
  readonly query: object
  /** While false, the list waits. */
  readonly isReady?: boolean
}

export interface PagedListOptions<Row> {
  /**
   * Asks for one page. Pass `page` on whole, after the filters: it also carries the
   * id when a single record is asked for anew.
   */
  fetch: (page: PageQuery) => Promise<Envelope<Page<Row>>>
  /** The list starts anew when this changes. */
  restartOn?: ListFilters | (() => unknown)
  size?: number
  /** Names a record, in the row and in the query for that record alone. */
  idField?: keyof Row & string
  /** Whether there is more behind a page that holds fewer records than were asked for. */
  goesOn?: (page: Page<Row>) => boolean
}

/** loading · more: there are further pages · end: all is there · failed: the last page asked for didn't come. */
export type ListState = 'loading' | 'more' | 'end' | 'failed'

export interface PagedList<Row> {
  /** To change a row, use `patchRow` or `refreshRow`. */
  readonly rows: readonly Readonly<Row>[]
  /** How many records match the filters, on all pages; 0 until that is known. */
  readonly total: number
  readonly state: ListState
  /** Why the last page didn't come. */
  readonly failure: string
  /** The rows still belong to the filters before. */
  readonly stale: boolean
  /** Brings all rows that are shown up to date, in one request, and keeps the place in the list. */
  reload(): Promise<void>
  /** The next page, or the one that failed. */
  loadNext(): Promise<void>
  /** Brings one row up to date; it leaves the list when it no longer matches the filters. */
  refreshRow(id: Id): Promise<void>
  /** Where a row stays in sight that no longer matches the filters, brings the one that has moved up in its place. */
  refill(): Promise<void>
  patchRow(id: Id, changes: Partial<Row>): void
  /** Opens the row's screen with its id, and refreshes the row when the user comes back. */
  openRow<R extends Route>(row: Readonly<Row>, route: R, query?: Partial<QueryFor<R>>): Promise<void>
  idOf(row: Readonly<Row>): Id
}

/** So many are asked for at once; of a longer list, the rest comes again as the user scrolls. */
const MOST_PAGES = 20

export function usePagedList<Row extends object>({
  fetch,
  restartOn,
  size = 10,
  idField,
  goesOn = () => false,
}: PagedListOptions<Row>): PagedList<Row> {
  const rows = shallowRef<readonly Readonly<Row>[]>([])
  const total = ref(0)
  const state = ref<ListState>('loading')
  const failure = ref('')
  const stale = ref(false)
  const idName = idField ?? 'id'
  /** The last page that has come. */
  let current = 0
  /** Grows with every start anew; answers to an earlier start change nothing. */
  let start = 0
  /** What changes the rows next. */
  let underWay: Promise<void> | undefined

  function begin(work: Promise<void>): Promise<void> {
    const mine = work.finally(() => {
      if (underWay === mine) underWay = undefined
    })
    return (underWay = mine)
  }

  /** A page and a row that leaves, asked for at once, would each count on rows that the other moves. */
  async function inTurn(work: () => Promise<void>): Promise<void> {
    while (underWay) await underWay
    await begin(work())
  }

  // A text that a reply lacks is empty by now.
  const idOf = (row: Readonly<Row>) => (row[idName as keyof Row] || undefined) as Id
  const find = (id: Id) => rows.value.findIndex(row => idOf(row) === id)
  const isNew = (row: Row) => idOf(row) === undefined || find(idOf(row)) < 0

  /** The page, or undefined when it didn't come; the user has been told by then. */
  async function ask(page: PageQuery): Promise<Page<Row> | undefined> {
    const reply: Envelope<Page<Row>> = await fetch(page).catch((error: { msg?: string }) => ({ msg: error.msg }))
    if (isOk(reply)) return reply.data ?? { records: [], total: 0, pages: 0 }
    failure.value = reply.msg || '网络错误'
    return undefined
  }

  /** `pages`: how many of them at once. */
  async function load(number: number, pages = 1): Promise<void> {
    const mine = start
    const before = state.value
    state.value = 'loading'
    const asked = pages * size
    const page = await ask({ current: number, size: asked })
    if (mine !== start) return
    if (!page) {
      if (stale.value) clear()
      // After a failed reload the rows still hold.
      state.value = number === 1 && current > 0 && before !== 'loading' ? before : 'failed'
      return
    }
    // What has left from above drew others up, out of this page.
    if (number > 1 && page.total < total.value && rows.value.some(idOf)) await refill()
    if (mine !== start) return
    const fresh = number === 1 ? page.records : page.records.filter(isNew)
    rows.value = number === 1 ? fresh : [...rows.value, ...fresh]
    if (number > 1) openVibrate()
    total.value = page.total
    // A gateway may send fewer at once than it is asked for.
    current = pages > 1 ? Math.max(Math.floor(fresh.length / size), 1) : number
    stale.value = false
    // What always comes whole may come without a count, and then comes again however often it is asked for.
    const isLast = page.pages ? number >= page.pages : page.records.length !== asked || !fresh.length
    const isOver = (isLast || page.records.length < size) && !(fresh.length && goesOn(page))
    state.value = isOver ? 'end' : 'more'
  }

  function clear(): void {
    rows.value = []
    total.value = 0
    current = 0
    stale.value = false
  }

  async function reload(): Promise<void> {
    if (criteria() === undefined) return
    start++
    const shown = stale.value ? 1 : Math.ceil(rows.value.length / size) || 1
    return begin(load(1, Math.min(shown, MOST_PAGES)))
  }

  async function loadNext(): Promise<void> {
    if (state.value !== 'more' && state.value !== 'failed') return
    const mine = start
    state.value = 'loading'
    await inTurn(async () => {
      if (mine === start) await load(current + 1)
    })
  }

  async function refreshRow(id: Id): Promise<void> {
    const mine = start
    const found = await ask({ current: 1, size, [idName]: id })
    if (!found || mine !== start || find(id) < 0) return
    const fresh = found.records.find(row => idOf(row) === id)
    if (fresh) rows.value = rows.value.with(find(id), fresh)
    else if (found.records.length === 0) await inTurn(() => removeRow(id))
    // This list can't be asked for one record: the answer was the first page.
    else await reload()
  }

  /**
   * The records behind a removed one move up, so the last page shown ends in one that is new to the list. A first page may
   * also begin with one: what was handed in again can have another id.
   */
  async function removeRow(id: Id): Promise<void> {
    if (find(id) < 0) return
    const mine = start
    const last = Math.ceil(rows.value.length / size)
    rows.value = rows.value.toSpliced(find(id), 1)
    total.value--
    const page = await ask({ current: last, size })
    if (mine !== start) return
    // By the count, the next page sees that some have moved up out of it.
    if (!page) return void (state.value !== 'end' && total.value++)
    const isThere = (row: Readonly<Row>) => page.records.some(one => idOf(one) === idOf(row))
    const first = rows.value.findIndex(isThere)
    // Others may have come in above meanwhile, and moved what was shown further down.
    const place = first < 0 ? (last - 1) * size : first
    rows.value = rows.value.filter(row => !isThere(row)).toSpliced(place, 0, ...page.records)
    total.value = page.total
    if (state.value === 'more' && last >= page.pages) state.value = 'end'
  }

  async function refill(): Promise<void> {
    const mine = start
    const page = await ask({ current, size })
    if (!page || mine !== start) return
    // What has come in above has its place there, and waits for the next reload.
    const lastKnown = page.records.findLastIndex(row => !isNew(row))
    rows.value = [...rows.value, ...page.records.slice(lastKnown + 1)]
    total.value = page.total
  }

  function patchRow(id: Id, changes: Partial<Row>): void {
    const position = find(id)
    if (position >= 0) rows.value = rows.value.with(position, { ...rows.value[position]!, ...changes })
  }

  async function openRow(row: Readonly<Row>, route: Route, query?: object): Promise<void> {
    await openPlace({ route, query: { [idName]: idOf(row), ...query } })
    await refreshRow(idOf(row))
  }

  /** What the list was asked for, as a text to compare; undefined while it must wait. */
  function criteria(): string | undefined {
    if (typeof restartOn !== 'object') return JSON.stringify(restartOn?.() ?? {})
    return restartOn.isReady === false ? undefined : JSON.stringify(restartOn.query)
  }

  watch(
    criteria,
    asked => {
      if (asked === undefined) return
      stale.value = rows.value.length > 0
      // That the former filters found nothing says nothing of these, should the answer not come.
      current = 0
      void reload()
    },
    { immediate: true },
  )

  return {
    get rows() {
      return rows.value
    },
    get total() {
      return stale.value ? 0 : total.value
    },
    get state() {
      return state.value
    },
    get failure() {
      return failure.value
    },
    get stale() {
      return stale.value
    },
    reload,
    loadNext,
    refreshRow,
    refill: () => inTurn(refill),
    patchRow,
    openRow,
    idOf,
  }
}
