import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'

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

export const listDoorLocks = (query: DoorLockQuery) => apiPost<Page<DoorLock>>('/app2b/sd/door_lock/list', query)
export const getDoorLockListStat = (query: DoorLockQuery) =>
  apiPost<DoorLockStat>('/app2b/sd/door_lock/list_stat', query)
export const editDoorLock = (lock: { id: string; gwId?: string; uuid?: string }) =>
  apiChange('/app2b/sd/door_lock/edit', lock)
export const editDoorLockRemark = (body: { id: string; remark: string }) =>
  apiChange('/app2b/sd/door_lock/edit_remark', body)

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

export const listHouseDoorLocks = (housePid: string) =>
  apiPost<HouseDoorLock[]>('/app2b/house_decentralized/list_house_door_lock', { id: housePid })
export const listCentralizedHouseDoorLocks = (housePid: string) =>
  apiPost<HouseDoorLock[]>('/app2b/house_centralized/list_house_door_lock_by_house_pid', { id: housePid })

// Who may open. `silent`: the screen tells what went wrong itself.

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

export const addDoorLockAuth = (authorization: object, silent = false) =>
  apiChange<{ authResultList: LockAuthResult[] }>('/app2b/sd/door_lock/pwd_auth/add', authorization, { silent })
/** Some locks answer the command that deletes the password. */
export const removeDoorLockAuth = (change: LockAuthChange, silent = false) =>
  apiChange<string | undefined>('/app2b/sd/door_lock/pwd_auth/remove', change, { silent })
/** 0 while the lock hasn't confirmed the removal. */
export const confirmRemoveDoorLockAuth = (id: string) =>
  apiPost<number>('/app2b/sd/door_lock/pwd_auth/remove/confirm', { id }, { fresh: true })
export const freezeDoorLockAuth = (change: LockAuthChange, silent = false) =>
  apiChange('/app2b/sd/door_lock/pwd_auth/frozen', change, { silent })
export const unfreezeDoorLockAuth = (change: LockAuthChange, silent = false) =>
  apiChange('/app2b/sd/door_lock/pwd_auth/unfrozen', change, { silent })

/** The password of an authorisation: never kept, never logged. */
export const viewAuthorizationPassword = (id: string) =>
  apiPost<string>('/app2b/sd/door_lock/doorLockView', { id, timestamp: Date.now() }, { fresh: true })
export const getDoorLockTempPassword = (id: string) =>
  apiPost<{ pwd: string; expiredTime?: number }>('/app2b/sd/door_lock/get_temp_pwd', { id }, { fresh: true })

export interface TemporaryAccess {
  isSeccess: boolean
  failReason?: string
  pwdAuthId: string
  thirdPartyPwdId?: string
  pwdContent?: string
  endTime?: number
}

/** `pwdType` 2 asks for a password, 3 for a Bluetooth key. */
export const getDoorLockTempAuth = (query: { bizType: number; pwdType: 2 | 3; houseId: string; checkWorkorder?: 1 }) =>
  apiPost<TemporaryAccess>('/app2b/sd/door_lock/get_temp_auth', query, { fresh: true })

export interface BluetoothKey {
  id: string
  keyContent: string
  uuid: string
  sn: string
  mac: string
}

export const getBluetoothKeyByAuthId = (authorizationId: string) =>
  apiPost<BluetoothKey>('/app2b/door_lock/get_bluetooth_key_by_auth_id', { id: authorizationId }, { fresh: true })

export const remoteOpenDoorLock = (id: string) => apiPost('/app2b/sd/door_lock/remote_open', { id }, { fresh: true })
export const syncDoorLockInfo = (id: string, silent = false) =>
  apiChange('/app2b/sd/door_lock/sync_info', { id }, { silent })
/** `isNeedBleSync` 1: the keys didn't reach the lock and need Bluetooth. */
export const syncDoorLockKeysByNetwork = (id: string) =>
  apiChange<{ isNeedBleSync: number }>('/app2b/sd/door_lock/key_network_sync', { id }, { silent: true })

// Binding

export interface BindResult {
  deviceId: string
  isSuccess: boolean
  /** 1 bound at the place that `message` names, 2 bound by another company. */
  failType?: number
  message?: string
}

export const bindDoorLock = (binding: object) => apiChange<BindResult>('/app2b/sd/door_lock/single_bind', binding)
export const batchBindDoorLocks = (binding: object) =>
  apiChange<{ successTotal: number; failTotal: number; failHouseIdList: string[] }>(
    '/app2b/sd/door_lock/batch_bind',
    binding,
  )
/** Whether the vendor account knows the lock. */
export const getStarLockStatus = (query: { authAccountId: string; deviceUid: string }) =>
  apiPost<{ isExist: boolean }>('/app2b/sd/door_lock/star/v2/get_lock_status', query, { fresh: true })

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

const vendorLockPaths = {
  adel: '/app2b/sd/door_lock/list_pull_adel_lock',
  sakura: '/app2b/sd/door_lock/list_pull_sakura_lock',
  nation: '/app2b/sd/door_lock/list_pull_nation_lock',
  ruiwei: '/app2b/sd/door_lock/list_pull_ruiwei_lock',
}

export const listPullVendorLocks = (vendor: keyof typeof vendorLockPaths, query: VendorQuery) =>
  apiPost<Page<VendorLock>>(vendorLockPaths[vendor], query)
export const listDeviceAuthAccounts = () => apiPost<DeviceAuthAccount[]>('/app2b/sd/auth_account/list_simple_all')
/** These have the back end fetch the account's devices from its vendor. */
export const syncScienerDevices = (accountId: string) => apiChange('/app2b/sd/sciener/device_sync', { id: accountId })
export const syncStarDevices = (accountId: string) => apiChange('/app2b/sd/star/device_sync', { id: accountId })
export const syncLeqiDevices = (accountId: string) => apiChange('/app2b/sd/leqi/device_sync', { id: accountId })
/** True when the vendor accepts the device's number. */
export const registerVooctDevice = (device: { accountId: string; imei: string }) =>
  apiChange<boolean>('/app2b/sd/vooct/device_register', device)
