import { change, post, type ById, type Page, type PageQuery } from '@/core/endpoint'

export interface DoorLock {
  id: string
  brand: number
  brandName: string
  houseId: string
  housePid: string
  roomName: string
  onlineStatus: number
  onlineStatusName: string
  /** Battery, in percent. */
  power?: number
  sn?: string
  mac?: string
  type?: string
}

export interface DoorLockQuery extends PageQuery {
  id?: string
  brand?: number | string | null
  fuzzyKeyword?: string
  fuzzyQueryType?: number
  onlineStatusType?: number | null
  unlockedDays?: number | null
  contractId?: string
}

export interface DoorLockStat {
  total: number
  onlineTotal: number
  offlineTotal: number
  lowPowerTotal: number
  threeDaysUnlockedTotal: number
}

export const listDoorLocks = post<DoorLockQuery, Page<DoorLock>>('/app2b/sd/door_lock/list')
export const getDoorLockListStat = post<DoorLockQuery, DoorLockStat>('/app2b/sd/door_lock/list_stat')
export const editDoorLock = change<{ id: string; gwId?: string; uuid?: string }>('/app2b/sd/door_lock/edit')
export const editDoorLockRemark = change<{ id: string; remark: string }>('/app2b/sd/door_lock/edit_remark')

/** A room of a house, or its main door, with the lock that it has. */
export interface HouseDoorLock {
  houseId: string
  roomName: string
  isBindDoorLock: number
  houseStatus: number
  houseStatusName?: string
  doorLockId?: string
  /** 0: none. */
  brand?: number
  brandName?: string
  onlineStatus?: number
  onlineStatusName?: string
  doorLock?: DoorLock
}

export const listHouseDoorLocks = post<ById, HouseDoorLock[]>('/app2b/house_decentralized/list_house_door_lock')
export const listCentralizedHouseDoorLocks = post<ById, HouseDoorLock[]>(
  '/app2b/house_centralized/list_house_door_lock_by_house_pid',
)

// Who may open

export interface LockAuthResult {
  doorLockId: string
  isSucceed: boolean
  pwdType: number
  pwd?: string
  status: number
  startTime?: number
  endTime?: number
  failMsg?: string
  brand: number
  isNeedSync?: number
}

export interface LockAuthChange {
  /** The authorisation's. */
  id: string
  /** 0: the lock was changed over Bluetooth already, only keep the record. */
  isNeedOperation?: 0 | 1
}

export const addDoorLockAuth = change<object, { authResultList: LockAuthResult[] }>('/app2b/sd/door_lock/pwd_auth/add')
/** Some locks answer the command that deletes the password. */
export const removeDoorLockAuth = change<LockAuthChange, string | undefined>('/app2b/sd/door_lock/pwd_auth/remove')
/** 0 while the lock hasn't confirmed the removal. */
export const confirmRemoveDoorLockAuth = post<ById, number>('/app2b/sd/door_lock/pwd_auth/remove/confirm', {
  fresh: true,
})
export const freezeDoorLockAuth = change<LockAuthChange>('/app2b/sd/door_lock/pwd_auth/frozen')
export const unfreezeDoorLockAuth = change<LockAuthChange>('/app2b/sd/door_lock/pwd_auth/unfrozen')

/** The password of an authorisation: never kept, never logged. */
export const viewAuthorizationPassword = post<ById & { timestamp: number }, string>(
  '/app2b/sd/door_lock/doorLockView',
  { fresh: true },
)
export const getDoorLockTempPassword = post<ById, { pwd: string; expiredTime?: number }>(
  '/app2b/sd/door_lock/get_temp_pwd',
  { fresh: true },
)

export interface TemporaryAccess {
  isSeccess: boolean
  failReason?: string
  pwdAuthId: string
  thirdPartyPwdId?: string
  pwdContent?: string
  endTime?: number
}

/** `pwdType` 2 asks for a password, 3 for a Bluetooth key. */
export const getDoorLockTempAuth = post<
  { bizType: number; pwdType: 2 | 3; houseId: string; checkWorkorder?: 1 },
  TemporaryAccess
>('/app2b/sd/door_lock/get_temp_auth', { fresh: true })

export interface BluetoothKey {
  id: string
  keyContent: string
  uuid: string
  sn: string
  mac: string
}

export const getBluetoothKeyByAuthId = post<ById, BluetoothKey>('/app2b/door_lock/get_bluetooth_key_by_auth_id', {
  fresh: true,
})

export const remoteOpenDoorLock = post<ById>('/app2b/sd/door_lock/remote_open', { fresh: true })
export const syncDoorLockInfo = change<ById>('/app2b/sd/door_lock/sync_info')
/** `isNeedBleSync` 1: the keys didn't reach the lock and need Bluetooth. */
export const syncDoorLockKeysByNetwork = change<ById, { isNeedBleSync: number }>(
  '/app2b/sd/door_lock/key_network_sync',
  { silent: true },
)

// Binding

export interface BindResult {
  deviceId: string
  isSuccess: boolean
  /** 1 bound at the place that `message` names, 2 bound by another company. */
  failType?: number
  message?: string
}

export const bindDoorLock = change<object, BindResult>('/app2b/sd/door_lock/single_bind')
export const batchBindDoorLocks = change<
  object,
  { successTotal: number; failTotal: number; failHouseIdList: string[] }
>('/app2b/sd/door_lock/batch_bind')
/** Whether the vendor account knows the lock. */
export const getStarLockStatus = post<{ authAccountId: string; deviceUid: string }, { isExist: boolean }>(
  '/app2b/sd/door_lock/star/v2/get_lock_status',
  { fresh: true },
)

// Vendors

export interface DeviceAuthAccount {
  id: string
  brand: number
  thirdPartyAccountId: string
  comment?: string
}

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
export const listDeviceAuthAccounts = post<void, DeviceAuthAccount[]>('/app2b/sd/auth_account/list_simple_all')
/** These have the back end fetch the account's devices from its vendor. */
export const syncScienerDevices = change<ById>('/app2b/sd/sciener/device_sync')
export const syncStarDevices = change<ById>('/app2b/sd/star/device_sync')
export const syncLeqiDevices = change<ById>('/app2b/sd/leqi/device_sync')
/** True when the vendor accepts the device's number. */
export const registerVooctDevice = change<{ accountId: string; imei: string }, boolean>(
  '/app2b/sd/vooct/device_register',
)
