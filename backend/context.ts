import type { WebSocket } from 'ws'
import type { Endpoint } from '@/core/endpoint'
import type { Person } from './areas/accounts/model'
import type { Store } from './store'

export interface Context {
  store: Store
  /** Who asks, in which enterprise, with which marks. Whoever isn't signed in is refused here. */
  me: Person
  /** The same for open paths ("/isc/"), which anybody may call. */
  visitor: Person | undefined
}

export interface Answer {
  path: string
  /** It may write: whatever it wrote is taken back when it refuses or breaks. */
  isChange: boolean
  handler: (query: never, context: Context) => unknown
}

/** Answers an endpoint of the app. The handler returns the reply's `data` or a file, and refuses with `fail`. */
export function answer<Query, Reply>(
  { path, isChange }: Endpoint<Query, Reply>,
  handler: NoInfer<(query: Query, context: Context) => Reply | FileReply>,
): Answer {
  return { path, isChange, handler }
}

/** Answers an address that is opened, not called by the app: a file, or a page for somebody outside. */
export function answerLink<Query>(
  path: string,
  handler: (query: Query, context: Context) => unknown,
  { isChange = true } = {},
): Answer {
  return { path, isChange, handler }
}

/** Open connections by path. A path that ends in "/" takes everything below it, and `tail` is what follows. */
export type SocketHandlers = Record<string, (socket: WebSocket, context: { store: Store; tail: string }) => void>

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
