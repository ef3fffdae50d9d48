import { AppointmentStatus } from '@/areas/checkIns/codes'
import { addDays, at, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { BUSY_ROOM, inRoom, type Stage, type Stories } from '../houses/seed/stage'
import { checkIn } from './actions'
import { billStay } from './billing'

export const checkInStories = {
  lodger: ({ store, people, room, signEmpId }) => {
    const begin = addDays(today(store), -15)
    const then = at(store, begin)
    const stay = checkIn(then, {
      tenantId: room.home.tenantId,
      roomId: room.id,
      customerId: people.person().id,
      begin,
      end: addDays(begin, 59),
      price: room.price,
      signEmpId,
    })
    billStay(then, stay, signEmpId)
  },
} satisfies Stories

function addAppointment({ store, people, room }: Stage, daysAhead: number, status: AppointmentStatus): void {
  const begin = addDays(today(store), daysAhead) + 10 * HOUR
  const { tenantId } = room.home
  store.appointments.add({
    id: store.newId(),
    tenantId,
    roomId: room.id,
    customerId: people.person().id,
    status,
    begin,
    end: begin + 2 * HOUR,
  })
}

export function seedAppointments(store: Store): void {
  const stage = inRoom(store, BUSY_ROOM)
  const { waiting, passed, rejected } = AppointmentStatus
  for (const [index, status] of [waiting, passed, rejected].entries()) addAppointment(stage, index, status)
}
