import type { Area } from '../../area'
import { Table } from '../../table'
import { appointmentHandlers } from './appointments'
import { billOpenStays } from './billing'
import { documentHandlers } from './documents'
import { editingHandlers } from './editing'
import { checkInListHandlers } from './lists'
import type { Appointment, CheckIn } from './model'
import { operationHandlers } from './operations'
import { registrationHandlers } from './registration'
import { seedAppointments } from './seed'
import { seedStays } from './seedStays'
import { viewHandlers } from './views'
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
  seed(store) {
    seedAppointments(store)
    seedStays(store)
  },
  seedAfter: ['houses', 'approvals'],
  catchUp: billOpenStays,
  configuration,
  handlers: [
    checkInListHandlers,
    viewHandlers,
    registrationHandlers,
    editingHandlers,
    operationHandlers,
    documentHandlers,
    appointmentHandlers,
  ],
}
