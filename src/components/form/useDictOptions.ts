import { shallowRef, type Ref } from 'vue'
import { getDictOptions, type DictOption } from '@/core/dictionaryOptions'

/** A dictionary as a picker's options; empty until it has come, and when it can't be had. */
export function useDictOptions(pid: string): Readonly<Ref<DictOption[]>> {
  const options = shallowRef<DictOption[]>([])
  getDictOptions(pid).then(
    found => (options.value = found),
    () => {},
  )
  return options
}
