import { computed, reactive, shallowRef, watch } from 'vue'
import { useSubmit } from '@/components/form/useSubmit'
import { useSelection, type SelectionOptions } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import type { Mark } from '@/core/marks'
import { useScreen } from '@/core/navigation'
import { hasMark } from '@/core/session'

/** Something that a list does with several rows at once. */
export interface BatchKind<Row> {
  name: string
  mark: Mark
  danger?: true
  /** Answers something once it has changed the rows. */
  run(rows: Row[]): Promise<unknown>
}

interface BatchOptions<Row> extends Pick<SelectionOptions<Row>, 'rows' | 'selectable' | 'grows'> {
  kinds: readonly BatchKind<Row>[]
  /** Another search ends the choosing. */
  criteria: () => unknown
  reload(): unknown
}

/** The user says what is to be done, ticks the rows, and has it done. */
export function useBatch<Row extends { id: string }>({ kinds, criteria, reload, ...list }: BatchOptions<Row>) {
  const kind = shallowRef<BatchKind<Row>>()
  const selection = useSelection<Row>({ ...list, key: row => row.id, onlyListed: true })

  function leave() {
    kind.value = undefined
    selection.clear()
  }
  watch(() => JSON.stringify(criteria()), leave)
  useStepBack(computed({ get: () => kind.value !== undefined, set: leave }))
  // One that a colleague has paid or withdrawn meanwhile has the whole batch refused.
  useScreen().onDoubt(() => void (kind.value && reload()))

  const { busy, submit } = useSubmit(async () => {
    if (!(await kind.value?.run(selection.rows as Row[]))) return
    leave()
    void reload()
  })

  return reactive({
    kind,
    selection,
    busy,
    offered: computed(() =>
      kinds.filter(({ mark }) => hasMark(mark)).map(one => ({ ...one, emphasis: 'light' as const })),
    ),
    begin: (chosen: BatchKind<Row>) => void (kind.value = chosen),
    leave,
    submit,
  })
}

export type Batch<Row extends { id: string }> = ReturnType<typeof useBatch<Row>>
