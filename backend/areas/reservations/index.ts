import type { Area } from '../../area'
import { Table } from '../../table'
import { reservationListHandlers } from './lists'
import type { Reservation } from './model'
import { reservationSigningHandlers } from './signing'
import { reservationLinkHandlers } from './link'

declare module '../../store' {
  interface Records {
    reservations: Table<Reservation, 'room'>
  }
}

export const reservations: Area = {
  records: () => ({ reservations: new Table({ room: reservation => reservation.roomId }) }),
  handlers: [reservationLinkHandlers, reservationSigningHandlers, reservationListHandlers],
}
