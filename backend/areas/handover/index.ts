import type { Area } from '../../area'
import { Table } from '../../table'
import { confirmationHandlers } from './confirmation'
import { handoverHandlers } from './handlers'
import type { Handover } from './model'
import { seedHandovers } from './seed'
import { severalHousesHandlers } from './severalHouses'

declare module '../../store' {
  interface Records {
    handovers: Table<Handover, 'record' | 'room'>
  }
}

export const handover: Area = {
  records: () => ({ handovers: new Table({ record: one => one.bizId, room: one => one.roomId }) }),
  seed: seedHandovers,
  seedAfter: ['goods', 'houses', 'meters'],
  handlers: [handoverHandlers, severalHousesHandlers, confirmationHandlers],
}
