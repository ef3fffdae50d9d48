/*
 * Answers undefined for any store and token, reading neither.
 */
import type { Store } from '../../store'
import type { Person } from './model'

export function findPerson(_store: Store, _token: string): Person | undefined {
  return undefined
}
