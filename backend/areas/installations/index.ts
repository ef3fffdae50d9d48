/*
 * Ties installations into the backend: it declares the tables on the store's type, creates them,
 * and supplies seed and handlers. The index names in the declarations must match the keys given to
 * the constructors.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { contractHandlers } from './contracts'
import type { Offer, Report, Stage, StoredContract } from './model'
import { reportHandlers } from './reports'
import { seedInstallations } from './seed'

declare module '../../store' {
  interface Records {
    deviceOffers: Table<Offer>
    deviceContracts: Table<StoredContract, 'tenant'>
    deviceStages: Table<Stage, 'contract'>
    deviceReports: Table<Report, 'tenant' | 'contract' | 'room'>
  }
}

/**
 * Houses are seeded first because the seed here draws on their rooms.
 */
export const installations: Area = {
  records: () => ({
    deviceOffers: new Table({}),
    deviceContracts: new Table({ tenant: contract => contract.tenantId }),
    deviceStages: new Table({ contract: stage => stage.contractId }),
    deviceReports: new Table({
      tenant: report => report.tenantId,
      contract: report => report.contractId,
      // Returns a list, so a report is found under each of its rooms.
      room: report => report.roomIds,
    }),
  }),
  seed: seedInstallations,
  seedAfter: ['houses'],
  handlers: [contractHandlers, reportHandlers],
}
