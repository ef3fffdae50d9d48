// What follows from the records of locks; nothing here changes them.
import { toMac } from '@/areas/devices/rules/mac'
import { Brand } from '@/areas/devices/rules/brands'
import { AuthStatus } from '@/areas/locks/codes'
import { deletionChannelOf } from '@/areas/locks/rules/abilities'
import { LOCK_NAME_PREFIX } from '@/areas/locks/rules/locks'
import type { Mark } from '@/core/marks'
import type { SimulatedDevice } from '@/platform/radio/simulated'
import { requireRight } from '../../checks'
import { lastMinuteOf } from '../../clock'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { isInStep } from '../devices/grants'
import { isHome, visibleTo } from '../houses/rooms'
import { endWithStay, leavingOf as leavingRooms, residenceById } from '../tenantContracts/residence'
import type { Authorization, DoorLock, LockDevice, Unlocking } from './model'

const GONE = '门锁不存在或已解绑'

export const isLumio = (lock: LockDevice) => lock.brand === Brand.lumio

/** The lock, for somebody who holds one of the marks and may see its house. */
export function findLock(context: Context, id: string | undefined, marks: Mark | readonly Mark[]): DoorLock {
  const { store, me } = context
  requireRight(context, marks)
  const lock = ownRecord(context, store.doorLocks.get(id), GONE)
  const room = store.houses.rooms.get(lock.roomId) ?? fail(GONE, 404)
  return visibleTo(store, me)(room) ? lock : fail('暂无该房源的数据权限')
}

export function findAuthorization(context: Context, id: string | undefined, marks: Mark | readonly Mark[]) {
  const auth = context.store.lockAuths.get(id) ?? fail('授权不存在或已删除', 404)
  return { auth, lock: findLock(context, auth.lockId, marks) }
}

export const authsOf = (store: Store, lock: DoorLock): Authorization[] =>
  store.lockAuths.by('lock', lock.id).filter(auth => !auth.isPassing)

/** The front door of a house that is let by room leads to all of them. */
export function roomsBehind(store: Store, { roomId }: DoorLock): string[] {
  const room = store.houses.rooms.get(roomId)
  return room && isHome(room) ? store.houses.rooms.by('home', roomId).map(({ id }) => id) : [roomId]
}

/** How its person has left. */
export const leavingOf = (store: Store, auth: Authorization) =>
  leavingRooms(store, auth, roomsBehind(store, store.doorLocks.get(auth.lockId)!))

/** Whatever ends a stay ends its keys with it. */
export const endOf = (store: Store, auth: Authorization): number | undefined =>
  endWithStay(
    auth.lastsWithStay ? lastMinuteOf(residenceById(store, auth.bizId)?.end) : auth.end,
    leavingOf(store, auth),
  )

export const isOver = (store: Store, auth: Authorization): boolean => (endOf(store, auth) ?? Infinity) < store.now()

/** An ordinary lock knows no end: it opens to its password until that is changed. */
const stillOpens = (store: Store, { lockId, pwd }: Authorization): boolean => {
  const lock = store.doorLocks.get(lockId)
  return lock?.brand === Brand.plain && lock.pwd === pwd
}

export function authStatus(store: Store, auth: Authorization): AuthStatus {
  if (auth.isRemoving) return AuthStatus.removing
  if (isOver(store, auth) && !stillOpens(store, auth)) return AuthStatus.expired
  if (auth.isFrozen) return AuthStatus.frozen
  if (auth.awaitsFace) return AuthStatus.awaitsFace
  return auth.begin > store.now() ? AuthStatus.upcoming : AuthStatus.active
}

export const isKnown = (store: Store, lock: DoorLock, auth: Authorization): boolean =>
  isInStep(store, lock, auth, endOf(store, auth))

export const needsKeySync = (store: Store, lock: DoorLock): boolean =>
  !lock.isAdminPwdSynced || authsOf(store, lock).some(auth => !isKnown(store, lock, auth))

/** Those that the platform knows of, the latest first. */
export const unlockingsOf = (store: Store, lock: DoorLock): Unlocking[] =>
  store.unlockings
    .by('lock', lock.id)
    .filter(({ isInLock, time }) => !isInLock && time <= store.now())
    .sort((one, other) => other.time - one.time)

/** The locks that a phone can talk to. */
export const nearbyLocks = (store: Store): SimulatedDevice[] =>
  [...store.doorLocks.all(), ...store.unboundLocks.all()].flatMap((lock): SimulatedDevice | [] => {
    const device = { mac: toMac(lock.mac), fault: lock.fault }
    if (isLumio(lock)) return { ...device, name: LOCK_NAME_PREFIX + lock.sn }
    const service = deletionChannelOf(lock.brand)?.service
    return service ? { ...device, name: 'ZF-LOCK', service, reportsToCloud: true } : []
  })
