/*
 * Plugs applications into the backend: a table indexed by room, the request handlers, and sample
 * data that needs the houses and check-ins to be there first.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import type { Application } from './model'
import { seedApplications } from './seed'
import { applicationHandlers } from './handling'

declare module '../../store' {
  interface Records {
    applications: Table<Application, 'room'>
  }
}

export const afterRent: Area = {
  records: () => ({ applications: new Table({ room: application => application.roomId }) }),
  seed: seedApplications,
  seedAfter: ['houses', 'checkIns'],
  handlers: [applicationHandlers],
}
