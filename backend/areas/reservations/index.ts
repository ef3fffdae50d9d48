import type { Area } from '../../area'
import { Table } from '../../table'
import { lapseUnpaid } from './actions'
import { bookingHandlers } from './booking'
import { configuration } from './configuration'
import { reservationListHandlers } from './lists'
import type { Reservation } from './model'
import { operationHandlers } from './operations'
import { seedEndings } from './seedEndings'

declare module '../../store' {
  interface Records {
    reservations: Table<Reservation, 'room'>
    /** Their approvals still show them. */
    removedReservations: Table<Reservation>
  }
}

export const reservations: Area = {
  records: () => ({
    reservations: new Table({ room: reservation => reservation.roomId }),
    removedReservations: new Table({}),
  }),
  seed: seedEndings,
  seedAfter: ['houses', 'approvals'],
  catchUp: lapseUnpaid,
  configuration,
  handlers: [reservationListHandlers, bookingHandlers, operationHandlers],
}
