import { onScopeDispose } from 'vue'
import type { CommandTask, TaskOutcome } from '@/areas/devices/bluetooth/queue'
import { delay } from '@/areas/devices/bluetooth/timing'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { toMac } from '@/areas/devices/rules/mac'
import type { LockScene } from '../codes'
import { LOCK_NAME_PREFIX } from '../rules/locks'
import { DoorLockBleQueue } from './queue'

export interface LockAddress {
  id: string
  sn: string
  mac: string
}

const WAIT_TIME = 30_000
const TRIES_EVERY = 1000
const LOOKS_EVERY = 100

/** The Bluetooth link to one lock. It is made at its first use, and closes by itself when it has nothing to do. */
export class LockLink {
  /** An opening is still followed by its silent commands. */
  isUnlocking = false
  private isClosed = false
  private queue: DoorLockBleQueue | undefined

  constructor(private readonly lock: LockAddress) {}

  get isConnected(): boolean {
    return this.queue?.isSubscribed ?? false
  }

  /** Only what may wait its turn can be asked of the lock now. */
  get isBusy(): boolean {
    return this.isUnlocking || !!this.queue?.isBusy
  }

  private ensure(): DoorLockBleQueue {
    if (this.queue) return this.queue
    const { id, sn, mac } = this.lock
    const options = { sn: LOCK_NAME_PREFIX + sn, deviceId: toMac(mac), immediate: true }
    const queue = (this.queue = new DoorLockBleQueue({ lockId: id }, options))
    queue.addReceiveListener(({ name }) => {
      if (name !== 'not_author') return
      this.release()
      void showBluetoothPrompt()
    })
    return queue
  }

  /**
   * Tries to connect once a second, for half a minute. It is still worth a command after that, which has its own
   * time; false when Bluetooth isn't allowed or the link has been released.
   */
  async waitConnected(): Promise<boolean> {
    if (this.isClosed) return false
    const queue = this.ensure()
    for (let waited = 0; waited < WAIT_TIME && this.queue === queue && !queue.isSubscribed; waited += LOOKS_EVERY) {
      if (waited % TRIES_EVERY === 0) void queue.connect()
      await delay(LOOKS_EVERY)
    }
    return this.queue === queue
  }

  run(task: CommandTask<LockScene>): Promise<TaskOutcome> {
    return this.isClosed ? Promise.resolve({ ok: false }) : this.ensure().run(task)
  }

  /** Fails what is queued and closes the link: a lock talks to its gateway only while no phone holds it. */
  release(): void {
    const { queue } = this
    this.queue = undefined
    queue?.closeBluetooth()
  }

  /** For good: steps that were still waiting open no new link. */
  close(): void {
    this.isClosed = true
    this.release()
  }
}

const shared = new Map<string, { link: LockLink; users: Set<symbol> }>()

/** Gives the link to a lock. All screens that use one lock share it, and the last to go closes it. */
export function useLockLink(): (lock: LockAddress) => LockLink {
  const me = Symbol('user of a link')
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    for (const [id, { link, users }] of shared) {
      if (!users.delete(me) || users.size) continue
      link.close()
      shared.delete(id)
    }
  })
  return lock => {
    if (isGone) {
      const closed = new LockLink(lock)
      closed.close()
      return closed
    }
    const entry = shared.get(lock.id) ?? { link: new LockLink(lock), users: new Set() }
    shared.set(lock.id, entry)
    entry.users.add(me)
    return entry.link
  }
}
