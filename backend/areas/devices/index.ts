import type { Area } from '../../area'
import { Table } from '../../table'
import { accountHandlers } from './accounts'
import type { Trace } from './frames'
import type { ContractAccount, VendorAccount } from './model'
import { simulationHandlers } from './nearby'
import { seedDevices } from './seed'

declare module '../../store' {
  interface Records {
    vendorAccounts: Table<VendorAccount, 'tenant'>
    contractAccounts: Table<ContractAccount>
    /** The commands that are on their way to a device. */
    traces: Table<Trace>
  }
}

export const devices: Area = {
  records: () => ({
    vendorAccounts: new Table({ tenant: account => account.tenantId }),
    contractAccounts: new Table({}),
    traces: new Table({}),
  }),
  seed: seedDevices,
  seedAfter: ['houses'],
  handlers: [accountHandlers, simulationHandlers],
}
