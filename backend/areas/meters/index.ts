import type { Area } from '../../area'
import { Table } from '../../table'
import { meterListHandlers } from './lists'
import type { Meter } from './model'
import { readingHandlers } from './readings'
import { meterSearchHandlers } from './search'
import { seedMeters } from './seed'

declare module '../../store' {
  interface Records {
    meters: Table<Meter, 'room'>
  }
}

export const meters: Area = {
  records: () => ({ meters: new Table({ room: meter => meter.roomId }) }),
  seed: seedMeters,
  seedAfter: ['houses'],
  handlers: [meterListHandlers, readingHandlers, meterSearchHandlers],
}
