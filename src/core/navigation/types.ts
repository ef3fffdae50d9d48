import type { Route } from './declarations'

export type QueryValue = string | number | boolean | null | undefined
export type Query = Record<string, QueryValue>
/** What a screen receives: always text, decoded once. */
export type ScreenQuery = Record<string, string | undefined>

/** A screen with its query, ready to be opened; `placeAt` makes one. */
export interface Place {
  route: Route
  query: Record<string, string>
}

/** One screen of the stack. Plain data only: it is also what the browser's history remembers. */
export interface StackEntry extends Place {
  id: string
  /** Detail screens that this one replaced, walked back one by one. */
  trail?: Place[]
}
