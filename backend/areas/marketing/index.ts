import { PlatformCode, Shelving } from '@/areas/marketing/codes'
import type { Area } from '../../area'
import { addDays, at, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { Table } from '../../table'
import { isLettable } from '../houses/rooms'
import { MAIN_COMPANY } from '../houses/seed/stage'
import { vacantDays } from '../houses/state'
import { listingHandlers, startJob, type ListingRecord } from './listings'

declare module '../../store' {
  interface Records {
    listings: Table<ListingRecord, 'room' | 'tenant'>
  }
}

/** The first rooms that stand empty are on offer. */
function seedListings(store: Store): void {
  const vacant = store.houses.rooms
    .by('tenant', MAIN_COMPANY)
    .filter(room => isLettable(room) && vacantDays(store, room) > 3)
  const then = at(store, addDays(today(store), -2) + 10 * HOUR)
  for (const room of vacant.slice(0, 8)) {
    const request = { operate: Shelving.on, empId: room.home.maintainerId }
    startJob(then, [room], [PlatformCode.website, PlatformCode.tmall], request)
  }
}

export const marketing: Area = {
  records: () => ({ listings: new Table({ room: record => record.roomId, tenant: record => record.tenantId }) }),
  seed: seedListings,
  seedAfter: ['houses'],
  handlers: [listingHandlers],
}
