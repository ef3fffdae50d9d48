import { formatMoment } from '@/core/date'
import { connectEndpoints } from '@/core/endpoint'
import {
  formatPath,
  GIVEN_UP,
  leaveDecided,
  LOGIN,
  mayChange,
  noteAsker,
  relaunch,
  screens,
  showAgain,
  showRecordAgain,
} from '@/core/navigation'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import { endLoadings, question, toast } from '@/core/feedback'
import { deviceStorage } from '@/core/storage'
import { fetchWithin, plainWay } from '@/platform/network'
import { createClient, isTurnedAway, NOT_REPEATED } from './client'
import { isOk, isServiceFailure, UnknownOutcome, type Envelope, type Outcome, type RequestOptions } from './types'

export { isRequestFailure } from './client'
export { isOk, isServiceFailure } from './types'
export type { CallOptions, Envelope, HttpReply, Outcome, Page, PageQuery } from './types'

export const TIMEOUT = 30_000

/** Loads once, and is at hand from then on; what couldn't be loaded is tried again with the next request. */
function once<Part>(load: () => Promise<Part>): () => Part | Promise<Part> {
  let part: Part | Promise<Part> | undefined
  return () =>
    (part ??= load().then(
      loaded => (part = loaded),
      (error: unknown) => {
        part = undefined
        throw error
      },
    ))
}

/** Nothing that waits on the screens before will get its answer. */
const leaveFor: typeof relaunch = (route, ...rest) => {
  endLoadings()
  relaunch(route, ...rest)
}

const client = createClient({
  baseUrl: buildSettings.gatewayBaseUrl,
  async send({ url, ...request }) {
    const response = await fetchWithin(TIMEOUT, buildSettings.bodyCipher ? plainWay(url) : url, request)
    return { status: response.status, header: name => response.headers.get(name), text: await response.text() }
  },
  wire: once(async () => (await import('./wireReader')).wireReader),
  cipher: buildSettings.bodyCipher
    ? once(async () => (await import('./cipher')).createBodyCipher(buildSettings.bodyCipher))
    : undefined,
  session: {
    number: session.number,
    person: session.owner,
    token: () => session.token.value,
    renew: session.renew,
    expired() {
      if (session.token.value) toast('登录超时')
      session.end()
      leaveFor(LOGIN)
    },
    endedByBackEnd(message) {
      session.end()
      leaveFor(LOGIN, { tipsType: message })
    },
  },
  maintenance: (y, h) => leaveFor('pages/login/maintain', {}, { y, h }),
  toast,
  isOffline: () => !navigator.onLine,
  screen: (below = 0) => screens.at(-1 - below)?.id,
  place(below = 0) {
    const entry = screens.at(-1 - below)
    return entry ? formatPath(entry) : ''
  },
  open: () => screens.map(({ id }) => id),
  mayRepeat: sentAt =>
    question({
      title: '上次提交可能已经成功',
      text: `${formatMoment(sentAt)}提交后没有收到回复。如果这次是同一笔，再次提交会产生重复记录，建议先核对。`,
      yes: '仍要提交',
      no: '暂不提交',
      isRisky: true,
    }),
  notes: {
    read: () => deviceStorage.get('unanswered') ?? [],
    write: notes => deviceStorage.set('unanswered', notes),
  },
  replyLost: showAgain,
  refused: showRecordAgain,
})

async function giveUp(): Promise<Envelope> {
  toast(GIVEN_UP)
  return { code: 'givenUp', msg: GIVEN_UP }
}

// How a change ended is told wherever the user is by then, and so is what was looked up behind their back.
const send = (asked: RequestOptions) =>
  asked.change && !mayChange() && !asked.repeatable
    ? giveUp()
    : client.request(asked).finally(noteAsker(Boolean(asked.change || asked.silent)))

connectEndpoints(asked => {
  const decided = asked.change && leaveDecided()
  return decided ? decided.finally(noteAsker()).then(() => send(asked)) : send(asked)
})

export const { request, forgetReplies, changeCount, isChanging, isInDoubt } = client

/** The reply of a request that succeeded. Undefined for any other outcome; unless the call is silent, the user knows of it by then. */
export async function okReply<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data> | undefined> {
  const reply = await request.catch(() => undefined)
  return isOk(reply) ? reply : undefined
}

/**
 * The reply, be it a refusal or from a service that broke down; an empty one where the gateway turns the request away.
 * Undefined where the connection was lost, so that nobody knows.
 */
export const answerOf = <Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data> | undefined> =>
  request.catch((error: Envelope<never>) => {
    if (isTurnedAway(error)) return {}
    return isServiceFailure(error) ? error : undefined
  })

/** For a change whose caller acts differently when nobody knows whether it was made, as with money. */
export async function outcomeOf<Data>(request: Promise<Envelope<Data>>): Promise<Outcome<Data>> {
  try {
    const reply = await request
    if (reply.code === NOT_REPEATED.code) return { kind: 'unknown' }
    return isOk(reply) ? { kind: 'done', data: reply.data } : { kind: 'refused', code: reply.code, msg: reply.msg }
  } catch (error) {
    if (error instanceof UnknownOutcome) return { kind: 'unknown' }
    const { code, msg = '网络错误' } = error as Envelope
    return { kind: 'refused', code, msg }
  }
}

/**
 * Sends a change whose record shows whether it was made. Where no reply came, the answer is `found` once `isMade` has seen
 * it there, and undefined otherwise, as after a refusal: the form stays open, and before the next try it looks again.
 */
export function surely<Args extends unknown[], Data>(
  send: (...args: Args) => Promise<Envelope<Data>>,
  isMade: (...args: Args) => Promise<boolean>,
) {
  let isInDoubt = false
  return async (...args: Args): Promise<{ kind: 'done' | 'found'; data?: Data } | undefined> => {
    if (isInDoubt && (await isMade(...args))) return { kind: 'found' }
    const outcome = await outcomeOf(send(...args))
    if (outcome.kind === 'done') return outcome
    isInDoubt ||= outcome.kind === 'unknown'
    return outcome.kind === 'unknown' && (await isMade(...args)) ? { kind: 'found' } : undefined
  }
}
