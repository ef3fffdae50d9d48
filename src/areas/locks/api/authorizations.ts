import { change, post, type ById, type Page, type Stamp } from '@/core/endpoint'
import type { AccessPurpose, AuthStatus, AuthType, PwdType, UsageLimit } from '../codes'
import type { LockRecordQuery } from './locks'

/** Some locks take a new password only after this code has been typed on them. */
export interface ActivationInfo {
  code?: string
  invalidTime?: Stamp
}

export interface LockAuth {
  id: string
  brand: number
  status: AuthStatus
  /** `SyncStatus` */
  syncStatus: number
  authType: AuthType
  pwdType: PwdType
  pwdTypeName: string
  personName: string
  personPhone: string
  startTime: Stamp
  endTime?: Stamp
  comment: string
  /** The face's photo: a list of files as JSON. */
  fileUrl?: string
  activationInfo?: ActivationInfo
  createrName: string
  createTime: Stamp
}

export interface LockAuthStat {
  inEffectiveTotal: number
  beEffectiveTotal: number
  frozenTotal: number
  beCollectFaces: number
}

export const listLockAuths = post<LockRecordQuery, Page<LockAuth>>('/app2b/sd/door_lock/pwd_auth/list')
export const getLockAuthStat = post<ById, LockAuthStat>('/app2b/sd/door_lock/pwd_auth/list_stat')

/** Who may open, why and when. */
export interface Grant {
  authType: AuthType
  personName: string
  personPhone: string
  /** Milliseconds, or an ISO text where the vendor has set the period; a `Stamp` would turn that into milliseconds too. */
  startTime: number | string
  endTime?: number | string
  comment: string
  /** The check-in that it belongs to. */
  bizId: string
}

export interface NewLockAuth extends Grant {
  usageLimit: UsageLimit
  isSendNotify: 0 | 1
  doorLockIdList: string[]
  /** `PwdType`s, as texts. */
  pwdTypeList: string[]
  /** 1 through the network, 0 over Bluetooth. */
  isSendByNetwork?: number
  /** 1: the face is enrolled at the lock, 0: it comes from a photo. */
  isLocalAddFace?: number
  fileId?: string
}

export interface LockAuthResult {
  doorLockId: string
  isSucceed: 0 | 1
  pwdType: PwdType
  pwd?: string
  status?: AuthStatus
  startTime?: Stamp
  endTime?: Stamp
  failMsg?: string
  brand: number
  activationInfo?: ActivationInfo
  /** 1: it works only once the keys have been brought to the lock. */
  isNeedSync?: number
}

export const addDoorLockAuth = change<NewLockAuth, { authResultList: LockAuthResult[] }>(
  '/app2b/sd/door_lock/pwd_auth/add',
)
/** A key that the lock has made itself; `thirdId` is the lock's number for it. */
export interface DirectAuth extends Grant {
  lockId: string
  thirdId?: string
  pwdType: PwdType
}
export const addDirectPwdAuth = change<DirectAuth>('/app2b/sd/door_lock/add_direct_pwd_auth', { silent: true })

export interface SakuraPreCheck {
  /** 0: the person lives elsewhere. */
  isCheckIn?: number
  frozenAuthNum?: number
  startTime?: Stamp
  endTime?: Stamp
}

export const sakuraPreAdd = post<{ doorLockId: string; houseId: string; personPhone: string }, SakuraPreCheck>(
  '/app2b/sd/door_lock/pwd_auth/sakura_pre_add',
)

// Changing one

/** Some locks answer the frame that deletes the password, for the phone to write. */
export const removeDoorLockAuth = change<ById, string | undefined>('/app2b/sd/door_lock/pwd_auth/remove', {
  repeatable: true,
})
/** 0 while the lock hasn't confirmed the removal. */
export const confirmRemoveDoorLockAuth = post<ById, number>('/app2b/sd/door_lock/pwd_auth/remove/confirm', {
  fresh: true,
})
export const freezeDoorLockAuth = change<ById>('/app2b/sd/door_lock/pwd_auth/frozen', { repeatable: true })
export const unfreezeDoorLockAuth = change<ById>('/app2b/sd/door_lock/pwd_auth/unfrozen', { repeatable: true })
export const extendDoorLockAuth = change<{ doorLockId: string; doorLockPwdAuthId: string; newEndTime: Stamp }>(
  '/app2b/sd/door_lock/extended_pwd_time_limit',
)

/** The password of an authorization: never kept, never logged. */
export const viewAuthorizationPassword = post<ById & { timestamp: Stamp }, string>('/app2b/sd/door_lock/doorLockView', {
  fresh: true,
})

// Faces

export const getLockFaceFeature = post<
  { deviceId: string; personName: string; personPhone: string; faceUrl: string },
  { id?: string }
>('/app2b/sd/door_lock/get_lock_face_feature', { silent: true })
export const inviteToEnterFace = change<ById>('/app2b/sd/door_lock/door_lock_face_invite')
export const saveFacePhoto = change<{ authId: string; tenantId: string; fileUrl: string }>(
  '/app2b/sd/door_lock/door_lock_face_auth',
  { silent: true },
)

// For a moment

export const checkTempPassword = post<ById, boolean>('/app2b/sd/door_lock/get_temp_pwd_check')
export const getDoorLockTempPassword = change<ById, { pwd: string; expiredTime?: Stamp }>(
  '/app2b/sd/door_lock/get_temp_pwd',
  { repeatable: true },
)

export interface TemporaryAccessQuery {
  bizType: AccessPurpose
  pwdType: (typeof PwdType)['temporary' | 'bluetooth']
  houseId: string
  /** The person must have work to do there. */
  checkWorkorder?: 1
}

export type TemporaryAccess =
  | { isSeccess: false; failReason?: string }
  | { isSeccess: true; pwdAuthId: string; thirdPartyPwdId?: string; pwdContent?: string; endTime?: Stamp }

export const getDoorLockTempAuth = change<TemporaryAccessQuery, TemporaryAccess>('/app2b/sd/door_lock/get_temp_auth', {
  repeatable: true,
})

export interface BluetoothKey {
  /** The lock's. */
  id: string
  keyContent: string
  uuid: string
  sn: string
  mac: string
}

export const getBluetoothKeyByAuthId = post<ById, BluetoothKey>('/app2b/door_lock/get_bluetooth_key_by_auth_id', {
  fresh: true,
})

// Whom a house's doors are usually opened for

export interface CurrentRenter {
  houseCheckInName?: string
  houseCheckInPhone?: string
  houseCheckInId?: string
  contractBeginTime?: Stamp
  contractEndTime?: Stamp
}

export const getHouseCurrentRenter = post<ById, CurrentRenter | undefined>(
  '/app2b/house_pub/get_house_current_renter_info',
)

const handlersOf = (kind: string) =>
  post<ById, { handlerName: string; handlerPhone: string }[]>(`/app2b/${kind}/list_handler_by_house_id`)

/** Who has work to do in a house, by the kind of work order. */
export const listOrderHandlers = {
  repair: handlersOf('repair'),
  clean: handlersOf('clean'),
  distribution: handlersOf('distribution'),
  universal: handlersOf('universal'),
}
