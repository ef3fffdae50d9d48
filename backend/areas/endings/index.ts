import type { Area } from '../../area'
import { Table } from '../../table'
import { confirmationHandlers } from './confirmation'
import type { Ending } from './model'
import { ownerHandlers } from './owners'
import { stayHandlers } from './stays'
import { tenantHandlers } from './tenants'
import { viewHandlers } from './views'

declare module '../../store' {
  interface Records {
    endings: Table<Ending>
  }
}

export const endings: Area = {
  records: () => ({ endings: new Table({}) }),
  handlers: [tenantHandlers, ownerHandlers, stayHandlers, viewHandlers, confirmationHandlers],
}
