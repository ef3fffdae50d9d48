/** Every reply of the back end. */
export interface Envelope<Data = unknown> {
  code?: string | number
  msg?: string
  data?: Data
}

export interface Page<Row> {
  records: Row[]
  total: number
  pages: number
}

export interface PageQuery {
  current: number
  size: number
}

export interface CallOptions {
  /**
   * The caller tells the user itself: no toast, and failures come back as ordinary replies, also those of a gateway that
   * doesn't know the request or turns it away. Of a lost connection the user hears all the same, unless it is `wholly`
   * silent: for what asks again and again.
   */
  silent?: boolean | 'wholly'
  /** The request changes something: a finished answer is never used twice, and what was read before is read anew. */
  change?: boolean
  /**
   * The change does no harm when it is made twice (marking as read, saving a preference), or the caller has just
   * learnt that it wasn't made. It is sent again after a lost reply without asking the user.
   */
  repeatable?: boolean
  /**
   * The path of the change that does the same but for a part, which this one asks for on a screen over the form. Whoever
   * got no reply to one of them is asked before the other goes out.
   */
  extends?: string
  /** The request asks for news: it always goes out by itself. */
  fresh?: boolean
}

export interface RequestOptions extends CallOptions {
  url: string
  /** Of the endpoint, whose types say what the request and its reply hold. */
  path?: string
  /** See `EndpointOptions.read`. */
  read?: (sent: never) => unknown
  /** See `EndpointOptions.write`. */
  write?: (query: never) => unknown
  method: 'get' | 'post'
  data?: unknown
  /** For what doesn't travel as JSON: sends the request in the client's place, with the token of that moment. */
  carry?: (url: string, token: () => string) => Promise<HttpReply>
}

export interface HttpReply {
  status: number
  header(name: string): string | null
  text: string
}

/** A change was sent and no reply came: it may or may not have been made. */
export class UnknownOutcome extends Error {
  readonly msg = '网络错误，未能确认是否已提交'
}

/** How a change ended. */
export type Outcome<Data> =
  { kind: 'done'; data?: Data } | { kind: 'refused'; code?: string | number; msg?: string } | { kind: 'unknown' }

/** The service broke down, as opposed to refusing. */
export const isServiceFailure = (reply: Envelope): boolean => [-1, 500, 111].includes(Number(reply.code))

export const isOk = (reply: Envelope | undefined): boolean => Number(reply?.code) === 200
