// Payments whose outcome the user hasn't been told. The notes outlive a reload and the end of a session.
import { notice } from '@/components/overlay/dialogs'
import { inBackground } from '@/core/background'
import type { Fen } from '@/core/money'
import { isServiceFailure, type Outcome } from '@/core/request'
import { session } from '@/core/session'
import { deviceStorage } from '@/core/storage'
import { listWalletFlows } from '../api/statements'
import { getTransactionStatus } from '../api/transactions'
import { Direction, TransactionStatus } from '../codes'

/**
 * How a payment is found again: by the id of its transaction; or, where that would have come with the lost reply, as an
 * expense in the wallet's statement that wasn't among those `known` before.
 */
export type Trace = string | { accountId: string; amount: Fen; known?: string[] }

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

async function latestExpenses(accountId: string, amountMin: Fen) {
  const query = { accountId, accountIdList: [accountId], direction: Direction.expense, amountMin }
  return (await inBackground(listWalletFlows({ ...query, current: 1, size: 10 }, { silent: true })))?.data?.records
}

/** For a payment that is about to be made. */
export async function traceInStatement(accountId: string, amount: Fen): Promise<Trace> {
  return { accountId, amount, known: (await latestExpenses(accountId, amount))?.map(({ id }) => id) }
}

/** "missing": the statement has no such expense, or not yet. Undefined: nobody could tell. */
export async function askStatus(trace: Trace): Promise<TransactionStatus | 'missing' | undefined> {
  if (typeof trace === 'string')
    return (await inBackground(getTransactionStatus({ id: trace }, { silent: true })))?.data
  const { accountId, amount, known } = trace
  const expenses = known && (await latestExpenses(accountId, amount))
  return expenses && (expenses.find(({ id }) => !known.includes(id))?.status ?? 'missing')
}

const outcomes: Partial<Record<TransactionStatus | 'missing', string>> = {
  [TransactionStatus.succeeded]: '已成功，请勿重复提交。',
  [TransactionStatus.running]: '尚未完成。再次发起前，请先在交易流水中核对。',
}

/** Tells how they ended. For the screens from which a payment would be made again. */
export async function reportUnsettled(): Promise<void> {
  for (const { trace, label } of read()) {
    const status = await askStatus(trace)
    if (!status || !read().some(note => isSame(note.trace, trace))) continue
    forgetUnsettled(trace)
    await notice({ title: '上一笔交易的结果', tips: `${label}${outcomes[status] ?? '未成功，资金未转出。'}` })
  }
}
