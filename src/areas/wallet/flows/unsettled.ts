// Payments whose outcome the user hasn't been told. The notes outlive a reload and the end of a session.
import { confirm, notice } from '@/components/overlay/dialogs'
import { inBackground } from '@/core/background'
import { formatMoment } from '@/core/date'
import { open } from '@/core/navigation'
import { isServiceFailure, type Outcome } from '@/core/request'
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
  trace: Trace
  /** What was to be paid. */
  label: string
}

/** Nobody knows whether a request that may pay has done so. It was sent as `repeatable`. */
export const isUnanswered = (outcome: Outcome<unknown>, wasOnline: boolean): boolean =>
  outcome.kind === 'unknown' ||
  (outcome.kind === 'refused' && wasOnline && (!outcome.code || isServiceFailure(outcome)))

const keyOfUser = () => `unsettledPayments.${session.owner()}`
const read = () => deviceStorage.get<Note[]>(keyOfUser()) ?? []
const isSame = (one: Trace, other: Trace) => JSON.stringify(one) === JSON.stringify(other)

export const noteUnsettled = (trace: Trace, label: string) =>
  deviceStorage.set(keyOfUser(), [...read().filter(note => !isSame(note.trace, trace)), { trace, label }])

export function forgetUnsettled(trace: Trace): void {
  const rest = read().filter(note => !isSame(note.trace, trace))
  deviceStorage.set(keyOfUser(), rest.length ? rest : undefined)
}

/** Undefined: nobody could tell. */
export const askStatus = async (id: string): Promise<TransactionStatus | undefined> =>
  (await inBackground(getTransactionStatus({ id }, { silent: true })))?.data

export const openStatement = (accountId: string) => open('pages/wallet/list', { accountId })

const outcomes: Partial<Record<TransactionStatus | 'unknown', string>> = {
  [TransactionStatus.succeeded]: '已成功，请勿重复提交。',
  [TransactionStatus.running]: '尚未完成。再次发起前，请先在交易流水中核对。',
}

/** Tells how they ended, or that nobody knows. For the screens from which a payment would be made again. */
export async function reportUnsettled(): Promise<void> {
  for (const { trace, label } of read()) {
    const status = typeof trace === 'string' ? await askStatus(trace) : 'unknown'
    if (!status || !read().some(note => isSame(note.trace, trace))) continue
    forgetUnsettled(trace)
    const title = '上一笔交易的结果'
    if (typeof trace === 'string')
      await notice({ title, tips: `${label}${outcomes[status] ?? '未成功，资金未转出。'}` })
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
