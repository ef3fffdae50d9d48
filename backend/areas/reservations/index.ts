import type { Area } from '../../area'
import { Table } from '../../table'
import { lapseUnpaid } from './actions'
import { bookingHandlers } from './booking'
import { configuration } from './configuration'
import { reservationListHandlers } from './lists'
import type { QueueEntry, Reservation } from './model'
import { operationHandlers } from './operations'
import { queueHandlers, seedQueue } from './queue'
import { seedEndings } from './seedEndings'

declare module '../../store' {
  interface Records {
    reservations: Table<Reservation, 'room'>
    roomQueue: Table<QueueEntry, 'room'>
  }
}

export const reservations: Area = {
  records: () => ({
    reservations: new Table({ room: reservation => reservation.roomId }),
    roomQueue: new Table({ room: entry => entry.roomId }),
  }),
  seed(store) {
    seedEndings(store)
    seedQueue(store)
  },
  seedAfter: ['houses', 'approvals'],
  catchUp: lapseUnpaid,
  configuration,
  handlers: [reservationListHandlers, bookingHandlers, operationHandlers, queueHandlers],
}
