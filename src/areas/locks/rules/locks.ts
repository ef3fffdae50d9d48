import { OnlineStatus, onlineStates } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { nameOfRoom } from '@/areas/houses/rules/identity'
import { stateLook, type StateLook } from '@/core/codes'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import { parseJsonSafe } from '@/core/text'
import type { DoorLock, DoorLockView, LockFlags } from '../api/locks'
import { LockNetwork } from '../codes'
import { lockCan } from './abilities'

export const GENERATION_2 = 'Gen2'
/** A Lumio lock advertises this, followed by its serial number. */
export const LOCK_NAME_PREFIX = 'LMO_'
export const MAIN_DOOR = '大门'
/** How long a remote opening waits for a 4G lock to wake up. */
export const REMOTE_UNLOCK_TIME = 2 * 60_000

export type LockFacts = Pick<DoorLockView, 'brand' | 'type' | 'onlineStatus' | 'gwOnlineStatus' | 'extraParam'>

export const flagsOf = ({ extraParam }: Pick<LockFacts, 'extraParam'>): LockFlags =>
  parseJsonSafe<LockFlags | null>(extraParam, {}) ?? {}

/** Only these does the app talk to itself. In which field the generation stands differs, so its mark alone counts. */
export const isGen2 = (lock: LockFacts): boolean =>
  lock.brand === Brand.lumio &&
  Object.values<unknown>({ ...lock, custName: '', remark: '', ...flagsOf(lock) }).includes(GENERATION_2)

/** Behind a gateway, which passes a command on at once. */
export const isRealtimeLock = ({ type }: Pick<LockFacts, 'type'>): boolean =>
  isOneOf<LockNetwork>(type, LockNetwork.gateway, LockNetwork.lora)

/** With a link of its own, over which it fetches what waits for it whenever it wakes. */
export const isSleepingLock = ({ type }: Pick<LockFacts, 'type'>): boolean =>
  isOneOf<LockNetwork>(type, LockNetwork.fourG, LockNetwork.wifi)

export const isNetworked = (lock: Pick<LockFacts, 'type'>): boolean => isRealtimeLock(lock) || isSleepingLock(lock)

/** What a new lock needs before anything else can be done with it. */
export function missingStep(lock: LockFacts): 'activation' | 'initialisation' | undefined {
  const { isActivated, isInitialized } = flagsOf(lock)
  if (!isGen2(lock)) return undefined
  if (isActivated !== 1) return 'activation'
  return isInitialized === 1 ? undefined : 'initialisation'
}

export const canAuthorize = (lock: LockFacts): boolean =>
  isGen2(lock) || lock.gwOnlineStatus === OnlineStatus.online || lockCan(lock.brand, 'authorizesOffline')
export const canGiveTempPassword = (lock: LockFacts): boolean =>
  lock.gwOnlineStatus === OnlineStatus.online || lockCan(lock.brand, 'givesTempPasswordOffline')

/** Some locks can still be reached from the door. */
export const isOutOfReach = ({ brand, onlineStatus }: LockFacts): boolean =>
  onlineStatus === OnlineStatus.offline && brand !== Brand.lumio && !lockCan(brand, 'needsMiniProgram')

export const isLow = ({ power }: Pick<DoorLock, 'power'>, lowBattery: number): boolean =>
  power !== undefined && power <= lowBattery

/** A plain lock reports nothing. */
export function lockTags(lock: Pick<DoorLock, 'brand' | 'onlineStatus' | 'power'>, lowBattery: number): StateLook[] {
  if (lock.brand === Brand.plain) return []
  return [
    ...(isLow(lock, lowBattery) ? [{ text: '低电量', tone: 'overdue' } as const] : []),
    stateLook(onlineStates, lock.onlineStatus),
  ]
}

/** The address as it is passed on to whoever gets a password. */
export const wholeAddress = (place: { cityName?: string; areaName?: string; fullAddress: string }): string =>
  `${place.cityName ?? ''}${place.areaName ?? ''}${place.fullAddress}`

