/*
 * Answers a query for the check-in applications of one room. The room is found through the query's
 * `houseId`, its appointments become rows for the client, and `page` then serves what the query
 * asks for. Both steps run behind the right that is passed to `withRight`.
 */
import { checkInApplyList, type CheckInApply } from '@/areas/checkIns/api'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import type { Appointment } from './model'

function toAppointment({ store, me }: Context, appointment: Appointment): CheckInApply {
  const { id, status, begin, end, roomId } = appointment
  // `phoneFor` is given `me`, so the phone in a row can depend on who asks.
  const { gender, name, phone } = customerOf(store, appointment)
  return {
    id,
    status,
    gender,
    applyName: name,
    applyPhone: phoneFor(me, 'appointment', phone),
    beginTime: begin,
    endTime: end,
    fullAddress: placeOf(store, roomId).fullAddress,
  }
}

export const appointmentHandlers = withRight('mk_room_check_in_apply_ck', [
  answer(checkInApplyList, (query, context) => {
    const appointments = context.store.appointments.by('room', findRoom(context, query.houseId).id)
    return page(
      appointments.map(appointment => toAppointment(context, appointment)),
      query,
    )
  }),
])
