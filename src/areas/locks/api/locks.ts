import type { OnlineStatus } from '@/areas/devices/codes'
import type { RoomDoorLock } from '@/areas/houses/api/board'
import type { DeviceSearch } from '@/areas/devices/rules/search'
import { change, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { LockFilter, LockNetwork } from '../codes'

export interface DoorLock {
  id: string
  brand: number
  sn: string
  /** Its name with the vendor. */
  custName: string
  type?: LockNetwork
  houseId: string
  housePid: string
  houseType: number
  roomName: string
  fullAddress: string
  onlineStatus?: OnlineStatus
  /** Battery, in percent. */
  power?: number
  remark: string
}

export interface DoorLockView extends DoorLock {
  /** With or without colons. */
  mac: string
  /** 1: its gateway is online. */
  gwOnlineStatus: number
  cityName?: string
  areaName?: string
  authAccountId?: string
  gwId?: string
  gwName?: string
  uuid?: string
  bindTime: Stamp
  /** Hours between two reports of the lock. */
  pwdSyncInterval?: number
  /** 1: the battery's level is old, and has to be read over Bluetooth. */
  isPowerNeedSync: 0 | 1
  /** `LockFlags` as JSON. */
  extraParam: string
}

/** Each is 1 when it holds. Among them, or in the lock itself, stands its generation. */
export interface LockFlags {
  isActivated?: number
  isInitialized?: number
  isRemoteUnlockOn?: number
  isBleUnlockOn?: number
  isLockKeyNeedSync?: number
  withCard?: number
  withFingerpriit?: number
  withFace?: number
  withKeyboard?: number
  withBle?: number
  /** Why the lock can't be used any longer. */
  invalidReason?: string
}

export interface DoorLockCriteria extends DeviceSearch {
  id?: string
  brand?: number | string | null
  bindTimeBegin?: Day
  bindTimeEnd?: Day
  onlineStatusType?: LockFilter | null
  unlockedDays?: number | null
  sort?: string
  order?: string
}

export interface DoorLockStat {
  total: number
  onlineTotal: number
  offlineTotal: number
  lowPowerTotal: number
  threeDaysUnlockedTotal: number
}

export const listDoorLocks = post<DoorLockCriteria & PageQuery, Page<DoorLock>>('/app2b/sd/door_lock/list')
export const getDoorLockListStat = post<DoorLockCriteria, DoorLockStat>('/app2b/sd/door_lock/list_stat')
export const viewDoorLock = post<ById, DoorLockView>('/app2b/sd/door_lock/view')

export interface LockRecordQuery extends PageQuery {
  doorLockId: string
}

export interface UnlockRecord {
  id: string
  time: Stamp
  /** "密码开锁", "远程开锁" … */
  wayName: string
  personName: string
  personPhone: string
}

export interface AlarmRecord {
  id: string
  time: Stamp
  content: string
}

export const listUnlockRecords = post<LockRecordQuery, Page<UnlockRecord>>('/app2b/sd/door_lock/list_unlock_record', {
  fresh: true,
})
export const listAlarmRecords = post<LockRecordQuery, Page<AlarmRecord>>('/app2b/sd/door_lock/list_alarm_record')

/** A room of a house, or its main door, with the lock that it has. */
export interface HouseDoorLock {
  /** Of a centralized house only its locks tell it. */
  houseId: string
  roomName: string
  isBindDoorLock: 0 | 1
  /** 0 where the door leads to no room of its own. */
  houseStatus: number
  /** Told of shared houses only. */
  houseStatusName?: string
  doorLockId?: string
  /** 0 also where there is none. */
  brand?: number
  brandName?: string
  onlineStatus?: number
  onlineStatusName?: string
  power?: number
  doorLock?: Omit<RoomDoorLock, 'power'> & { power?: number; houseId?: string }
}

/** Of a shared house the lock's facts stand beside those of its door. */
const withLock = ({ doorLockId: id, ...door }: HouseDoorLock): HouseDoorLock => {
  const { brand = 0, brandName = '', onlineStatus = 0, onlineStatusName = '', power } = door
  const doorLock = { id: id ?? '', brand, brandName, onlineStatus, onlineStatusName, power }
  return { ...door, ...(id && { doorLockId: id, doorLock }) }
}

export const listHouseDoorLocks = post<ById, HouseDoorLock[]>('/app2b/house_decentralized/list_house_door_lock', {
  read: doors => (doors as HouseDoorLock[]).map(withLock),
})
export const listCentralizedHouseDoorLocks = post<ById, HouseDoorLock[]>(
  '/app2b/house_centralized/list_house_door_lock_by_house_pid',
)

// Opening

export const remoteOpenDoorLock = change<ById>('/app2b/sd/door_lock/remote_open')
/** True once a 4G lock has fetched the remote opening and carried it out. */
export const getRemoteUnlockResult = post<ById, boolean>('/app2b/sd/door_lock/get_non_realtime_remote_unlock_resp', {
  fresh: true,
  silent: true,
})

// Setting up

export const editDoorLock = change<{ id: string; gwId?: string; uuid?: string; custName?: string }>(
  '/app2b/sd/door_lock/edit',
)
export const editDoorLockRemark = change<{ id: string; remark: string }>('/app2b/sd/door_lock/edit_remark', {
  repeatable: true,
})
export const editDoorLockSettings = change<ById & Pick<LockFlags, 'isRemoteUnlockOn' | 'isBleUnlockOn'>>(
  '/app2b/sd/door_lock/settings_edit',
  { repeatable: true },
)
export const editSyncInterval = change<{ doorLockIdList: string[]; pwdSyncInterval: number }>(
  '/app2b/sd/door_lock/pwd_sync_interval_edit',
  { repeatable: true },
)
export const unbindDoorLock = change<ById>('/app2b/sd/door_lock/unbind')

/** The password of a plain lock, which the platform only keeps a note of. */
export const viewPlainPassword = post<ById, string>('/app2b/sd/door_lock/pwd_view', { fresh: true })
export const editPlainPassword = change<{ id: string; pwd: string }>('/app2b/sd/door_lock/pwd_edit')

/** 1: the change hasn't reached the lock, and has to be brought there. */
export interface NeedsSync {
  isNeedBleSync: 0 | 1
}

export const editAdminPassword = change<{ doorLockIdList: string[]; adminPwd: string }>(
  '/app2b/sd/door_lock/pwd_auth/admin_pwd_edit',
)
export const editLumioAdminPassword = change<{ doorLockId: string; adminPwd: string }, NeedsSync>(
  '/app2b/sd/door_lock/pwd_auth/admin_pwd_edit_single',
)

export const syncDoorLockInfo = change<ById>('/app2b/sd/door_lock/sync_info', { repeatable: true })
export const syncDoorLockKeysByNetwork = change<ById, NeedsSync>('/app2b/sd/door_lock/key_network_sync', {
  silent: true,
  repeatable: true,
})
