import type { Area } from '../../area'
import { Table } from '../../table'
import { ownerListHandlers } from './lists'
import type { OwnerContract } from './model'
import { configuration } from './configuration'
import { ownerSigningHandlers } from './signing'
import { ownerLinkHandlers } from './link'

declare module '../../store' {
  interface Records {
    ownerContracts: Table<OwnerContract, 'home'>
  }
}

export const ownerContracts: Area = {
  records: () => ({ ownerContracts: new Table({ home: contract => contract.homeId }) }),
  configuration,
  handlers: [ownerLinkHandlers, ownerSigningHandlers, ownerListHandlers],
}
