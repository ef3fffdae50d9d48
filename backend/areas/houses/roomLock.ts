import { today } from '../../clock'
import type { Store } from '../../store'
import type { Lock, Room } from './model'

/** The lock in force now. */
export function lockOf(store: Store, { lock }: Room): Lock | undefined {
  if (!lock?.begin || !lock.end) return lock
  const day = today(store)
  return lock.begin <= day && day <= lock.end ? lock : undefined
}

/** The lock that is set to begin on a later day. */
export const plannedLockOf = (store: Store, { lock }: Room): Lock | undefined =>
  lock?.begin && lock.begin > today(store) ? lock : undefined
