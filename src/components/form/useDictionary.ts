import { shallowReactive } from 'vue'
import { listEnableDict, type DictEntry } from '@/core/api/dictionaries'
import { dictionary } from '@/core/dictionaries'
import { okReply } from '@/core/request'

export type DictionaryName = keyof typeof dictionary

/** A dictionary's entries; none until they have come. */
export function useDictionary(name: DictionaryName) {
  const state = shallowReactive({
    entries: [] as readonly DictEntry[],
    async load() {
      state.entries = (await okReply(listEnableDict({ pid: dictionary[name] })))?.data ?? state.entries
    },
    /** Records often hold the entry's id alone. */
    nameOf: (id: string | undefined) => state.entries.find(entry => entry.id === id)?.name,
  })
  void state.load()
  return state
}
