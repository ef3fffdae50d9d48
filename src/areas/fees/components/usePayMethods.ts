import { computed } from 'vue'
import { useDictionary } from '@/components/form/useDictionary'
import { systemMethods } from '../rules/payment'

/** The company's ways to pay, without those of the `dropped` tags. */
export function usePayMethods(dropped: () => readonly string[] = () => systemMethods) {
  const all = useDictionary('payMethod')
  const methods = computed(() => all.entries.filter(({ tag = '' }) => !dropped().includes(tag)))
  return { methods, load: () => all.load() }
}
