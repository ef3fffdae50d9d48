import { computed, reactive, shallowReactive, watch } from 'vue'
import type { CheckState } from '../pickers/checked'

export interface SelectionOptions<Row> {
  /** The rows that are listed now. */
  rows: () => readonly Row[]
  key: (row: Row) => string
  selectable?: (row: Row) => boolean
  /** What is chosen from the start. */
  chosen?: readonly Row[]
  /** "全选" means whatever is listed: rows that come later are ticked too, until one is unticked, and hidden ones aren't. */
  grows?: boolean
  /** What leaves the list isn't chosen any more: somebody may have changed or removed it. */
  onlyListed?: boolean
}

/** The rows that the user has ticked. They stay chosen while other pages, filters or keywords hide them. */
export function useSelection<Row>({
  rows,
  key,
  selectable = () => true,
  chosen = [],
  grows = false,
  onlyListed = false,
}: SelectionOptions<Row>) {
  const kept = shallowReactive(new Map(chosen.map(row => [key(row), row])))
  const offered = computed(() => rows().filter(selectable))
  const has = (row: Row) => kept.has(key(row))
  let takesAll = false

  function set(row: Row, isChosen: boolean): void {
    if (isChosen && selectable(row)) kept.set(key(row), row)
    else kept.delete(key(row))
  }

  // Sums must be made of what the list shows, and a row that can't be chosen any more leaves.
  watch(
    () => [...rows()],
    listed => {
      const ticked = listed.filter(row => takesAll || has(row))
      if (takesAll || onlyListed) kept.clear()
      ticked.forEach(row => set(row, true))
    },
    { flush: 'sync', immediate: true },
  )

  const state = computed<CheckState>(() => {
    const count = offered.value.filter(has).length
    if (count === 0) return 'none'
    return count === offered.value.length ? 'all' : 'some'
  })

  return reactive({
    /** In the order in which they were ticked. */
    rows: computed(() => [...kept.values()]),
    keys: computed(() => [...kept.keys()]),
    /** Of the listed rows that can be chosen. */
    state,
    has,
    toggle: (row: Row) => {
      takesAll = false
      set(row, !has(row))
    },
    /** Ticks all listed rows; when they all are ticked, none of them. */
    toggleAll() {
      const isChosen = state.value !== 'all'
      if (grows) kept.clear()
      for (const row of offered.value) set(row, isChosen)
      takesAll = grows && state.value === 'all'
    },
    remove: (id: string) => void kept.delete(id),
    clear: () => {
      takesAll = false
      kept.clear()
    },
  })
}
