import { parseJson } from '../text'
import { deepTrim, requestKey, saveKey } from './body'
import { createReplyCache } from './cache'
import type { BodyCipher } from './cipher'
import { createDoubts, type Notes } from './doubts'
import { isOk, isServiceFailure, UnknownOutcome, type Envelope, type HttpReply, type RequestOptions } from './types'
import type { WireReader } from './wire'

export interface ClientParts {
  baseUrl: string
  send(request: { url: string; method: string; headers: Record<string, string>; body?: string }): Promise<HttpReply>
  /** Loaded once, when the gateway enciphers. */
  cipher?: () => BodyCipher | undefined | Promise<BodyCipher | undefined>
  /** Knows the requests and replies of all endpoints. */
  wire?: () => WireReader | Promise<WireReader>
  session: {
    /** Changes with every sign-in and sign-out, not when a token is renewed. */
    number(): number
    /** Who works for whom; stays the same when somebody signs in again. */
    person(): string
    token(): string
    renew(token: string): void
    expired(): void
    endedByBackEnd(message: string): void
  }
  maintenance(date: string, time: string): void
  toast(text: string): void
  isOffline(): boolean
  /** Names the screen that the user is on, or the one so many `below` it. */
  screen(below?: number): string | undefined
  /** The same screen's address. */
  place(below?: number): string
  /** Names all screens that are open. */
  open(): string[]
  /** Tells the user that the try of that time may have gone through; true when they want to send it all the same. */
  mayRepeat(sentAt: number): Promise<boolean>
  /** What the device remembers of changes without a reply. */
  notes: Notes
  /** A change got no reply, so what the screens show may be out of date. */
  replyLost(): void
  /** A change was refused, perhaps because somebody else was quicker. */
  refused(): void
}

const REAL_NAME_MISMATCH = 511
/** The user has chosen not to send a change again whose first try may have gone through. */
export const NOT_REPEATED = { code: 'notRepeated', msg: '未再次提交，请先核对记录' }
/** The session has ended, or the service is being maintained: another screen has taken the place of those that waited. */
const ENDED = [401, 113, 10000]
const LOST = '网络错误'
/** Nobody has answered, or not in time, or too many were asking: the next try may go well. */
const PASSING = [408, 429, 502, 503, 504]
/** The gateway doesn't know the request, or turns it away: it would do so again. `cause`: what a request rejected with. */
export function isTurnedAway(cause: unknown): boolean {
  const { status = 0 } = (cause ?? {}) as Partial<HttpReply>
  return status >= 400 && !PASSING.includes(status)
}
const failures = new WeakSet<object>()
const never = new Promise<never>(() => {})
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

/** Whether a request rejected with this, and so the user knows of it. */
export const isRequestFailure = (error: unknown): boolean => failures.has(error as object)

const textOf = ({ msg }: Envelope, { change }: RequestOptions): string =>
  msg || `${change ? '操作' : '加载'}失败，请稍后再试`

/** A change that must not be made twice. */
const isRisky = ({ change, repeatable }: RequestOptions): boolean => change === true && !repeatable

function asFailure(error: unknown): unknown {
  if (typeof error === 'object' && error) failures.add(error)
  return error
}

/**
 * The one road to the back end. A call resolves with the reply's envelope; it
 * rejects when the connection or the service failed, and never settles when the
 * session ended, because the screens that waited are gone by then.
 *
 * A change without a reply rejects with `UnknownOutcome`, and isn't sent again until the user has agreed to it.
 */
