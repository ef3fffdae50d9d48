import type { Area } from '../../area'
import { Table } from '../../table'
import { guardHandlers } from './guards'
import { tenantListHandlers } from './lists'
import type { TenantContract } from './model'
import { configuration } from './configuration'
import { tenantSigningHandlers } from './signing'
import { viewHandlers } from './view'
import { tenantLinkHandlers } from './link'

declare module '../../store' {
  interface Records {
    tenantContracts: Table<TenantContract, 'room'>
  }
}

export const tenantContracts: Area = {
  records: () => ({ tenantContracts: new Table({ room: contract => contract.roomIds }) }),
  configuration,
  handlers: [tenantLinkHandlers, tenantSigningHandlers, guardHandlers, tenantListHandlers, viewHandlers],
}
