import type { Area } from '../../area'
import { Table } from '../../table'
import { billOpenStays } from './billing'
import { documentHandlers } from './documents'
import { editingHandlers } from './editing'
import { checkInListHandlers } from './lists'
import type { CheckIn } from './model'
import { operationHandlers } from './operations'
import { registrationHandlers } from './registration'
import { seedStays } from './seedStays'
import { viewHandlers } from './views'
import { configuration } from './configuration'

declare module '../../store' {
  interface Records {
    checkIns: Table<CheckIn, 'room'>
  }
}

export const checkIns: Area = {
  records: () => ({
    checkIns: new Table({ room: checkIn => checkIn.roomId }),
  }),
  seed: seedStays,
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
  ],
}
