import { houseBookList, listHouseReservations, type BookEntry } from '@/areas/reservations/api'
import { bookStates } from '@/areas/reservations/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { newestFirst } from '../../queries'
import { auditOf } from '../approvals/state'
import { findRoom, scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { bookStatus, openReservations } from './actions'
import type { Reservation } from './model'

export function toBooking(context: Context, reservation: Reservation): BookEntry {
  const { store, me } = context
  const { id, signDate, money, createTime } = reservation
  const { name, phone, gender, certificateType, certificateNo } = customerOf(store, reservation)
  const status = bookStatus(store, reservation)
  return {
    ...auditOf(store, me, id),
    ...placeOf(store, reservation.roomId),
    id,
    gender,
    name,
    phone: phoneFor(me, 'reservation', phone),
    certificateType,
    certificateNo,
    bookStatus: status,
    bookStatusName: bookStates[status].text,
    signDate,
    money,
    createTime,
    picList: [],
  }
}

export const reservationListHandlers = [
  ...withRight('mk_house_book', [
    answer(houseBookList, (query, context) => {
      const reservations = scopeOf(context, query).flatMap(id => context.store.reservations.by('room', id))
      return newestFirst(reservations).map(reservation => toBooking(context, reservation))
    }),
  ]),
  answer(listHouseReservations, ({ houseId }, context) =>
    openReservations(context.store, findRoom(context, houseId).id).map(reservation => toBooking(context, reservation)),
  ),
]
