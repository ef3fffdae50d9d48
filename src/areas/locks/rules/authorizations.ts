/*
 * Holds the rules for authorizations: what may be done with one, whether it can be extended, and
 * how its password and validity read as text. The small predicates at the top feed the `when`
 * conditions of the menu entries, from which `authOperations` builds the menu for the marks the
 * user holds. The functions further down are independent of the menu and turn times and codes into
 * wording. Nothing here sends a request or keeps state.
 */
import { SyncStatus } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { daysBetween, formatMoment, formatPeriod, type DateValue } from '@/core/date'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import type { ActivationInfo, LockAuth } from '../api/authorizations'
import { AuthStatus, AuthType, PwdType } from '../codes'
import { lockCan } from './abilities'

/**
 * Bluetooth keys, faces, fingerprints and cards are no passwords in this sense, while temporary
 * passwords are.
 */
export const isPassword = ({ pwdType }: { pwdType: number }): boolean =>
  pwdType === PwdType.password || pwdType === PwdType.temporary

export type AuthFacts = Pick<LockAuth, 'brand' | 'status' | 'syncStatus' | 'authType' | 'pwdType'>
export type AuthOperation = 'freeze' | 'unfreeze' | 'uploadFace' | 'remindFace' | 'syncFreeze' | 'remove'

const isTemporary = ({ pwdType }: AuthFacts) => pwdType === PwdType.temporary
const isCheckIn = ({ authType }: AuthFacts) => authType === AuthType.checkIn
/** Most locks work such a password out by themselves, so nothing can take it back. */
const isSelfContained = (auth: AuthFacts) => isTemporary(auth) && !isCheckIn(auth)
/**
 * Both are needed: the status alone would also let through an authorization of another kind.
 */
const awaitsFace = ({ status, pwdType }: AuthFacts) => status === AuthStatus.awaitsFace && pwdType === PwdType.face

const entries: MenuEntry<AuthFacts, AuthOperation>[] = [
  {
    type: 'freeze',
    name: '冻结',
    icon: 'snowflake',
    sort: 1,
    marks: ['mk_smartDevices_doorLoc_djsqmm'],
    // Sakura rules out every temporary password, even one from a check-in. For other brands a
    // temporary password from a check-in can still be frozen.
    when: auth =>
      auth.status === AuthStatus.active && !(auth.brand === Brand.sakura ? isTemporary(auth) : isSelfContained(auth)),
  },
  {
    type: 'unfreeze',
    name: '解冻',
    icon: 'sun',
    sort: 2,
    marks: ['mk_smartDevices_doorLoc_jdsqmm'],
    when: auth => auth.status === AuthStatus.frozen,
  },
  {
    type: 'uploadFace',
    name: '上传面部照片',
    icon: 'image-up',
    sort: 3,
    marks: ['mk_smartDevices_doorLoc_rlrl'],
    when: awaitsFace,
  },
  {
    type: 'remindFace',
    name: '提醒录入人脸',
    icon: 'bell',
    sort: 4,
    marks: ['mk_smartDevices_doorLoc_txrlrl'],
    when: awaitsFace,
  },
  {
    type: 'syncFreeze',
    name: '蓝牙同步冻结',
    icon: 'bluetooth',
    sort: 5,
    // Of one that is to be removed, that is what its lock hasn't heard of.
    when: auth => auth.syncStatus === SyncStatus.behind && auth.status !== AuthStatus.removing,
  },
  {
    type: 'remove',
    name: '删除',
    icon: 'trash-2',
    sort: 6,
    marks: ['mk_smartDevices_doorLoc_scsqmm'],
    // A temporary password from outside a check-in can be removed only where the brand deletes
    // such passwords. Sakura does, so there it can be removed though not frozen; Yunding does not,
    // so there it can be neither.
    when: auth => !isSelfContained(auth) || lockCan(auth.brand, 'deletesTempPasswords'),
  },
]

export function authOperations(auth: AuthFacts, marks: HeldMarks) {
  // For Sakura, a lasting authorization that isn't from a check-in has no menu at all. This comes
  // before the entries, so it also holds back `syncFreeze`, which asks for no mark.
  const isUntouchable = auth.brand === Brand.sakura && !isCheckIn(auth) && !isTemporary(auth)
  return isUntouchable ? [] : buildMenu(entries, auth, marks)
}

/**
 * All the conditions must hold. An expired authorization can still be extended, a frozen one
 * can't, and neither can one from a check-in, whatever its brand.
 */
export const canExtend = (auth: AuthFacts, marks: HeldMarks): boolean =>
  isOneOf<number>(auth.status, AuthStatus.active, AuthStatus.expired) &&
  lockCan(auth.brand, 'extendsPasswords') &&
  !isCheckIn(auth) &&
  !isTemporary(auth) &&
  marks.has('mk_smartDevices_doorLoc_mmyc')

/** A later hour of the same day is no extension. */
export const isExtension = (end: DateValue, newEnd: DateValue): boolean => daysBetween(end, newEnd) > 0

/** What still has to be typed on the lock, where it wants that. */
export const activationOf = (auth: { brand: number; activationInfo?: ActivationInfo }): ActivationInfo | undefined =>
  lockCan(auth.brand, 'activatesPasswords') && String(auth.activationInfo?.code ?? '').trim()
    ? auth.activationInfo
    : undefined

/**
 * A dash takes the place of a time that comes out empty.
 */
export const activationEnd = ({ invalidTime }: ActivationInfo): string =>
  formatMoment(invalidTime, { time: 'second' }) || '-'

interface Validity {
  startTime?: DateValue
  endTime?: DateValue
}

export const validity = ({ startTime, endTime }: Validity): string =>
  formatPeriod(startTime, endTime, { time: 'minute', openEnd: '长期' })

/** What is copied for whoever is to get a password. */
export function passwordText(
  auth: Validity & Parameters<typeof activationOf>[0],
  pwd: string,
  address: string,
): string {
  // Undefined for brands without activation and for a code that is missing or blank. The text then
  // has three lines; with a code it has four.
  const activation = activationOf(auth)
  return [
    `门锁密码：${pwd}`,
    ...(activation
      ? [`激活码：${activation.code} (有效期${activationEnd(activation)}，需在门锁上激活后方可使用密码)`]
      : []),
    `有效期：${validity(auth)}`,
    `房源地址：${address}`,
  ].join('\n')
}

/** Until when a temporary password holds; empty where that isn't known. */
export const tempPasswordEnd = (brand: number | undefined, end: DateValue | undefined): string =>
  lockCan(brand, 'givesPasswordsForOnce') ? '仅支持开锁一次' : formatMoment(end)

/**
 * `end` is already worded, as by `tempPasswordEnd`. An empty one drops its line, leaving two of
 * the three.
 */
export const tempPasswordText = (pwd: string, end: string, address: string): string =>
  [`门锁密码：${pwd}`, ...(end ? [`有效期至：${end}`] : []), `房源地址：${address}`].join('\n')
