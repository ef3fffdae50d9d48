import type { Area } from '../../area'
import { Table } from '../../table'
import { accountHandlers } from './accounts'
import { entranceHandlers } from './entrances'
import type { Trace } from './frames'
import type { ContractAccount, EntranceGuard, VendorAccount } from './model'
import { simulationHandlers } from './nearby'
import { seedDevices } from './seed'

declare module '../../store' {
  interface Records {
    entranceGuards: Table<EntranceGuard, 'community'>
    vendorAccounts: Table<VendorAccount, 'tenant'>
    contractAccounts: Table<ContractAccount>
    /** The commands that are on their way to a device. */
    traces: Table<Trace>
  }
}

export const devices: Area = {
  records: () => ({
    entranceGuards: new Table({ community: guard => guard.communityId }),
    vendorAccounts: new Table({ tenant: account => account.tenantId }),
    contractAccounts: new Table({}),
    traces: new Table({}),
  }),
  seed: seedDevices,
  seedAfter: ['houses'],
  handlers: [entranceHandlers, accountHandlers, simulationHandlers],
}
