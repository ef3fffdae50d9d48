import { shallowReactive } from 'vue'
import { listEnableDict, type DictEntry } from '@/core/api/dictionaries'
import { dictionary } from '@/core/dictionaries'
import { okReply, type CallOptions } from '@/core/request'
import { askUntilCome } from './askUntilCome'

export type DictionaryName = keyof typeof dictionary

/** A dictionary's entries; none until they have come. */
export function useEntries(pid: string) {
  const state = shallowReactive({
    entries: [] as readonly DictEntry[],
    async load(options?: CallOptions) {
      const reply = await okReply(listEnableDict({ pid }, options))
      state.entries = reply?.data ?? state.entries
      return reply !== undefined
    },
    /** Records often hold the entry's id alone. */
    nameOf: (id: string | undefined) => state.entries.find(entry => entry.id === id)?.name,
  })
  askUntilCome(state.load)
  return state
}

export const useDictionary = (name: DictionaryName) => useEntries(dictionary[name])
