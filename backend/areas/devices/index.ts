import type { Area } from '../../area'
import { Table } from '../../table'
import { entranceHandlers } from './entrances'
import type { EntranceGuard } from './model'
import { seedEntranceGuards } from './seed'

declare module '../../store' {
  interface Records {
    entranceGuards: Table<EntranceGuard, 'community'>
  }
}

export const devices: Area = {
  records: () => ({ entranceGuards: new Table({ community: guard => guard.communityId }) }),
  seed: seedEntranceGuards,
  seedAfter: ['houses'],
  handlers: [entranceHandlers],
}
