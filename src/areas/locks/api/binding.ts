import type { BatchResult, BindRequest, BindResult, SingleBinding } from '@/areas/devices/api/binding'
import { change, post, type ById, type Stamp } from '@/core/endpoint'

export interface LockBinding extends SingleBinding {
  /** The lock that this one replaces. */
  originLockId?: string
}

export const bindDoorLock = change<LockBinding, BindResult>('/app2b/sd/door_lock/single_bind')
export const batchBindDoorLocks = change<BindRequest, BatchResult>('/app2b/sd/door_lock/batch_bind')

export interface StarLockStatus {
  /** The vendor account knows the lock. */
  isExist: boolean
  isRecentOnline?: boolean
  /** Missing for a lock that has never joined a network, or where the gateway doesn't tell. */
  recentOnlineTime?: Stamp
}

export const getStarLockStatus = post<{ authAccountId: string; deviceUid: string }, StarLockStatus>(
  '/app2b/sd/door_lock/star/v2/get_lock_status',
  { fresh: true },
)

export interface SerialCheck {
  /** The serial number is that of a lock that can be bound here. */
  isValid: boolean
  isBound: boolean
  /** The account that has bound it. */
  adminAccount?: string
}

export const verifyLockSerial = post<
  { brand: number; authAccountId: string; sn: string; bleAdvertiseData: string },
  SerialCheck
>('/app2b/sd/door_lock/sn_verify')

/** True when the vendor accepts the device's number. */
export const registerVooctDevice = change<{ accountId: string; imei: string }, boolean>(
  '/app2b/sd/vooct/device_register',
  { repeatable: true },
)

export interface LeqiGateway {
  deviceId: string
  deviceName: string
}

export const listLeqiGateways = post<{ authAccountId: string }, LeqiGateway[]>('/app2b/sd/leqi/list_gateway')
/** Has the back end fetch the account's gateways from the vendor. */
export const syncLeqiDevices = change<ById>('/app2b/sd/leqi/device_sync')
