/*
 * Gathers what concerns contracts with tenants into one area: their table, configuration, seeds,
 * catch-up rules and request handlers. The store's `Records` type is widened here, which is what
 * lets other areas read `store.tenantContracts` with its type. The table is keyed by the rooms
 * that a contract has now and, apart from those, by the rooms that have left it.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { afterQuitHandlers } from './afterQuit'
import { companionHandlers } from './companions'
import { confirmationHandlers } from './confirmation'
import { contractEditHandlers } from './edits'
import { operationHandlers } from './operations'
import { contractRoomHandlers } from './rooms'
import { calculatorHandlers } from './calculators'
import { contractHouseHandlers } from './houses'
import { savingHandlers } from './saving'
import { contractSearchHandlers } from './search'
import { seedHistories } from './seedHistories'
import { seedFormerTenants } from './seedPast'
import { seedTenants } from './seedTenants'
import { guardHandlers } from './guards'
import { tenantListHandlers } from './lists'
import type { TenantContract } from './model'
import { configuration } from './configuration'
import { tenantSigningHandlers } from './signing'
import { viewHandlers } from './view'
import { tenantLinkHandlers } from './link'
import { applyAutoRules } from './autoRules'

/**
 * Merges with the store's own `Records`. The names in the union are the ones to ask `by` for, so
 * they have to match the keys given to the table below.
 */
declare module '../../store' {
  interface Records {
    tenantContracts: Table<TenantContract, 'room' | 'leftRoom'>
  }
}

export const tenantContracts: Area = {
  records: () => ({
    tenantContracts: new Table({
      room: contract => contract.roomIds,
      // Undefined for a contract without `leftRooms`, as the field is optional.
      leftRoom: contract => contract.leftRooms?.map(({ roomId }) => roomId),
    }),
  }),
  configuration,
  seed(store) {
    seedTenants(store)
    seedHistories(store)
  },
  seedPast: seedFormerTenants,
  catchUp: applyAutoRules,
  seedAfter: ['houses'],
  handlers: [
    tenantLinkHandlers,
    tenantSigningHandlers,
    guardHandlers,
    tenantListHandlers,
    viewHandlers,
    operationHandlers,
    afterQuitHandlers,
    confirmationHandlers,
    contractEditHandlers,
    companionHandlers,
    contractRoomHandlers,
    calculatorHandlers,
    savingHandlers,
    contractHouseHandlers,
    contractSearchHandlers,
  ],
}
