/*
 * Joins the endings of contracts and stays to the backend as one area, with their table,
 * configuration, seed and handlers.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { confirmationHandlers } from './confirmation'
import type { Ending } from './model'
import { ownerHandlers } from './owners'
import { stayHandlers } from './stays'
import { tenantHandlers } from './tenants'
import { viewHandlers } from './views'
import { meterHandlers } from './meters'
import { configuration } from './configuration'
import { seedEndings } from './seed'

/**
 * Adds only a type to the store's interface; the table itself comes from `records` below, under
 * the same key.
 */
declare module '../../store' {
  interface Records {
    endings: Table<Ending>
  }
}

export const endings: Area = {
  configuration,
  // Each call makes a new table, so no two callers share endings.
  records: () => ({ endings: new Table({}) }),
  seed: seedEndings,
  seedAfter: ['bills', 'handover', 'ownerContracts'],
  handlers: [tenantHandlers, ownerHandlers, stayHandlers, viewHandlers, confirmationHandlers, meterHandlers],
}
