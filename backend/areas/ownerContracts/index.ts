/*
 * Assembles the owner-contract area for the rest of the backend: its two tables, configuration,
 * seeding, catch-up work and request handlers. The handlers work on contracts, while the payout
 * code supplies both the past seeding and the catch-up step. Seeding is declared to come after
 * houses and tenant contracts.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { configuration } from './configuration'
import { ownerLinkHandlers } from './link'
import { ownerListHandlers } from './lists'
import type { OwnerContract, OwnerShare } from './model'
import { ownerOperationHandlers } from './operations'
import { carryOutSplits, seedPayouts } from './payouts'
import { ownerSavingHandlers } from './saving'
import { ownerSearchHandlers } from './search'
import { ownerSigningHandlers } from './signing'
import { seedOwnerStories } from './stories'
import { splitHandlers } from './split'
import { ownerViewHandlers } from './view'

declare module '../../store' {
  interface Records {
    ownerContracts: Table<OwnerContract, 'home'>
    ownerShares: Table<OwnerShare, 'contract'>
  }
}

export const ownerContracts: Area = {
  // The home key returns a list, so a contract with three homes is found under each of them; a
  // share has one contract.
  records: () => ({
    ownerContracts: new Table({ home: contract => contract.homeIds }),
    ownerShares: new Table({ contract: share => share.contractId }),
  }),
  configuration,
  seed: seedOwnerStories,
  seedPast: seedPayouts,
  catchUp: carryOutSplits,
  seedAfter: ['houses', 'tenantContracts'],
  handlers: [
    ownerLinkHandlers,
    ownerSigningHandlers,
    ownerListHandlers,
    ownerViewHandlers,
    ownerSavingHandlers,
    ownerSearchHandlers,
    ownerOperationHandlers,
    splitHandlers,
  ],
}
