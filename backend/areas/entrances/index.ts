/*
 * Registers the entrance area with the backend: it declares its tables on the shared store,
 * creates them, and hands over its seed and its two groups of handlers. The seed builds on house
 * h2 and its occupants, so it names the seeds that come before it.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { guardHandlers } from './guards'
import type { Guard, StoredAlarm, StoredPass, StoredPassage, VendorGuard } from './model'
import { passHandlers } from './passes'
import { seedEntrances } from './seed'

declare module '../../store' {
  interface Records {
    entranceGuards: Table<Guard, 'community'>
    /** All that the vendors hold, bound or not. */
    vendorGuards: Table<VendorGuard, 'account'>
    passes: Table<StoredPass, 'guard'>
    passages: Table<StoredPassage, 'guard'>
    guardAlarms: Table<StoredAlarm, 'guard'>
  }
}

/**
 * Passes, passages and alarms share this index, so what belongs to one gate is found by its id.
 */
const byGuard = { guard: ({ guardId }: { guardId: string }) => guardId }

export const entrances: Area = {
  records: () => ({
    entranceGuards: new Table({ community: guard => guard.communityId }),
    vendorGuards: new Table({ account: device => device.authAccountId }),
    passes: new Table<StoredPass, 'guard'>(byGuard),
    passages: new Table<StoredPassage, 'guard'>(byGuard),
    guardAlarms: new Table<StoredAlarm, 'guard'>(byGuard),
  }),
  seed: seedEntrances,
  seedAfter: ['houses', 'devices'],
  handlers: [guardHandlers, passHandlers],
}
