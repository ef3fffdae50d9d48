import { computed, shallowRef, watch } from 'vue'
import { pickRows } from './pick'
import { storedText } from './stored'

export interface PickerRow {
  key: string | number
  name: string
}

/**
 * What a form's row knows that takes one of a list. A stored value stays though no list offers it: an employee who has
 * left, a code that is new. One that was offered goes with the list that offered it.
 */
export function usePickerRows<Row extends PickerRow>(field: {
  value(): unknown
  /** Empty while they are still to come. */
  rows(): readonly Row[]
  /** What the record calls its value, for one that the list doesn't hold. */
  storedName(): string | undefined
  clear(): void
}) {
  const rows = computed(field.rows)
  const value = computed(() => String(field.value() ?? ''))
  // Routes and older records give the value as text, so values are compared as text.
  const indexIn = (list: readonly Row[]) =>
    value.value === '' ? -1 : list.findIndex(({ key }) => String(key) === value.value)
  const present = computed(() => rows.value[indexIn(rows.value)])

  const haveCome = computed(() => rows.value.some(({ key }) => key !== ''))
  /** The value as a list last offered it. */
  const offered = shallowRef<{ key: string; name: string }>()
  watch(
    [present, rows, value],
    () => {
      if (present.value) offered.value = { key: value.value, name: present.value.name }
      else if (haveCome.value && offered.value?.key === value.value) field.clear()
    },
    { immediate: true },
  )

  const text = computed(() => {
    const known = present.value ?? (offered.value?.key === value.value ? offered.value : undefined)
    return known?.name ?? storedText(field.value(), haveCome.value, field.storedName())
  })

  /** Lets the user choose one of the rows, or of those that are on offer now. */
  async function choose(title: string, list: readonly Row[] = rows.value): Promise<Row | undefined> {
    const picked = await pickRows(title, [list.map(({ name }) => name)], [indexIn(list)])
    return list[picked?.[0] ?? -1]
  }

  return { text, choose }
}
