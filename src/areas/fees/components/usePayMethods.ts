import { computed, shallowRef } from 'vue'
import { listEnableDict, type DictEntry } from '@/core/api/dictionaries'
import { dictionary } from '@/core/dictionaries'
import { okReply } from '@/core/request'
import { systemMethods } from '../rules/payment'

/** The company's ways to pay, without those of the `dropped` tags. */
export function usePayMethods(dropped: () => readonly string[] = () => systemMethods) {
  const all = shallowRef<DictEntry[]>([])

  async function load() {
    all.value = (await okReply(listEnableDict({ pid: dictionary.payMethod })))?.data ?? all.value
  }

  void load()
  return { methods: computed(() => all.value.filter(({ tag = '' }) => !dropped().includes(tag))), load }
}
