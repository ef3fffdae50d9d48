// How applications and agent payments stand. Nothing here changes anything.
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { AgentPayStatus, ApplicationStatus, OwnerParty, PaymentMode } from '@/areas/payments/codes'
import { Platform, TransactionStatus } from '@/areas/wallet/codes'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import { keepersOf } from '../bills/state'
import { partyOf } from '../bills/views'
import type { Transaction, Wallet } from '../wallet/model'
import { collectingWallet, statusOf } from '../wallet/state'
import type { AgentPayment, PaymentApplication } from './model'

export function applicationStatus({ flowId, ended, agentPayId }: PaymentApplication): ApplicationStatus {
  if (flowId) return ApplicationStatus.paid
  if (ended) return ApplicationStatus.invalid
  return agentPayId ? ApplicationStatus.inPayment : ApplicationStatus.pending
}

export const billOf = (store: Store, { billId }: PaymentApplication): Bill => store.bills.known(billId)!

export function payeePartyOf(store: Store, { source, sourceId }: Bill): number {
  if (source !== 'ownerContract') return partyOf[source]
  return store.ownerContracts.get(sourceId)?.mode === OwnerMode.sharedRent ? OwnerParty.managed : OwnerParty.leased
}

/** The wallet of the shop that keeps its bill. */
export const payingWallet = (store: Store, application: PaymentApplication): Wallet | undefined =>
  collectingWallet(store, application.tenantId, keepersOf(store, billOf(store, application)).deptId)

const statusOfOutcome = {
  paid: AgentPayStatus.paid,
  stranded: AgentPayStatus.inPayment,
  failed: AgentPayStatus.failed,
  cancelled: AgentPayStatus.invalid,
}

export function agentPayStatus({ outcome, invitation }: AgentPayment): AgentPayStatus {
  if (outcome) return statusOfOutcome[outcome.how]
  return invitation === 'open' ? AgentPayStatus.unconfirmed : AgentPayStatus.pending
}

export const walletOf = (store: Store, { walletId }: AgentPayment): Wallet => store.wallet.accounts.get(walletId)!

export const applicationsOf = (store: Store, { applicationIds }: AgentPayment): PaymentApplication[] =>
  applicationIds.map(id => store.paymentApplications.get(id)!)

/** The transaction that waits to be confirmed for it. */
export function holderOf(store: Store, { batch }: AgentPayment): Transaction | undefined {
  const transaction = store.wallet.transactions.get(batch?.transactionId)
  return transaction && statusOf(store, transaction) === TransactionStatus.running ? transaction : undefined
}

/** 通联支付 keeps an account for every payee. */
export const paymentModeOf = (store: Store, payment: AgentPayment) =>
  payment.invitation || walletOf(store, payment).platform === Platform.allinpay
    ? PaymentMode.confirmedByPayee
    : PaymentMode.direct

const FEE: Fen = 200

/** What one payment costs. At 易宝支付 the sample companies pass it on to the payee. */
export function feeTermsOf({ platform }: Wallet) {
  const isPassedOn = platform === Platform.yeepay
  return { fee: FEE, payeeFee: isPassedOn ? FEE : 0, payeeShare: isPassedOn ? 10_000 : 0 }
}
