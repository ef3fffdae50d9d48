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

/** A lock for a period counts until its last day, and before it has begun. */
export function lockedTypeOf(store: Store, { lock }: Room): LockType {
  if (!lock) return LockType.unlocked
  if (!lock.begin || !lock.end) return LockType.openEnded
  return lock.end < today(store) ? LockType.unlocked : LockType.period
}

/** Whether the lock keeps the room from somebody who wants it for these days. */
export const isLockedDuring = ({ lock }: Room, { begin, end = Infinity }: { begin: number; end?: number }): boolean =>
  !!lock && (!lock.begin || !lock.end || (lock.begin <= end && begin <= lock.end))

/** A lock as the log of its room tells of it. */
export function lockText({ reasonId, comment, begin, end }: Lock): string {
  const reason = lockReasons.find(({ id }) => id === reasonId)?.name ?? ''
  const period = begin && end ? `${formatDay(begin)}-${formatDay(end)}` : ''
  return [`锁定房源（${reason}）`, comment, period].filter(Boolean).join(' ')
}