/** The main door, or the room by its name. */
export const doorName = ({ houseId, housePid, roomName }: Pick<DoorLock, 'houseId' | 'housePid' | 'roomName'>) =>
  houseId === housePid ? MAIN_DOOR : nameOfRoom(roomName)

export type LockOperation =
  | 'bluetoothUnlock'
  | 'remoteUnlock'
  | 'sync'
  | 'changePassword'
  | 'viewPassword'
  | 'modifyInfo'
  | 'authorize'
  | 'tempPassword'
  | 'adminPassword'
  | 'settings'
  | 'network'
  | 'syncInterval'
  | 'unbind'

type Entry = MenuEntry<LockFacts, LockOperation>

const isPlain = (lock: LockFacts) => lock.brand === Brand.plain
const isSmart = (lock: LockFacts) => !isPlain(lock)

/** What one comes to a door for; it stands beside the lock's state. */
const atTheDoor: Entry[] = [
  {
    type: 'bluetoothUnlock',
    name: '蓝牙开门',
    icon: 'bluetooth',
    sort: 1,
    when: lock => isGen2(lock) || lockCan(lock.brand, 'needsMiniProgram'),
  },
  {
    type: 'remoteUnlock',
    name: '远程开锁',
    icon: 'lock-keyhole-open',
    sort: 2,
    marks: ['mk_smartDevices_doorLoc_yckm'],
    when: lock =>
      (isGen2(lock) && isNetworked(lock)) ||
      (lockCan(lock.brand, 'opensFromAfar') && lock.onlineStatus === OnlineStatus.online),
  },
  { type: 'sync', name: '同步', icon: 'refresh-cw', sort: 3, when: isSmart },
]

const inTheBar: Entry[] = [
  {
    type: 'changePassword',
    name: '修改密码',
    icon: 'pencil',
    sort: 2,
    marks: ['mk_smartDevices_doorLoc_xgmm'],
    when: isPlain,
  },
  {
    type: 'viewPassword',
    name: '查看密码',
    icon: 'eye',
    sort: 1,
    marks: ['mk_smartDevices_doorLoc_seemm'],
    when: isPlain,
  },
  {
    type: 'authorize',
    name: '授权',
    icon: 'key-round',
    sort: 1,
    marks: ['mk_smartDevices_doorLoc_sqmm'],
    when: isSmart,
  },
  {
    type: 'tempPassword',
    name: '临时密码',
    icon: 'timer',
    sort: 2,
    marks: ['mk_smartDevices_doorLoc_hqlsmm'],
    when: isSmart,
  },
  {
    type: 'modifyInfo',
    name: '修改信息',
    icon: 'pencil',
    sort: 3,
    marks: ['mk_smartDevices_doorLoc_xgmsxy'],
    when: lock => lockCan(lock.brand, 'hasVendorInfo'),
  },
  { type: 'settings', name: '设置', icon: 'settings', sort: 3, marks: ['mk_smartDevices_doorLoc_set'], when: isGen2 },
  {
    type: 'adminPassword',
    name: '管理员密码',
    icon: 'shield',
    sort: 4,
    marks: ['mk_smartDevices_doorLoc_xgglymm'],
    when: lock => lockCan(lock.brand, 'hasAdminPassword'),
  },
  {
    type: 'network',
    name: '配置网络',
    icon: 'wifi',
    sort: 5,
    marks: ['mk_smartDevices_doorLoc_set'],
    when: lock => isGen2(lock) && lock.type === LockNetwork.wifi,
  },
  {
    type: 'syncInterval',
    name: '设置设备同步频率',
    icon: 'clock',
    sort: 5,
    marks: ['mk_smartDevices_doorLoc_szsblwtbpl'],
    when: lock => lock.brand === Brand.lumio && isOneOf<LockNetwork>(lock.type, LockNetwork.wifi, LockNetwork.nb),
  },
  { type: 'unbind', name: '解绑', icon: 'unlink', sort: 9, marks: ['mk_smartDevices_doorLoc_jb'] },
]

export const doorOperations = (lock: LockFacts, marks: HeldMarks) => buildMenu(atTheDoor, lock, marks)
export const lockOperations = (lock: LockFacts, marks: HeldMarks) => buildMenu(inTheBar, lock, marks)
