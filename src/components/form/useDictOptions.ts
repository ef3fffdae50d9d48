import { computed, type ComputedRef } from 'vue'
import type { DictOption } from '@/core/dictionaryOptions'
import { useEntries } from './useDictionary'

/** A dictionary as a picker's options; none until they have come. */
export function useDictOptions(pid: string): ComputedRef<DictOption[]> {
  const list = useEntries(pid)
  return computed(() => list.entries.map(({ id, name }) => ({ label: name, value: id })))
}
