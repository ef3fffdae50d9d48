// Endpoints are declared with this file alone. It knows nothing of the browser, so the local back end and plain
// tests can import every area's api.
import type { CallOptions, Envelope, Page, RequestOptions } from './request/types'

export type { Envelope, Page, PageQuery } from './request/types'

export interface ById {
  id: string
}

export interface IdName {
  id: string
  name: string
}

/** A day as text, "2024-03-05". Whatever form of date stands in such a field, it travels as this one. */
export type Day = string

/** A moment in milliseconds. Whatever form of date stands in such a field, it travels as this one. */
export type Stamp = number

/** A request that the app can make and the local back end can answer. */
export interface Endpoint<Query, Reply> {
  (query: Query, options?: CallOptions): Promise<Envelope<Reply>>
  /** As declared: see `parsePath`. */
  readonly path: string
  readonly isChange: boolean
}

/** What the gateway really sends: any field may be missing. */
export type Sent<Reply> = { [Name in keyof Reply]?: Reply[Name] | null }

export interface EndpointOptions<Reply = unknown, Query = never> extends CallOptions {
  /** Fields that go with every call, unless the query has them itself. */
  always?: object
  /**
   * For a gateway that sends other names than the app holds:
   * `(sent: Sent<Visit> & { remark?: string }) => ({ ...sent, note: sent.remark ?? sent.note })`. The local back end goes on
   * with the app's own. Missing lists, texts and flags need no word here, since every reply is completed by its type.
   */
  read?: (sent: Sent<Reply>) => Sent<Reply>
  /** For a gateway that reads other names: `query => ({ ...query, remark: query.note })`. */
  write?: (query: Query) => object
}

/** For `read`: the same for every record of a page. `Other` are the gateway's own names in it. */
export const eachRecord =
  <Row, Other = unknown>(read: (row: Sent<Row> & Partial<Other>) => Sent<Row>) =>
  (page: Sent<Page<Row>>): Sent<Page<Row>> => ({
    ...page,
    records: page.records?.map(read as (row: Sent<Row>) => Sent<Row>) as Row[],
  })

/** For `read`: the list whose records have the field, since gateways call such lists by different names. */
export const listWith = <Row>(record: object, field: keyof Row): Row[] | undefined =>
  Object.values(record).find(
    value => Array.isArray(value) && value.some((entry: Partial<Row> | null) => entry?.[field] !== undefined),
  ) as Row[] | undefined

type Send = (request: RequestOptions) => Promise<Envelope>

let send: Send = ({ url }) => Promise.reject(new Error(`Nothing is connected that could ask for ${url}`))

/** Names what carries the requests: the client in the app, a stand-in in a test. */
export function connectEndpoints(carrier: Send): void {
  send = carrier
}

/** Lets `follow` see each request on its way. */
export function followRequests(follow: (send: Send) => Send): void {
  send = follow(send)
}

/**
 * A path may name fields of the query that travel in the address: "/region/search_city/:text" ends in the value of
 * `text`, and "/house_whole/view?houseId" is followed by that field (several are joined with "&").
 */
export function parsePath(path: string): { base: string; tailField?: string; addressFields: string[] } {
  const [address = '', fields] = path.split('?')
  const [base = '', tailField] = address.split(':')
  return { base, tailField, addressFields: fields?.split('&') ?? [] }
}

function toRequest(path: string, query: unknown, always: object | undefined): { url: string; data: unknown } {
  const { base, tailField, addressFields } = parsePath(path)
  if (Array.isArray(query)) return { url: base, data: query }
  const fields = new Map(Object.entries({ ...always, ...(query as object | undefined) }))
  const take = (name: string) => {
    const value = fields.get(name) as string | number | undefined
    fields.delete(name)
    return encodeURIComponent(value ?? '')
  }
  const tail = tailField ? take(tailField) : ''
  const search = addressFields.filter(name => fields.get(name) !== undefined).map(name => `${name}=${take(name)}`)
  return {
    url: base + tail + (search.length ? `?${search.join('&')}` : ''),
    data: fields.size ? Object.fromEntries(fields) : undefined,
  }
}

function declare<Query, Reply>(
  method: 'get' | 'post',
  path: string,
  { always, ...usual }: EndpointOptions<Reply, Query>,
) {
  const { base } = parsePath(path)
  const call = (query: Query, options?: CallOptions) =>
    send({ method, path: base, ...toRequest(path, query, always), ...usual, ...options }) as Promise<Envelope<Reply>>
  return Object.assign(call, { path, isChange: usual.change === true })
}

// The annotations let the build drop the endpoints that a part of the app doesn't call.

/** Reads with POST, as most endpoints do. */
/* @__NO_SIDE_EFFECTS__ */
export function post<Query = void, Reply = void>(
  path: string,
  options: EndpointOptions<Reply, Query> = {},
): Endpoint<Query, Reply> {
  return declare('post', path, options)
}

/** Reads with GET. The few that change something say `{ change: true }`. */
/* @__NO_SIDE_EFFECTS__ */
export function get<Query = void, Reply = void>(
  path: string,
  options: EndpointOptions<Reply, Query> = {},
): Endpoint<Query, Reply> {
  return declare('get', path, options)
}

/** Changes something, with POST: see `CallOptions.change`. */
/* @__NO_SIDE_EFFECTS__ */
export function change<Query = void, Reply = void>(
  path: string,
  options: EndpointOptions<Reply, Query> = {},
): Endpoint<Query, Reply> {
  return declare('post', path, { change: true, ...options })
}
