import { computed, ref, shallowReactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { isFilled } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { useScreenContext, type Place } from '@/core/navigation'
import { okReply } from '@/core/request'
import type { KeywordSearch } from '../frame/search'
import { firstChoice, idOf, labelOf, openingChoice, presetChoice, queryOf, type Presets } from './choice'
import { renewed } from './options'
import { choosePerson, openingOf, type Opening } from './records'
import type { Criteria, Filter, FilterDefinition, FilterOption, FilterOptions } from './types'
import type { Choice } from './values'

/** The live state of a list's filters. */
export interface Filters {
  /** Everything chosen, as the list's query takes it. */
  readonly query: Criteria
  /** False while what is chosen at first must still be asked for. */
  readonly isReady: boolean
  /** What stands in the search box. */
  search: KeywordSearch
  /** Chooses from outside: a status tab, a figure that was tapped. Other filters keep their choice. */
  set(criteria: Presets): void
  /** Writes what a panel of the screen's own chose, and how its tab reads. */
  write(key: string, criteria: Criteria, label: string): void
  reset(): void

  // What the bar itself works with.
  readonly definition: FilterDefinition
  choiceOf(filter: Filter): Choice
  choose(changes: readonly (readonly [Filter, Choice])[]): void
  optionsOf(list: FilterOptions | undefined): readonly FilterOption[]
  /** They didn't come; `optionsOf` asks again. */
  lacks(list: FilterOptions | undefined): boolean
  labelOf(filter: Filter): string
}

/** Asked again with whatever the user does: the app stays open for weeks. */
const today = ref(getNowDay())
for (const act of ['pointerdown', 'visibilitychange']) addEventListener(act, () => (today.value = getNowDay()), true)

/** A link narrows any list to a department: its id under the filter's key, and its name as `narrowedTo`. */
function linkedDepartment(filter: Filter, link: Place['query']): Choice | undefined {
  if (filter.type !== 'deptEmp' || !link.narrowedTo || !link[filter.key]) return undefined
  return choosePerson(filter, { id: link[filter.key]!, name: link.narrowedTo, type: 'dept' })
}

/**
 * Holds what is chosen in a list's filters. The definition may be a getter that
 * follows the screen: choices stay with their filters when it changes. `presets`
 * are criteria to open with, most often the route's query.
 */
export function useFilters(definition: MaybeRefOrGetter<FilterDefinition>, presets: Presets = {}): Filters {
  const choices = shallowRef<ReadonlyMap<string, Choice>>(new Map())
  const asked = new Set<FilterOptions>()
  const loaded = shallowReactive(new Map<FilterOptions, readonly FilterOption[]>())
  const lost = shallowReactive(new Set<FilterOptions>())
  const current = computed(() => toValue(definition))
  const all = computed(() => [...(current.value.titleArr ?? []), ...(current.value.moreTitleArr ?? [])])

  const link = useScreenContext()?.entry.query ?? {}
  const isSame = (one: Filter, other: Filter) => idOf(one) === idOf(other)
  /** All filters that write the same name. */
  const likeOf = ({ key }: Filter) => all.value.filter(one => one.key === key)
  function choiceOf(filter: Filter): Choice {
    const [first = filter] = likeOf(filter)
    const linked = isSame(first, filter) ? linkedDepartment(filter, link) : undefined
    const choice = choices.value.get(idOf(filter)) ?? linked ?? openingChoice(filter, presets)
    return choice.dated && today.value ? renewed(filter, choice) : choice
  }

  /** Of two filters that write the same name, the one that is used last empties the other. */
  function choose(changes: readonly (readonly [Filter, Choice])[]) {
    const next = new Map(choices.value)
    for (const [filter, choice] of changes) {
      const holds = ({ criteria }: Choice) => isFilled(criteria[String(filter.key)])
      for (const other of holds(choice) ? likeOf(filter) : [])
        if (!isSame(other, filter) && holds(next.get(idOf(other)) ?? choiceOf(other)))
          next.set(idOf(other), firstChoice(other))
      next.set(idOf(filter), choice)
    }
    choices.value = next
  }

  const search = ref<KeywordSearch>({
    fuzzyKeyword: String(presets.fuzzyKeyword ?? ''),
    fuzzyQueryType: Number(presets.fuzzyQueryType ?? 0),
  })
  const query = computed(() => ({ ...queryOf(all.value.map(choiceOf)), ...(current.value.search && search.value) }))

  /** Options are asked for when they are first to be seen, and again after a failure. */
  function optionsOf(list: FilterOptions | undefined): readonly FilterOption[] {
    if (typeof list !== 'function') return list ?? []
    if (!asked.has(list)) {
      asked.add(list)
      list().then(
        options => {
          loaded.set(list, options)
          lost.delete(list)
        },
        () => {
          asked.delete(list)
          lost.add(list)
        },
      )
    }
    return loaded.get(list) ?? []
  }

  function set(criteria: Presets) {
    const changes = all.value.flatMap(filter => {
      // Switches beside the options keep their place.
      const kept = filter.type === undefined ? choiceOf(filter).criteria : {}
      return presetChoice(filter, criteria) ? [[filter, presetChoice(filter, { ...kept, ...criteria })!] as const] : []
    })
    choose(changes)
  }

  const opening = shallowReactive(new Set<string>())
  async function openFilter(filter: Filter, from: Opening): Promise<void> {
    const reply = await okReply(from.ask())
    const choice = reply && from.choose(reply.data ?? [])
    if (choice && !choices.value.has(idOf(filter))) choose([[filter, choice]])
    opening.delete(idOf(filter))
  }

  for (const filter of all.value) {
    const records = presetChoice(filter, presets) ? undefined : openingOf(filter)
    if (!records) continue
    opening.add(idOf(filter))
    void openFilter(filter, records)
  }

  return {
    get query() {
      return query.value
    },
    get isReady() {
      return [...opening].every(id => choices.value.has(id))
    },
    get search() {
      return search.value
    },
    set search(next) {
      search.value = next
    },
    get definition() {
      return current.value
    },
    set,
    write(key, criteria, label) {
      const filter = all.value.find(one => one.key === key)
      if (filter) choose([[filter, { criteria, label }]])
    },
    reset: () => choose(all.value.map(filter => [filter, firstChoice(filter)] as const)),
    choiceOf,
    choose,
    optionsOf,
    lacks: list => lost.has(list ?? []),
    labelOf: filter => labelOf(filter, filter.type === undefined ? optionsOf(filter.list) : [], choiceOf(filter)),
  }
}
