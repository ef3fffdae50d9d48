import type { Group, Picked } from './types'

/** Ids stay in the order in which they were chosen. */
export const toggleId = <Id>(ids: readonly Id[], id: Id): Id[] =>
  ids.includes(id) ? ids.filter(one => one !== id) : [...ids, id]

export type CheckState = 'none' | 'some' | 'all'

export function groupState(group: Group, ids: readonly string[]): CheckState {
  const count = group.childList.filter(item => ids.includes(item.id)).length
  if (count === 0) return 'none'
  return count === group.childList.length ? 'all' : 'some'
}

/** A group that is not chosen whole becomes so. */
export function toggleGroup(group: Group, ids: readonly string[]): string[] {
  const own = group.childList.map(item => item.id)
  if (groupState(group, ids) === 'all') return ids.filter(id => !own.includes(id))
  return [...ids, ...own.filter(id => !ids.includes(id))]
}

/** A group whose name matches brings all that it holds. */
export function findItems<Item extends Picked>(groups: readonly Group<Item>[], text: string): Item[] {
  return groups.flatMap(group =>
    group.name.includes(text) ? group.childList : group.childList.filter(item => item.name.includes(text)),
  )
}
