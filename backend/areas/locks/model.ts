import type { ActivationInfo } from '@/areas/locks/api/authorizations'
import type { AuthType, LockNetwork, PwdType } from '@/areas/locks/codes'
import type { DeviceFault } from '@/platform/radio/simulated'
import type { Told } from '../devices/grants'
import type { VendorDevice } from '../devices/model'

/** A lock as its vendor knows it, bound or not. */
export interface LockDevice extends VendorDevice {
  /** Twelve digits. */
  mac: string
  type?: LockNetwork
  power: number
  /** Only Lumio locks are ever without these. */
  isActivated: boolean
  isInitialized: boolean
  adminPwd?: string
  /** How it behaves over the simulated Bluetooth. */
  fault?: DeviceFault
}

export interface DoorLock extends LockDevice {
  roomId: string
  bindTime: number
  remark: string
  /** Of a plain lock. */
  pwd?: string
  /** Of a Leqi lock: its gateway, and its id there. */
  gwId?: string
  uuid?: string
  isRemoteUnlockOn: boolean
  isBleUnlockOn: boolean
  isAdminPwdSynced: boolean
  /** Its battery has been read since it was last opened. */
  isPowerRead: boolean
  syncHours: number
  /** A 4G lock fetches a remote opening when it next wakes; without `doneAt` it sleeps through it. */
  remoteOpening?: { expiry: number; doneAt?: number }
}

export interface Authorization extends Told {
  id: string
  lockId: string
  authType: AuthType
  pwdType: PwdType
  personName: string
  personPhone: string
  begin: number
  end?: number
  /** It was given for the whole stay, and follows that when it is extended. */
  lastsWithStay: boolean
  comment: string
  /** The stay or the contract under which its person lives there. */
  bizId: string
  pwd?: string
  /** The lock's own number for the key. */
  thirdId: string
  fileUrl?: string
  activationInfo?: ActivationInfo
  isFrozen: boolean
  awaitsFace: boolean
  /** Deleted, but the lock still knows it. */
  isRemoving: boolean
  /** A Bluetooth key for one opening, which no list shows. */
  isPassing: boolean
  empId: string
  createTime: number
}

export interface Unlocking {
  id: string
  lockId: string
  time: number
  wayName: string
  personName: string
  personPhone: string
  /** Only the lock knows of it, until its records are pulled over Bluetooth. */
  isInLock: boolean
}

export interface Alarm {
  id: string
  lockId: string
  time: number
  content: string
}

export interface Gateway {
  id: string
  authAccountId: string
  name: string
  /** The vendor has it, and the next synchronisation brings it. */
  isNew: boolean
}
