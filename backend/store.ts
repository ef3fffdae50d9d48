import { seedAccounts, type AccountData } from './areas/accounts/seed'
import { createBusinessData, type BusinessData } from './areas/business/model'
import { seedBusiness, type SeedSize } from './areas/business/seed/seed'
import { seedCommon, type CommonData } from './core/seed'
import { createHouseData, type HouseData } from './areas/houses/model'
import { Faults } from './faults'

/** What leaves the house: an SMS, or a question to somebody who doesn't use the app. */
export interface OutgoingMessage {
  to?: string
  text: string
  /** Opening this path says yes; with "?refuse=1" it says no. */
  decision?: string
}

/**
 * All records, by area, in memory. What follows from other records (let, vacant,
 * overdue, counts) is computed when it is asked for, never stored apart.
 */
export interface Store {
  /** The present moment; tests bring a clock of their own. */
  now: () => number
  newId: () => string
  outbox: OutgoingMessage[]
  send: (message: OutgoingMessage) => void
  faults: Faults
  accounts: AccountData
  common: CommonData
  houses: HouseData
  business: BusinessData
}

export interface StoreOptions {
  now?: () => number
  /** Hears of every message that is sent. */
  onSend?: (message: OutgoingMessage) => void
  size?: SeedSize
}

/** The same records on every start, but for dates, which are counted from today. */
export function createStore({ now = Date.now, onSend, size = 'usual' }: StoreOptions = {}): Store {
  let counter = 0
  const newId = () => `n${(++counter).toString().padStart(8, '0')}`
  const outbox: OutgoingMessage[] = []
  const send = (message: OutgoingMessage) => {
    outbox.push(message)
    onSend?.(message)
  }
  const base = { now, newId }
  const accounts = seedAccounts(base)
  const common = seedCommon(
    base,
    accounts.employees.map(({ empId }) => empId),
  )
  const store = {
    ...base,
    outbox,
    send,
    faults: new Faults(),
    accounts,
    common,
    houses: createHouseData(),
    business: createBusinessData(),
  }
  seedBusiness(store, size)
  return store
}
