// The only place where wallet money moves.
import { Platform, PayChannel, TransactionStatus, WalletStatus, type BelongType } from '@/areas/wallet/codes'
import { formatYuan, type Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { addDays, today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Line, Transaction } from './model'
import { availableIn, collectingWallet, statusOf } from './state'

export type Entry = Pick<Transaction, 'tenantId' | 'type' | 'amount' | 'summary'> &
  Partial<Omit<Transaction, 'id' | 'status' | 'createTime' | 'completedTime'>>

const linesOfTransaction = (store: Store, { id }: Transaction) => store.wallet.lines.by('transaction', id)

function requireInUse(store: Store, { tenantId, payerId, payeeId }: Entry): void {
  for (const [id, name] of [
    [payerId, '付款钱包'],
    [payeeId, '收款钱包'],
  ]) {
    if (id === undefined) continue
    const wallet = store.wallet.accounts.get(id)
    if (wallet?.tenantId !== tenantId || wallet.isClosed) fail(`${name}不存在`)
    if (wallet.status !== WalletStatus.inUse) fail(`${name}未开通或已停用`)
  }
}

export function requireFunds(store: Store, { payerId, amount, fee = 0 }: Pick<Entry, 'payerId' | 'amount' | 'fee'>) {
  const available = payerId === undefined ? Infinity : availableIn(store, payerId)
  if (amount + fee <= available) return
  const needed = fee ? `含手续费共需${formatYuan(amount + fee)}，` : ''
  fail(`钱包可用余额不足：${needed}当前可用${formatYuan(available)}`)
}

export function requireRunning(store: Store, transaction: Transaction): void {
  const status = statusOf(store, transaction)
  if (status === TransactionStatus.succeeded) fail('该交易已完成，请勿重复确认')
  if (status !== TransactionStatus.running) fail('该交易已失效，请重新发起')
}

/** Registers a transaction. It stands in no statement and binds no money until it is held or settled. */
export function begin(store: Store, entry: Entry): Transaction {
  requireAmount(entry.amount, '金额', { max: Number.MAX_SAFE_INTEGER })
  requireAmount(entry.fee ?? 0, '手续费', { min: 0 })
  if (entry.payerId === entry.payeeId) fail('收款钱包不能与付款钱包相同')
  requireInUse(store, entry)
  requireFunds(store, entry)
  return store.wallet.transactions.add({
    ...entry,
    fee: entry.fee ?? 0,
    channel: entry.channel ?? PayChannel.wallet,
    id: store.newId(),
    status: TransactionStatus.running,
    createTime: store.now(),
  })
}

/** Writes its lines, which freezes the money in the paying wallet for as long as it runs. */
export function hold(store: Store, transaction: Transaction): void {
  requireRunning(store, transaction)
  requireInUse(store, transaction)
  if (linesOfTransaction(store, transaction).length) return
  requireFunds(store, transaction)
  const { id, payerId, payeeId, amount, fee, billId } = transaction
  const about = { transactionId: id, billId }
  if (payerId) store.wallet.lines.add({ ...about, id, walletId: payerId, change: -(amount + fee) })
  if (payeeId) store.wallet.lines.add({ ...about, id: payerId ? `${id}r` : id, walletId: payeeId, change: amount })
}

export function settle(store: Store, transaction: Transaction): Transaction {
  hold(store, transaction)
  return Object.assign(transaction, { status: TransactionStatus.succeeded, completedTime: store.now() })
}

/** Gives it up and frees what it held; one that is paid can't be. */
export function abandon(transaction: Transaction): void {
  if (transaction.status === TransactionStatus.succeeded) fail('该交易已完成，不可取消')
  transaction.status = TransactionStatus.failed
}

/** Moves money at once. It refuses an overdraft and a wallet that isn't in use. */
export const book = (store: Store, entry: Entry): Transaction => settle(store, begin(store, entry))

export interface Receipt {
  tenantId: string
  /** Decides which wallet collects, unless `walletId` names one. */
  deptId?: string
  walletId?: string
  type: BelongType
  amount: Fen
  /** Who paid. */
  party: string
  summary: string
  detail?: string
  channel?: PayChannel
  billId?: string
}

/** Books what somebody outside has paid online. Undefined for a company without a wallet. */
export function receivePayment(store: Store, { deptId, walletId, ...receipt }: Receipt): Transaction | undefined {
  const payeeId = walletId ?? collectingWallet(store, receipt.tenantId, deptId)?.id
  if (!payeeId) return undefined
  // 通联支付 settles on the next day.
  const isDeferred = store.wallet.accounts.get(payeeId)?.platform === Platform.allinpay
  const settlesAt = isDeferred ? addDays(today(store), 1) : undefined
  return book(store, { ...receipt, channel: receipt.channel ?? PayChannel.wechat, payeeId, settlesAt })
}

/** Ties a line of a statement to the bill that it settles, once. */
export function linkLine(store: Store, tenantId: string, lineId: string, billId: string): Line {
  const line = store.wallet.lines.get(lineId)
  const transaction = store.wallet.transactions.get(line?.transactionId)
  if (!line || transaction?.tenantId !== tenantId) fail('钱包流水不存在')
  if (transaction.status !== TransactionStatus.succeeded) fail('该流水未交易成功，不可关联')
  if (line.billId) fail('该流水已关联账单')
  line.billId = billId
  return line
}

export function unlinkLine(store: Store, lineId: string): void {
  delete store.wallet.lines.get(lineId)?.billId
}