export function createClient(parts: ClientParts) {
  const cache = createReplyCache()
  const doubts = createDoubts(parts.notes)
  let changes = 0

  async function request<Data>(options: RequestOptions): Promise<Envelope<Data>> {
    const data = options.method === 'post' ? deepTrim(options.data) : options.data
    const key = requestKey(options.method, options.url, data)
    const session = parts.session.number()
    const sharedKey = `${session}|${key}`
    const joined = options.fresh ? undefined : cache.join(sharedKey)
    if (joined) return told(joined as Promise<Envelope<Data>>, options)
    const shared = options.fresh ? undefined : cache.begin(sharedKey, options.change)

    const risky = isRisky(options)
    const screen = parts.screen()
    const below = options.extends ? 1 : 0
    const attempt = {
      person: parts.session.person(),
      url: options.extends ?? options.url,
      key: saveKey(options.url, data),
      form: parts.screen(below),
      place: parts.place(below),
      sentAt: Date.now(),
    }
    const earlier = risky && doubts.find(attempt)
    if (earlier && !(await parts.mayRepeat(earlier.sentAt))) {
      parts.toast(NOT_REPEATED.msg)
      shared?.succeed(NOT_REPEATED, false)
      return { ...NOT_REPEATED }
    }

    if (risky) doubts.begin(attempt)
    const wasOffline = parts.isOffline()
    const wasSignedIn = !!parts.session.token()
    let reply: HttpReply | undefined
    let envelope: Envelope<Data>
    try {
      const token = () => parts.session.token()
      reply = await (options.carry?.(parts.baseUrl + options.url, token) ?? send(options, data, token()))
      // Some gateways turn away an expired token before any handler has seen it.
      if (reply.status === 401 && wasSignedIn) envelope = { code: 401 }
      else if (reply.status === 200) envelope = await open<Data>(reply, options)
      else throw reply
    } catch (cause) {
      // The user hears of a lost connection. Whoever connects a gateway has to know better.
      if (reply?.status === 200) console.error(`${options.url} answered (HTTP 200), but can't be read:`, cause)
      // Without a connection nothing left the phone, and a status below 500 comes before any handler.
      const neverArrived = reply ? reply.status > 200 && reply.status < 500 : wasOffline
      const error = risky && !neverArrived ? new UnknownOutcome('No reply came', { cause }) : cause
      const isUnknown = error instanceof UnknownOutcome
      if (options.change) {
        cache.dropReads()
        doubts.end(attempt, isUnknown ? 'unknown' : 'notMade')
      }
      if (isUnknown) {
        changes++
        parts.replyLost()
      }
      if (!options.carry) {
        tellOfLoss(error, options)
        if (options.silent && !isUnknown && isTurnedAway(reply)) {
          shared?.succeed({ msg: LOST }, false)
          return { msg: LOST }
        }
      }
      shared?.fail(error)
      throw asFailure(error)
    }

    const ok = isOk(envelope)
    // A change may have been made whatever the reply says, so older answers go in any case.
    if (options.change) {
      cache.dropReads()
      const isLeft = parts.screen() !== screen
      doubts.end(attempt, ok ? 'made' : 'notMade', isLeft ? parts.open().filter(id => id !== screen) : [])
    }
    if (risky && ok) changes++
    const renewed = reply.header('nt')
    if (renewed && session === parts.session.number()) parts.session.renew(renewed)
    shared?.succeed(envelope, ok)

    return follow(envelope, options, session)
  }

  function tellOfLoss(error: unknown, { silent }: RequestOptions) {
    if (silent !== 'wholly') parts.toast(error instanceof UnknownOutcome ? error.msg : LOST)
  }

  /** Whoever was asking already may have done so in silence. */
  async function told<Data>(joined: Promise<Envelope<Data>>, options: RequestOptions): Promise<Envelope<Data>> {
    const reply = await joined.catch((error: unknown) => {
      tellOfLoss(error, options)
      throw error
    })
    if (ENDED.includes(Number(reply.code))) return never
    if (!options.silent && !isOk(reply)) parts.toast(textOf(reply, options))
    return reply
  }

  /** What a reply's code asks for: a new sign-in, patience, a word to the user, or nothing. */
  async function follow<Data>(
    envelope: Envelope<Data>,
    options: RequestOptions,
    session: number,
  ): Promise<Envelope<Data>> {
    const code = Number(envelope.code)
    if (code === 200) return envelope
    if (code === 401 || code === 113) {
      // Somebody may have signed in anew meanwhile.
      if (session !== parts.session.number()) return never
      if (code === 401) parts.session.expired()
      else parts.session.endedByBackEnd(envelope.msg ?? '')
      return never
    }
    if (code === 10000) {
      const { y = '', h = '' } = envelope as { y?: string; h?: string }
      if (!options.url.includes('isNotJump')) parts.maintenance(y, h)
      return never
    }
    const refusal = code === REAL_NAME_MISMATCH ? { msg: '实名认证信息不匹配' } : envelope
    if (options.silent) return refusal
    if (isRisky(options)) parts.refused()
    await pause(100)
    parts.toast(textOf(refusal, options))
    if (isServiceFailure(envelope)) throw asFailure(envelope)
    return refusal
  }

  async function send(options: RequestOptions, data: unknown, token: string): Promise<HttpReply> {
    // Waits only for what isn't there yet: what a screen asks for at its start leaves before the screen is drawn.
    const cipher = parts.cipher && (await parts.cipher())
    const headers: Record<string, string> = { Authorization: token ? `Bearer ${token}` : '' }
    const wire = options.path ? parts.wire?.() : undefined
    const reader = wire instanceof Promise ? await wire : wire
    const written = reader ? reader.writeQuery(options.path!, data) : data
    const sent = options.write ? options.write(written as never) : written
    let body = Array.isArray(sent) ? sent : { ...(sent as object | undefined) }
    const isPost = options.method === 'post'
    if (!Array.isArray(body) && (isPost || data)) body = { ...body, t: Date.now() }
    if (cipher) {
      headers['en-ch'] = cipher.tag
      if (isPost || data) body = { data: cipher.encrypt(JSON.stringify(body)) }
    }
    if (isPost) {
      headers['Content-Type'] = 'application/json'
      return parts.send({ url: parts.baseUrl + options.url, method: 'POST', headers, body: JSON.stringify(body) })
    }
    const query = new URLSearchParams(
      Object.entries(body).map(([name, value]) => [name, String(value ?? '')]),
    ).toString()
    const joint = options.url.includes('?') ? '&' : '?'
    return parts.send({ url: parts.baseUrl + options.url + (query ? joint + query : ''), method: 'GET', headers })
  }

  async function open<Data>(reply: HttpReply, { path, read }: RequestOptions): Promise<Envelope<Data>> {
    let text = reply.text
    if (reply.header('encrypt') === '1') {
      const cipher = await parts.cipher?.()
      if (!cipher) throw new Error('The reply is enciphered, but this build has no key')
      text = cipher.openReply(text)
    }
    const envelope = parseJson(text) as Envelope<Data> | null
    if (!envelope) throw new Error('The reply is empty')
    const reader = path && Number(envelope.code) === 200 ? await parts.wire?.() : undefined
    // A refusal may say null where a list would have been.
    const data = reader ? (reader.readReply(path!, envelope.data, read) as Data) : (envelope.data ?? undefined)
    return { ...envelope, data }
  }

  return {
    request,
    forgetReplies: cache.clear,
    /** How many changes the back end has made, or may have made, since the app began. */
    changeCount: () => changes,
    /** Whether a change is on its way of which the user still has to hear. */
    isChanging: doubts.isUnderWay,
    /** Whether the screen that the user is on has sent a change of which nobody knows whether it was made. */
    isInDoubt: () => doubts.isIn(parts.screen()),
  }
}
