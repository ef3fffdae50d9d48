import type { Answer, SocketHandlers } from './context'
import type * as areas from './areas'
import type { Records, SeedSize, Store, StoreBase } from './store'
import type { Configuration } from './core/companySettings'

/** What an area brings to the back end. It is joined by its line in `areas/index.ts`. */
export interface Area {
  /** Its part of the store, under the name that it has declared in `Records`. */
  records?: (base: StoreBase) => Partial<Records>
  /** Plays the sample stories. The records of all areas exist by then. */
  seed?: (store: Store, size: SeedSize) => void
  /** The areas whose stories it builds on. */
  seedAfter?: (keyof typeof areas)[]
  /** Plays the past year around the stories of all areas, so that figures over time say something. */
  seedPast?: (store: Store) => void
  /** What the sample companies have set for its forms, and what they have decided. */
  configuration?: Configuration
  /** A list for each of its files. */
  handlers?: Answer[][]
  /** Does what time alone has brought due: reminders, timed releases. It runs before every answer. */
  catchUp?: (store: Store) => void
  sockets?: SocketHandlers
}
