import type { WebSocket } from 'ws'
import type { Endpoint } from '../src/core/endpoint'
import type { Person } from './areas/accounts/model'
import type { Store } from './store'

export interface Context {
  store: Store
  /** Who asks, in which enterprise, with which marks. Whoever isn't signed in is refused here. */
  me: Person
  /** The same for open paths ("/isc/"), which anybody may call. */
  visitor: Person | undefined
  /** What follows the handler's path, for paths that end in a value ("/search_city/上海"). */
  tail: string
}

/** What a request carries is whatever the app sent: each handler declares the fields that it reads. */
export type Handler = (query: never, context: Context) => unknown

/**
 * Answers by path. A handler returns the reply's `data`, or a `FileReply`; it refuses with `fail`.
 * A path that ends in "/" answers everything below it.
 */
export type Handlers = Record<string, Handler>

export interface Answer {
  path: string
  handler: Handler
}

/** Answers an endpoint of the app. The handler returns the reply's `data` or a file, and refuses with `fail`. */
export function answer<Query, Reply>(
  { path }: Endpoint<Query, Reply>,
  handler: NoInfer<(query: Query, context: Context) => Reply | FileReply>,
): Answer {
  return { path, handler }
}

/** Answers an address that is opened, not called by the app: a file, or a page for somebody outside. */
export function answerLink<Query>(path: string, handler: (query: Query, context: Context) => unknown): Answer {
  return { path, handler }
}

/** Open connections by path, with the same rule for paths that end in "/". */
export type SocketHandlers = Record<string, (socket: WebSocket, context: Pick<Context, 'store' | 'tail'>) => void>

/** Answers with the file itself in place of the usual envelope. */
export class FileReply {
  constructor(
    readonly bytes: Buffer,
    readonly contentType: string,
    readonly status = 200,
  ) {}
}

export class Refusal extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message)
  }
}

export function fail(message: string, code: string | number = 400): never {
  throw new Refusal(String(code), message)
}

/** The record, as long as it belongs to the company of the person who asks. */
export function ownRecord<Row extends { tenantId: string }>(
  { me }: Context,
  row: Row | undefined,
  missing: string,
): Row {
  return row?.tenantId === me.enterprise.tenantId ? row : fail(missing, 404)
}

/** The handler of the path itself, or of a parent that answers everything below it. */
export function findByPath<Value>(
  table: Record<string, Value>,
  path: string,
): { value: Value; tail: string } | undefined {
  const parent = path.slice(0, path.lastIndexOf('/') + 1)
  const key = [path, parent].find(candidate => Object.hasOwn(table, candidate))
  return key === undefined ? undefined : { value: table[key]!, tail: decodeURIComponent(path.slice(key.length)) }
}
