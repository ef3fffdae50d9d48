import { seedAccounts, type AccountData } from './areas/accounts/seed'

/**
 * All records, by area, in memory. What follows from other records (let, vacant,
 * overdue, counts) is computed when it is asked for, never stored apart.
 */
export interface Store {
  /** The present moment; tests set it. */
  now: () => number
  newId: () => string
  accounts: AccountData
}

export interface StoreOptions {
  now?: () => number
}

/** The same records on every start, but for dates, which are counted from today. */
export function createStore({ now = Date.now }: StoreOptions = {}): Store {
  let counter = 0
  const store = { now, newId: () => `n${(++counter).toString().padStart(8, '0')}` } as Store
  store.accounts = seedAccounts(store)
  return store
}
