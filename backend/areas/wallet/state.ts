// What follows from the ledger. Nothing here writes.
import type { WalletAmounts } from '@/areas/wallet/api/statements'
import { TransactionStatus, WalletStatus } from '@/areas/wallet/codes'
import { availableOf } from '@/areas/wallet/rules/amounts'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Line, Transaction, Wallet } from './model'

/**
 * A time-out is worked out on reading: the stored status stays running while this gives timedOut
 * once the clock reaches expires, that moment included. A transaction without an expiry never
 * times out.
 */
export function statusOf(store: Store, { status, expires = Infinity }: Transaction): TransactionStatus {
  return status === TransactionStatus.running && expires <= store.now() ? TransactionStatus.timedOut : status
}

export const transactionOf = (store: Store, line: Line): Transaction =>
  store.wallet.transactions.get(line.transactionId)!

export const sumOf = (lines: readonly Line[]): Fen => lines.reduce((sum, line) => sum + line.change, 0)

/**
 * Goes by the stored status, which is enough here, since the clock only turns running into
 * timedOut.
 */
export const succeeded = (store: Store, lines: readonly Line[]): Line[] =>
  lines.filter(line => transactionOf(store, line).status === TransactionStatus.succeeded)

export const linesOf = (store: Store, wallets: readonly Pick<Wallet, 'id'>[]): Line[] =>
  wallets.flatMap(({ id }) => store.wallet.lines.by('wallet', id))

/** The total is the other three together. */
export function amountsOf(store: Store, wallets: readonly Pick<Wallet, 'id'>[]): WalletAmounts {
  const lines = linesOf(store, wallets)
  const done = succeeded(store, lines)
  // Money is held only on the paying side. Once the transaction times out, its line drops out of
  // this sum with nothing written.
  const isHeld = (line: Line) =>
    line.change < 0 && statusOf(store, transactionOf(store, line)) === TransactionStatus.running
  const allAmount = sumOf(done)
  const freezenAmount = Math.abs(sumOf(lines.filter(isHeld)))
  // Succeeded lines whose settlement time is still to come. A missing settlesAt counts as 0, so as
  // settled already.
  const beSettledAmount = sumOf(done.filter(line => (transactionOf(store, line).settlesAt ?? 0) > store.now()))
  // With succeeded lines of +1000 and +200, the second not yet settled, and a running one of -300,
  // the total is 1200, held 300, to be settled 200, which leaves 700.
  return { allAmount, freezenAmount, beSettledAmount, settlementAmount: allAmount - freezenAmount - beSettledAmount }
}

export const availableIn = (store: Store, id: string): Fen => availableOf(amountsOf(store, [{ id }]))

export const walletsOf = (store: Store, tenantId: string): Wallet[] =>
  store.wallet.accounts.by('tenant', tenantId).filter(wallet => !wallet.isClosed)

export const walletsInUse = (store: Store, tenantId: string): Wallet[] =>
  walletsOf(store, tenantId).filter(wallet => wallet.status === WalletStatus.inUse)

/** The wallet of the department, else of the nearest one above it, else the company's first. */
export function collectingWallet(store: Store, tenantId: string, deptId?: string): Wallet | undefined {
  // Wallets that are closed or not in use are passed over, so a department whose own wallet is
  // suspended collects further up.
  const wallets = walletsInUse(store, tenantId)
  const parentOf = (id: string) => store.accounts.departments.find(department => department.id === id)?.pid
  // Ends at a department that has no parent or isn't found, and doesn't run at all without a
  // deptId.
  for (let id = deptId; id; id = parentOf(id)) {
    const own = wallets.find(wallet => wallet.deptId === id)
    if (own) return own
  }
  // Undefined when the company has no wallet in use.
  return wallets[0]
}
