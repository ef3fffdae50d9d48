// A payment out of a wallet, from the employee's application to its confirmation.
import { randomUUID } from 'node:crypto'
import {
  confirmTransaction,
  getTransactionStatus,
  resendPaySmsCode,
  type Authority,
  type StartedTransaction,
} from '@/areas/wallet/api/transactions'
import { BelongType, belongTypeNames, scanPrefixes, TransactionStatus, VerifyMode } from '@/areas/wallet/codes'
import { formatYuan } from '@/core/money'
import { answer, fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { isPassword } from '../accounts/passwords'
import { sendSmsCode, takeSmsCode } from '../accounts/smsCodes'
import { notify } from '../messages/messages'
import { outsidePage } from '../outside/pages'
import { authorisationOf, walletFor } from './access'
import { abandon, begin, hold, requireRunning, settle, type Entry } from './ledger'
import type { PaymentRequest, Transaction, Wallet } from './model'
import { statusOf } from './state'

/** How long a payment waits to be confirmed. */
export const PAYMENT_LIFE = 10 * 60_000

type Paid = (store: Store, bizId: string, transaction: Transaction) => void
const purposes = new Map<string, Paid>()

/** Names what another area does once a payment of its own is made. If that refuses, the money stays where it was. */
export function paymentPurpose(name: string, paid: Paid) {
  purposes.set(name, paid)
  return (bizId: string): PaymentRequest['purpose'] => ({ name, bizId })
}

export const payerOf = (store: Store, { payerId }: Transaction): Wallet => store.wallet.accounts.get(payerId)!

export const receiverOf = (store: Store, { payeeId, party }: Transaction): string =>
  store.wallet.accounts.get(payeeId)?.alias ?? party ?? ''

const messageKinds: Partial<Record<BelongType, number>> = { [BelongType.recharge]: 11, [BelongType.withdrawal]: 12 }

/** Moves the money, and tells the wallet's owner and whoever waits for it. */
export function complete(store: Store, transaction: Transaction): void {
  const { id, type, amount, payerId, payeeId, request } = settle(store, transaction)
  if (request?.purpose) purposes.get(request.purpose.name)!(store, request.purpose.bizId, transaction)
  const wallet = store.wallet.accounts.get(payerId ?? payeeId)!
  const name = belongTypeNames.get(type)
  notify(store, [wallet.ownerId], {
    type: 'wallet',
    subType: messageKinds[type] ?? 13,
    title: `${name}成功`,
    content: `「${wallet.alias}」${name}${formatYuan(amount)}`,
    about: { id },
  })
}

const codeKey = ({ id }: Transaction) => `wallet/payment/${id}`

function sendCode(store: Store, transaction: Transaction): void {
  const { alias, phone } = payerOf(store, transaction)
  const about = `「${alias}」${belongTypeNames.get(transaction.type)}${formatYuan(transaction.amount)}，`
  sendSmsCode(store, phone, { key: codeKey(transaction), about })
}

const tradePasswordPage = outsidePage('tradePassword', (store, { id }: { id: string }) => {
  const transaction = store.wallet.transactions.get(id)!
  const wallet = payerOf(store, transaction)
  const status = statusOf(store, transaction)
  const isPaid = status === TransactionStatus.succeeded
  return {
    title: '验证交易密码',
    amount: transaction.amount,
    facts: [
      ['付款钱包', wallet.alias],
      ['收款方', receiverOf(store, transaction)],
      ['手续费', formatYuan(transaction.fee)],
    ],
    fields: [{ name: 'password', label: '交易密码', required: true, isSecret: true }],
    closed: status === TransactionStatus.running ? undefined : isPaid ? '交易已完成' : '交易已失效',
    actions: {
      pay: {
        label: '确认支付',
        run({ password }) {
          if (!isPassword(password, wallet.tradePassword)) fail('交易密码错误')
          complete(store, transaction)
          return '支付成功，请返回应用'
        },
      },
      cancel: {
        label: '取消支付',
        declines: true,
        run() {
          abandon(transaction)
          return '已取消支付'
        },
      },
    },
  }
})

/** The provider's page takes over; the money is frozen meanwhile. */
function handOver(store: Store, transaction: Transaction): StartedTransaction {
  if (!payerOf(store, transaction).tradePassword) fail('还未设置交易密码')
  hold(store, transaction)
  transaction.request!.awaits = 'password'
  const { id } = transaction
  return { transactionFlowId: id, transactionJumpUrl: tradePasswordPage.link(store, { id }) }
}

/** Lets an account manager confirm the payment by scanning, and answers the text of the code. */
export function registerScan(transaction: Transaction): string {
  const { type, request } = transaction
  const kind = type === BelongType.withdrawal ? 'withdrawal' : type === BelongType.transfer ? 'transfer' : 'payment'
  return (request!.traceId ??= scanPrefixes[kind] + randomUUID().replaceAll('-', ''))
}

export interface Payment extends Omit<Entry, 'tenantId' | 'payerId' | 'request' | 'expires'> {
  walletId: string
  purpose?: PaymentRequest['purpose']
  /** For a payment that is confirmed with its application: checks what came with it, and refuses with `fail`. */
  verify?: () => void
}

/**
 * Applies for a payment in the employee's name: checks their right and the funds, and asks for the confirmation that
 * the wallet requires of them.
 */
export function startPayment(
  context: Context,
  { walletId, purpose, verify, ...entry }: Payment,
  { transactionVerifyMethod }: Authority,
): StartedTransaction {
  const { store, me } = context
  const { empId } = me.employee
  const wallet = walletFor(context, walletId, entry.type === BelongType.withdrawal ? 'withdraw' : 'transfer')
  if (!wallet.isPhoneBound) fail('该钱包还未绑定手机号')

  // Who applies again has given up what they applied for before.
  const earlier = store.wallet.transactions.by('request', `${empId}/${walletId}/${entry.type}`).at(-1)
  if (earlier?.status === TransactionStatus.running) abandon(earlier)

  // The trade password may stand in for the code, but not where both are required.
  const required = authorisationOf(wallet, empId)!.transactionVerifyMode
  const isByPassword = transactionVerifyMethod === VerifyMode.password && required !== VerifyMode.smsThenPassword
  const mode = isByPassword ? VerifyMode.password : required
  const transaction = begin(store, {
    ...entry,
    tenantId: wallet.tenantId,
    payerId: wallet.id,
    expires: store.now() + PAYMENT_LIFE,
    request: { empId, mode, awaits: 'code', purpose },
  })

  if (verify) {
    verify()
    complete(store, transaction)
  } else if (mode === VerifyMode.password) return handOver(store, transaction)
  else {
    if (mode === VerifyMode.scan) store.send({ to: wallet.phone, text: `可扫码确认：${registerScan(transaction)}` })
    sendCode(store, transaction)
  }
  return { transactionFlowId: transaction.id }
}

/** A payment that the employee has applied for, and that can still be made. */
export function runningPayment(context: Context, id: string): Transaction {
  const transaction = ownRecord(context, context.store.wallet.transactions.get(id), '交易不存在')
  if (transaction.request?.empId !== context.me.employee.empId) fail('只能确认本人发起的交易')
  walletFor(context, transaction.payerId, transaction.type === BelongType.withdrawal ? 'withdraw' : 'transfer')
  requireRunning(context.store, transaction)
  return transaction
}

export const paymentHandlers = [
  answer(resendPaySmsCode, ({ transactionFlowId }, context) => {
    const transaction = runningPayment(context, transactionFlowId)
    transaction.expires = context.store.now() + PAYMENT_LIFE
    sendCode(context.store, transaction)
  }),

  answer(confirmTransaction, ({ transactionFlowId, smsVerifyCode }, context) => {
    const { store } = context
    const transaction = runningPayment(context, transactionFlowId)
    const { awaits, mode } = transaction.request!
    // The code has been accepted before, and the reply with the page may have been lost.
    if (awaits === 'password') return handOver(store, transaction)
    takeSmsCode(store, codeKey(transaction), smsVerifyCode)
    if (mode === VerifyMode.smsThenPassword) return handOver(store, transaction)
    complete(store, transaction)
    return undefined
  }),

  answer(getTransactionStatus, ({ id }, context) =>
    statusOf(context.store, ownRecord(context, context.store.wallet.transactions.get(id), '交易不存在')),
  ),
]
