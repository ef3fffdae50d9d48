import { CommandQueue, type Relay } from '@/areas/devices/bluetooth/queue'
import type { TransportOptions } from '@/areas/devices/bluetooth/link'
import { update } from '@/core/copy'
import { lockCommandGenerate, lockCommandResponse } from '../api/commands'
import { lockSceneTable, type LockScene } from '../codes'

/** Which lock the back end is to think of. */
interface LockIdentity {
  /** Empty until the lock is bound. */
  lockId: string
  /** The vendor account under which an unbound lock is handled. */
  authAccountId?: string
  /** These the back end names with every command. */
  preLockId?: string
  deviceId?: string
}

const relayFor = (lock: LockIdentity): Relay<LockScene> => ({
  wifiScene: lockSceneTable.WIFI_CONFIG,
  doneWithoutFrame: ['KEY_SYNC', 'PULL_RECORD'],
  respondsAlways: true,
  async generate({ sceneKey, extraParam }) {
    if (sceneKey === 'KEY_SYNC' && !lock.lockId) return {}
    const reply = await lockCommandGenerate({ cmdScene: lockSceneTable[sceneKey], id: lock.lockId, extraParam })
    const told = reply.data?.extraParam
    if (told) update(lock, { preLockId: told.preLockId, deviceId: told.deviceId })
    return reply
  },
  respond(respContent) {
    const { lockId: id, preLockId, deviceId, authAccountId } = lock
    const extraParam = id ? undefined : { authAccountId }
    return lockCommandResponse({ respContent, id, preLockId, deviceId, extraParam }).catch(() => ({}))
  },
})

/** The commands of one Lumio lock. */
export class DoorLockBleQueue extends CommandQueue<LockScene> {
  readonly identity: LockIdentity

  constructor(identity: LockIdentity, options?: TransportOptions) {
    super(relayFor(identity), { ...options, farewell: 'AA010827000084CC' })
    this.identity = identity
  }
}
