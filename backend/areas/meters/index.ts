import type { Area } from '../../area'
import { Table } from '../../table'
import { meterListHandlers } from './lists'
import type { Meter, MeterDevice } from './model'
import { readingHandlers } from './readings'
import { meterSearchHandlers } from './search'
import { seedMeters } from './seed'
import { meterViewHandlers } from './views'

declare module '../../store' {
  interface Records {
    meters: Table<Meter, 'room'>
    /** In a vendor's account, and in no house. */
    unboundMeters: Table<MeterDevice>
  }
}

export const meters: Area = {
  records: () => ({ meters: new Table({ room: meter => meter.roomId }), unboundMeters: new Table({}) }),
  seed: seedMeters,
  seedAfter: ['houses'],
  handlers: [meterListHandlers, readingHandlers, meterSearchHandlers, meterViewHandlers],
}
