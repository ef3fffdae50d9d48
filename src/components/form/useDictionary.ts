import { shallowReactive } from 'vue'
import { listEnableDict, type DictEntry } from '@/core/api/dictionaries'
import { dictionary } from '@/core/dictionaries'
import type { IdName } from '@/core/endpoint'
import { okReply, type CallOptions } from '@/core/request'
import { askUntilCome } from './askUntilCome'

export type DictionaryName = keyof typeof dictionary

/** A dictionary's entries; none until they have come. */
export function useEntries(pid: string) {
  const ask = (options?: CallOptions) => listEnableDict({ pid }, options)
  const take = (reply?: { data?: DictEntry[] }) => void (state.entries = reply?.data ?? state.entries)
  const state = shallowReactive({
    entries: [] as readonly DictEntry[],
    /** Asks aloud: a field that has nothing to offer was tapped. */
    load: async () => take(await okReply(ask())),
    /** Records often hold the entry's id alone. */
    nameOf: (id: string | undefined) => state.entries.find(entry => entry.id === id)?.name,
  })
  askUntilCome(ask, take)
  return state
}

/** What a record holds can be seen and taken off in its form, though the company doesn't offer it, or not any more. */
export const withStored = (offered: readonly IdName[], stored: readonly IdName[] = []): IdName[] => [
  ...offered,
  ...stored.filter(({ id }) => !offered.some(entry => entry.id === id)),
]
/** For records that hold the names alone. */
export const byName = (names: readonly string[] = []): IdName[] => names.map(name => ({ id: name, name }))

export const useDictionary = (name: DictionaryName) => useEntries(dictionary[name])
