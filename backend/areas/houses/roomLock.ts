import { today } from '../../clock'
import type { Store } from '../../store'
import type { Lock, Room } from './model'

/** The lock in force now. */
export function lockOf(store: Store, { lock }: Room): Lock | undefined {
  if (!lock?.begin || !lock.end) return lock
  const day = today(store)
  return lock.begin <= day && day <= lock.end ? lock : undefined
}
