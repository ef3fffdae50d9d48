/*
 * Holds the numeric and text codes that locks, authorizations and commands are exchanged in, with
 * the Chinese labels, icons and tones that some of them are shown with. Code elsewhere compares
 * against the named constants, and the lookup tables are keyed by the same codes, so a value from
 * the back end leads straight to its label. The values are a contract with the back end: they
 * can't be renumbered here alone.
 */
import type { CodeOf, StateLooks } from '@/core/codes'
import type { IconName } from '@/core/icons'

/** A lock's `type`: how it reaches the network. */
export const LockNetwork = { wifi: '101', nb: '102', lora: '103', ble: '104', gateway: '105', fourG: '106' } as const
/**
 * The constant and the type share a name: `LockNetwork.ble` is the value '104', while as a type
 * `LockNetwork` admits the listed codes. These codes are strings, unlike the numeric ones below,
 * so a strict comparison with the number 104 fails.
 */
export type LockNetwork = CodeOf<typeof LockNetwork>

/**
 * The `Record` type makes the compiler ask for an entry here as soon as a network is added above.
 */
export const lockNetworks: Record<LockNetwork, { name: string; icon: IconName }> = {
  [LockNetwork.wifi]: { name: 'Wi-Fi', icon: 'wifi' },
  [LockNetwork.nb]: { name: 'NB', icon: 'radio' },
  [LockNetwork.lora]: { name: 'LoRa', icon: 'router' },
  [LockNetwork.ble]: { name: '蓝牙', icon: 'bluetooth' },
  [LockNetwork.gateway]: { name: '网关', icon: 'router' },
  [LockNetwork.fourG]: { name: '4G', icon: 'signal' },
}

/** `onlineStatusType`: what the status bar of a list of locks narrows to. */
export const LockFilter = { online: 1, offline: 2, unopened: 3, lowPower: 4 } as const
export type LockFilter = CodeOf<typeof LockFilter>

/** `authType`: why somebody may open. */
export const AuthType = { viewing: 1, checkIn: 2, repair: 3, cleaning: 4, delivery: 5, other: 9 } as const
export type AuthType = CodeOf<typeof AuthType>

export const authTypeNames: Record<AuthType, string> = {
  [AuthType.viewing]: '看房',
  [AuthType.checkIn]: '入住',
  [AuthType.repair]: '维修',
  [AuthType.cleaning]: '保洁',
  [AuthType.delivery]: '配货',
  [AuthType.other]: '其他',
}

/** `pwdType`: with what somebody opens. */
export const PwdType = { password: 1, temporary: 2, bluetooth: 3, face: 4, fingerprint: 5, card: 6 } as const
export type PwdType = CodeOf<typeof PwdType>

/**
 * `password` and `temporary` read the same to the user and differ only in their icon, so the name
 * can't serve to tell them apart.
 */
export const pwdTypes: Record<PwdType, { name: string; icon: IconName }> = {
  [PwdType.password]: { name: '密码', icon: 'rectangle-ellipsis' },
  [PwdType.temporary]: { name: '密码', icon: 'timer' },
  [PwdType.bluetooth]: { name: '蓝牙', icon: 'bluetooth' },
  [PwdType.face]: { name: '人脸识别', icon: 'scan-face' },
  [PwdType.fingerprint]: { name: '指纹', icon: 'fingerprint-pattern' },
  [PwdType.card]: { name: '门卡', icon: 'credit-card' },
}

/** `removing`: deleted here, but the lock hasn't heard of it yet. */
export const AuthStatus = { upcoming: 1, active: 2, expired: 3, frozen: 4, removing: 5, awaitsFace: 10 } as const
/**
 * The codes jump from 5 to 10, so they can't be worked out from a position in a list.
 */
export type AuthStatus = CodeOf<typeof AuthStatus>

export const authStates: StateLooks<AuthStatus> = {
  [AuthStatus.upcoming]: { text: '待生效', tone: 'info' },
  [AuthStatus.active]: { text: '生效中', tone: 'let' },
  [AuthStatus.expired]: { text: '已过期', tone: 'off' },
  [AuthStatus.frozen]: { text: '已冻结', tone: 'overdue' },
  [AuthStatus.removing]: { text: '待删除', tone: 'due' },
  [AuthStatus.awaitsFace]: { text: '待录入人脸', tone: 'due' },
}

/** Where an occupant's period comes from. */
export const OccupantType = { contract: 1, checkIn: 2 } as const
export type OccupantType = CodeOf<typeof OccupantType>

export const UsageLimit = { untilEnd: 1, openEnded: 2 } as const
export type UsageLimit = CodeOf<typeof UsageLimit>

/** `bizType`: what a temporary password or key is taken for. */
export const AccessPurpose = { lockDetail: 0, repair: 1, cleaning: 2, other: 9 } as const
/**
 * `lockDetail` is 0 and therefore falsy: test for undefined or null, not for truth, when asking
 * whether a purpose was given.
 */
export type AccessPurpose = CodeOf<typeof AccessPurpose>

/** The commands of a lock; the number travels as `cmdScene`. */
export const lockSceneTable = {
  KEY_SYNC_NOTIFY: 6,
  KEY_SYNC: 7,
  TIME_SYNC: 8,
  BLUETOOTH_UNLOCK: 9,
  REMOTE_UNLOCK: 10,
  PULL_RECORD: 11,
  WIFI_CONFIG: 19,
  INITIALIZE: 20,
  OTA_NOTIFY: 21,
  LOCAL_ADD_CARD: 22,
  LOCAL_ADD_FP: 23,
  LOCAL_ADD_FACE: 24,
  DEL_GRANT_ADMIN: 50,
  DEL_LOCK_OF_GRANTED_TO_ME: 51,
  SET_ADMIN_PWD: 52,
  ADD_KEYBOARD_PWD: 53,
  FREEZE_PWD: 54,
  UNFREEZE_PWD: 55,
  DEL_PWD: 56,
  GET_COMM_ADDR: 5,
  LOCK_SETTINGS: 4,
  LOCK_UNBIND: 3,
  LOCK_BIND: 2,
  GET_LOCK_INFO: 1,
} as const
/**
 * The names, not the numbers. Callers pass a name such as 'KEY_SYNC' to the link, and the queue
 * looks up its number, 7, just before it asks the back end for the command.
 */
export type LockScene = keyof typeof lockSceneTable
