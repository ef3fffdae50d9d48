import type { Area } from '../../area'
import { Table } from '../../table'
import { doorHandlers } from './doors'
import type { DoorLock } from './model'
import { seedLocks } from './seed'
import { configuration } from './configuration'

declare module '../../store' {
  interface Records {
    doorLocks: Table<DoorLock, 'room'>
  }
}

export const locks: Area = {
  records: () => ({ doorLocks: new Table({ room: lock => lock.roomId }) }),
  seed: seedLocks,
  seedAfter: ['houses'],
  configuration,
  handlers: [doorHandlers],
}
