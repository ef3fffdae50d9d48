import type { Area } from '../../area'
import { Table } from '../../table'
import { authorizationHandlers } from './authorizations'
import { bindingHandlers } from './binding'
import { commandHandlers } from './commands'
import { configuration } from './configuration'
import { doorHandlers } from './doors'
import { lockListHandlers } from './lists'
import type { Alarm, Authorization, DoorLock, Gateway, LockDevice, Unlocking } from './model'
import { openingHandlers } from './opening'
import { peopleHandlers } from './people'
import { seedLocks } from './seed'
import { lockSettingHandlers } from './settings'

declare module '../../store' {
  interface Records {
    doorLocks: Table<DoorLock, 'room'>
    /** In a vendor's account, and on no door. */
    unboundLocks: Table<LockDevice, 'tenant'>
    lockAuths: Table<Authorization, 'lock'>
    unlockings: Table<Unlocking, 'lock'>
    lockAlarms: Table<Alarm, 'lock'>
    lockGateways: Table<Gateway, 'account'>
  }
}

const byLock = { lock: ({ lockId }: { lockId: string }) => lockId }

export const locks: Area = {
  records: () => ({
    doorLocks: new Table({ room: lock => lock.roomId }),
    unboundLocks: new Table({ tenant: lock => lock.tenantId }),
    lockAuths: new Table<Authorization, 'lock'>(byLock),
    unlockings: new Table<Unlocking, 'lock'>(byLock),
    lockAlarms: new Table<Alarm, 'lock'>(byLock),
    lockGateways: new Table({ account: gateway => gateway.authAccountId }),
  }),
  seed: seedLocks,
  seedAfter: ['houses', 'devices'],
  configuration,
  handlers: [
    doorHandlers,
    lockListHandlers,
    lockSettingHandlers,
    authorizationHandlers,
    peopleHandlers,
    openingHandlers,
    commandHandlers,
    bindingHandlers,
  ],
}
