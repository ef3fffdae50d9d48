import type { Area } from './area'
import * as areas from './areas'
import { Faults } from './faults'
import type { Configuration } from './core/companySettings'

/** An outgoing message: an SMS, or a question to somebody who doesn't use the app. */
export interface OutgoingMessage {
  to?: string
  text: string
  /** Opening this path says yes; with "?refuse=1" it says no. */
  decision?: string
}

export type SeedSize = 'usual' | 'large'

/**
 * All records, by area, in memory. What follows from other records (let, vacant,
 * overdue, counts) is computed when it is asked for, never stored apart.
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- each area declares its own part
export interface Records {}

export interface Store extends StoreBase, Records {}

export interface StoreBase {
  /** The present moment; tests bring a clock of their own. */
  now: () => number
  newId: () => string
  /** Where the server listens, for links that are opened outside the app. */
  origin: string
  outbox: OutgoingMessage[]
  send: (message: OutgoingMessage) => void
  faults: Faults
  /** Read through `core/companySettings.ts`; the later ones lie over the earlier. */
  configurations: Configuration[]
}

export interface StoreOptions {
  now?: () => number
  /** Called for every message that is sent. */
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
    // A change that is refused later takes its messages back.
    if (onSend) queueMicrotask(() => outbox.includes(message) && onSend(message))
  }
  const configurations = Object.values(areas).flatMap(area => area.configuration ?? [])
  const base: StoreBase = { now, newId, origin: '', outbox, send, configurations, faults: new Faults() }
  const store = Object.assign({}, base, ...Object.values(areas).map(area => area.records?.(base))) as Store
  for (const area of inSeedingOrder()) area.seed?.(store, size)
  for (const area of inSeedingOrder()) area.seedPast?.(store)
  return store
}

/** Every area after those that it builds on. */
function inSeedingOrder(): Set<Area> {
  const ordered = new Set<Area>()
  const add = (name: keyof typeof areas, waiting: string[]) => {
    if (waiting.includes(name)) throw new Error(`Seeds wait for each other: ${[...waiting, name].join(' → ')}`)
    const area = areas[name]
    if (ordered.has(area)) return
    for (const earlier of area.seedAfter ?? []) add(earlier, [...waiting, name])
    ordered.add(area)
  }
  for (const name of (Object.keys(areas) as (keyof typeof areas)[]).sort()) add(name, [])
  return ordered
}
