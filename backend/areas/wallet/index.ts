/*
 * Puts the wallet area together from its tables, seed and handlers. The tables are built inside a
 * function, so each call to records starts with new ones, already holding the sample wallets.
 * Their indexes are what the by lookups elsewhere in the area rely on.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { accountHandlers } from './accounts'
import { cardHandlers } from './cards'
import { incomingHandlers } from './incoming'
import type { Card, KeptTerminal, Line, Transaction, Wallet } from './model'
import { openingHandlers } from './opening'
import { outgoingHandlers } from './outgoing'
import { paymentHandlers } from './payments'
import { scanHandlers } from './scan'
import { sampleWallets, seedWallets } from './seed'
import { statementHandlers } from './statements'

function createWalletData() {
  const accounts = new Table<Wallet, 'tenant'>({ tenant: ({ tenantId }) => tenantId })
  for (const sample of sampleWallets()) accounts.add(sample)
  return {
    accounts,
    transactions: new Table<Transaction, 'request'>({
      // Joins employee, paying wallet and type, as in 'e1/w1/3', so repeats of a request can be
      // looked up together. A transaction without a request yields no key.
      request: ({ request, payerId, type }) => request && `${request.empId}/${payerId}/${type}`,
    }),
    lines: new Table<Line, 'wallet' | 'transaction'>({
      wallet: line => line.walletId,
      transaction: line => line.transactionId,
    }),
    cards: new Table<Card, 'wallet'>({ wallet: card => card.walletId }),
    terminals: new Table<KeptTerminal, 'wallet'>({ wallet: terminal => terminal.walletId }),
    /** Phones, by account, that have been verified for confirming by scan. */
    trustedDevices: new Set<string>(),
  }
}

/**
 * The store's type follows from what createWalletData returns, so a table added there needs no
 * second declaration.
 */
declare module '../../store' {
  interface Records {
    wallet: ReturnType<typeof createWalletData>
  }
}

export const wallet: Area = {
  records: () => ({ wallet: createWalletData() }),
  seed: seedWallets,
  handlers: [
    accountHandlers,
    openingHandlers,
    cardHandlers,
    statementHandlers,
    incomingHandlers,
    outgoingHandlers,
    paymentHandlers,
    scanHandlers,
  ],
}
