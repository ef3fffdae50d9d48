import { CLAIM_NUMBER, paysClaimsAtOnce } from '@/areas/payments/rules/claims'
import type { Area } from '../../area'
import { on } from '../../core/companySettings'
import { Table } from '../../table'
import { agentPayHandlers } from './agentPayHandlers'
import { agentPayListHandlers } from './agentPayLists'
import { applicationHandlers } from './applicationHandlers'
import { applicationListHandlers } from './applicationLists'
import { claimHandlers } from './claimHandlers'
import { claimListHandlers } from './claimLists'
import type { AgentPayment, Claim, PaymentApplication } from './model'
import { receiptHandlers } from './receiptHandlers'
import { seedPayments } from './seed'
import { walletPaymentHandlers } from './walletPayments'

declare module '../../store' {
  interface Records {
    paymentApplications: Table<PaymentApplication, 'tenant'>
    agentPayments: Table<AgentPayment, 'tenant' | 'batch'>
    claims: Table<Claim, 'tenant'>
  }
}

const tenant = ({ tenantId }: { tenantId: string }) => tenantId

export const payments: Area = {
  records: () => ({
    paymentApplications: new Table<PaymentApplication, 'tenant'>({ tenant }),
    agentPayments: new Table<AgentPayment, 'tenant' | 'batch'>({ tenant, batch: ({ batch }) => batch?.number }),
    claims: new Table<Claim, 'tenant'>({ tenant }),
  }),
  seed: seedPayments,
  seedAfter: ['bills'],
  configuration: {
    autoNumbers: { [CLAIM_NUMBER]: true },
    // The shop in Binjiang numbers its claims itself, and has them paid without further ado.
    departments: { d112: { autoNumbers: { [CLAIM_NUMBER]: false }, decisions: { [paysClaimsAtOnce.mark]: on() } } },
  },
  handlers: [
    applicationListHandlers,
    applicationHandlers,
    walletPaymentHandlers,
    agentPayListHandlers,
    agentPayHandlers,
    receiptHandlers,
    claimListHandlers,
    claimHandlers,
  ],
}
