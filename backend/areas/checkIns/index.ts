import type { Area } from '../../area'
import { Table } from '../../table'
import { appointmentHandlers } from './appointments'
import { checkInListHandlers } from './lists'
import type { Appointment, CheckIn } from './model'
import { seedAppointments } from './seed'
import { configuration } from './configuration'

declare module '../../store' {
  interface Records {
    checkIns: Table<CheckIn, 'room'>
    appointments: Table<Appointment, 'room'>
  }
}

export const checkIns: Area = {
  records: () => ({
    checkIns: new Table({ room: checkIn => checkIn.roomId }),
    appointments: new Table({ room: appointment => appointment.roomId }),
  }),
  seed: seedAppointments,
  seedAfter: ['houses'],
  configuration,
  handlers: [checkInListHandlers, appointmentHandlers],
}
