import { change, post, type ById, type Page, type PageQuery } from '@/core/endpoint'

export interface BindResult {
  deviceId: string
  isSuccess: boolean
  /** 1 bound at the place that `message` names, 2 bound by another company. */
  failType?: number
  message?: string
}

export interface LockBinding {
  authAccountId?: string
  brand: number
  houseInfo: { houseId: string }
  /** The lock that this one replaces. */
  originLockId?: string
  starLock?: { uuid: string; remark?: string }
}

export const bindDoorLock = change<LockBinding, BindResult>('/app2b/sd/door_lock/single_bind')
export const batchBindDoorLocks = change<
  object,
  { successTotal: number; failTotal: number; failHouseIdList: string[] }
>('/app2b/sd/door_lock/batch_bind')
/** Whether the vendor account knows the lock. */
export const getStarLockStatus = post<{ authAccountId: string; deviceUid: string }, { isExist: boolean }>(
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

// Vendors

export interface VendorLock {
  id: string
  /** 1: bound already. */
  isBound: number
}

export type VendorQuery = PageQuery & { authAccountId: string }

export const listPullVendorLocks = {
  adel: post<VendorQuery, Page<VendorLock>>('/app2b/sd/door_lock/list_pull_adel_lock'),
  sakura: post<VendorQuery, Page<VendorLock>>('/app2b/sd/door_lock/list_pull_sakura_lock'),
  nation: post<VendorQuery, Page<VendorLock>>('/app2b/sd/door_lock/list_pull_nation_lock'),
  ruiwei: post<VendorQuery, Page<VendorLock>>('/app2b/sd/door_lock/list_pull_ruiwei_lock'),
}
/** These have the back end fetch the account's devices from its vendor. */
export const syncScienerDevices = change<ById>('/app2b/sd/sciener/device_sync')
export const syncStarDevices = change<ById>('/app2b/sd/star/device_sync')
export const syncLeqiDevices = change<ById>('/app2b/sd/leqi/device_sync')
/** True when the vendor accepts the device's number. */
export const registerVooctDevice = change<{ accountId: string; imei: string }, boolean>(
  '/app2b/sd/vooct/device_register',
)

export interface LeqiGateway {
  deviceId: string
  deviceName: string
}

export const listLeqiGateways = post<{ authAccountId: string }, LeqiGateway[]>('/app2b/sd/leqi/list_gateway')
