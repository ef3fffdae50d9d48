/*
 * Keeps the tick mode of a paged list: which rows may be ticked, what is ticked, and the hand-over
 * of the ticked ids to the assigning screen.
 */
import { computed, reactive, ref, watch } from 'vue'
import type { PagedList } from '@/components/list/usePagedList'
import { useSelection } from '@/components/list/useSelection'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'

type Lead = { id: string; status: number }

/** Ticking open leads of a list, to assign them at once. */
export function useBatch(list: PagedList<Lead>, typeName: () => string, noneText: string) {
  const selectable = ({ status }: Lead) => status === 1
  const selection = useSelection<Lead>({ rows: () => list.rows, key: ({ id }) => id, selectable })
  const isOn = ref(false)
  watch(isOn, selection.clear)
  // "All" goes on holding for the pages that come later.
  watch(
    () => list.rows,
    (_rows, before) => {
      // `every` is true for an empty list, hence the check for keys. With 20 open rows all ticked,
      // a further page leaves the state at 'some' and the rest is ticked too.
      const hadAll = selection.keys.length > 0 && before.filter(selectable).every(selection.has)
      if (hadAll && selection.state === 'some') selection.toggleAll()
    },
  )

  async function assign() {
    if (!selection.keys.length) return toast(noneText)
    if (!(await open('pages/source/appoint', { type: 'renter' }, { idList: selection.keys, typeName: typeName() })))
      return
    // Turning the mode off also clears the ticks, through the watcher on isOn.
    isOn.value = false
    await list.reload()
  }

  return reactive({ isOn, selectable, selection, assign, count: computed(() => selection.keys.length) })
}

export type Batch = ReturnType<typeof useBatch>
