import type { Store } from './store'
import type { Person } from './areas/accounts/model'

export interface Context {
  store: Store
  /** Who asks, in which enterprise, with which marks. Open paths ("/isc/") may be called by nobody: use `visitor`. */
  me: Person
  visitor: Person | undefined
  /** The path's last part, for paths that end in a value ("/search_city/上海"). */
  tail: string
  token: string
}

// What a request carries is whatever the app sent: each handler names the fields that it reads.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Handler = (query: any, context: Context) => unknown

/**
 * Answers by path. A handler returns the reply's `data`; it refuses with `fail`.
 * A path that ends in "/" answers everything below it.
 */
export type Handlers = Record<string, Handler>

export class Refusal extends Error {
  constructor(
    readonly code: string,
    message: string,
    readonly extra: Record<string, unknown> = {},
  ) {
    super(message)
  }
}

export function fail(message: string, code: string | number = 400, extra?: Record<string, unknown>): never {
  throw new Refusal(String(code), message, extra)
}

/** One page of the records, as every list answers. */
export function page<Row>(rows: Row[], { current = 1, size = 10 }: { current?: number; size?: number }) {
  const start = (Number(current) - 1) * Number(size)
  return { records: rows.slice(start, start + Number(size)), total: rows.length, pages: Math.ceil(rows.length / Number(size)) }
}
