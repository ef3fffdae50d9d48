import { LockType } from '@/areas/houses/codes'
import { formatDay } from '@/core/date'
import { today } from '../../clock'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import type { Lock, Room } from './model'

export const lockReasons = dictionaryEntries('lockReason')

/** The lock in force now. */
export function lockOf(store: Store, { lock }: Room): Lock | undefined {
  if (!lock?.begin || !lock.end) return lock
  const day = today(store)
  return lock.begin <= day && day <= lock.end ? lock : undefined
}

/** The lock that is set to begin on a later day. */
export const plannedLockOf = (store: Store, { lock }: Room): Lock | undefined =>
  lock?.begin && lock.begin > today(store) ? lock : undefined

export function lockedTypeOf(store: Store, room: Room): LockType {
  if (lockOf(store, room)) return LockType.openEnded
  return plannedLockOf(store, room) ? LockType.period : LockType.unlocked
}

/** A lock as the log of its room tells of it. */
export function lockText({ reasonId, comment, begin, end }: Lock): string {
  const reason = lockReasons.find(({ id }) => id === reasonId)?.name ?? ''
  const period = begin && end ? `${formatDay(begin)}-${formatDay(end)}` : ''
  return [`锁定房源（${reason}）`, comment, period].filter(Boolean).join(' ')
}
