// Payments whose outcome the user hasn't been told. The notes outlive a reload and the end of a session.
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { inBackground } from '@/core/background'
import { formatMoment } from '@/core/date'
import { open } from '@/core/navigation'
import { isServiceFailure, type CallOptions, type Outcome } from '@/core/request'
import { session } from '@/core/session'
import { deviceStorage } from '@/core/storage'
import { getTransactionStatus } from '../api/transactions'
import { TransactionStatus } from '../codes'

/**
 * How a payment is found again: by the id of its transaction. Where that would have come with the lost reply, only people
 * can tell, from the wallet's statement: another payment may look just the same.
 */
export type Trace = string | { accountId: string; sentAt: number }

interface Note {
  /** Who pays, and for which company: a reply may come when they work for another one. */
  owner: string
  trace: Trace
  /** What was to be paid. */
  label: string
  /** The user has read that it is being confirmed. They are still to be told how it ended, and nothing before that. */
  isRead?: true
}

const UnderWayPopup = lazy(() => import('../components/UnderWayPopup.vue'))

/** Nobody knows whether a request that may pay has done so. It was sent as `repeatable`. */
export const isUnanswered = (outcome: Outcome<unknown>, wasOnline: boolean): boolean =>
  outcome.kind === 'unknown' ||
  (outcome.kind === 'refused' && wasOnline && (!outcome.code || isServiceFailure(outcome)))

const KEY = 'unsettledPayments'
const read = () => deviceStorage.get<Note[]>(KEY) ?? []
const isSame = (one: Trace, other: Trace) => JSON.stringify(one) === JSON.stringify(other)
const others = (trace: Trace) => read().filter(note => !isSame(note.trace, trace))

const isNoted = (trace: Trace) => read().some(note => isSame(note.trace, trace))

export const noteUnsettled = (trace: Trace, label: string) =>
  deviceStorage.set(KEY, [...others(trace), { owner: session.owner(), trace, label }])

export const forgetUnsettled = (trace: Trace) => deviceStorage.set(KEY, others(trace))

/** What is being sent just now, with the number of its session: what that has turned away never ends. */
const beingSent = new Map<Trace, number>()
const isBeingSent = (trace: Trace) =>
  [...beingSent].some(([one, number]) => number === session.number() && isSame(one, trace))

/** Runs a step that may pay, up to where its outcome is known or nobody can tell. */
export async function whileNoted<Result>(trace: Trace, label: string, step: () => Promise<Result>): Promise<Result> {
  noteUnsettled(trace, label)
  beingSent.set(trace, session.number())
  try {
    return await step()
  } finally {
    beingSent.delete(trace)
  }
}

/** Undefined: nobody could tell. */
export const askStatus = async (
  id: string,
  silent: CallOptions['silent'] = true,
): Promise<TransactionStatus | undefined> => (await inBackground(getTransactionStatus({ id }, { silent })))?.data

export const openStatement = (accountId: string) => open('pages/wallet/list', { accountId })

/** "settled" where the user knows it by now, "unknown" without an id to ask with. */
async function standingOf(trace: Trace): Promise<TransactionStatus | 'settled' | 'unknown' | undefined> {
  if (!isNoted(trace)) return 'settled'
  if (isBeingSent(trace)) return TransactionStatus.running
  return typeof trace === 'string' ? askStatus(trace, 'wholly') : 'unknown'
}

/** The box that says that a payment is being confirmed: one at a time. */
let waiting: Promise<true | undefined> | undefined

/** True once it is over, false where the user has read that it is being confirmed and goes on. */
async function awaitEnd({ trace, label, ...note }: Note): Promise<boolean> {
  if (waiting) return false
  waiting = openPopup(UnderWayPopup, { label, ask: () => standingOf(trace) })
  const isOver = !!(await waiting)
  waiting = undefined
  if (!isOver && isNoted(trace)) deviceStorage.set(KEY, [...others(trace), { ...note, trace, label, isRead: true }])
  return isOver
}

const title = '上一笔交易的结果'

/** For whoever has left before a payment was made: the form from which it began may still be open. */
export async function tellPaid(label: string): Promise<void> {
  await waiting
  await notice({ title, tips: `${label}已成功，请勿重复提交。` })
}

/** Tells how they ended, that they are being confirmed, or that nobody knows. For the screens from which a payment would be made again. */
export async function reportUnsettled(): Promise<void> {
  for (const note of read().filter(({ owner }) => owner === session.owner())) {
    const { trace, label } = note
    const standing = await standingOf(trace)
    if (!standing || standing === TransactionStatus.running) {
      if (!note.isRead && (await awaitEnd(note))) return reportUnsettled()
      continue
    }
    if (!isNoted(trace)) continue
    forgetUnsettled(trace)
    if (standing === TransactionStatus.succeeded) await tellPaid(label)
    else if (typeof trace === 'string') await notice({ title, tips: `${label}未成功，资金未转出。` })
    else if (
      await confirm({
        title,
        tips: `${label}（${formatMoment(trace.sentAt)}提交）未收到结果，可能已付出。再次发起前，请先在交易流水中核对。`,
        confirmText: '查看交易流水',
        cancelText: '我知道了',
      })
    )
      void openStatement(trace.accountId)
  }
}
