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
import { visibleTo } from '../houses/rooms'
import { latestOf } from '../tenantContracts/actions'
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

/** A renewal goes on with the keys of the contract before. */
export function stayOf(store: Store, { bizId }: Pick<Authorization, 'bizId'>) {
  const contract = store.tenantContracts.known(bizId)
  return contract ? latestOf(store, contract) : store.checkIns.get(bizId)
}

/** How its person has left, with the whole contract or with this room of it. */
export function leavingOf(store: Store, auth: Authorization): { how?: string; time: number } | undefined {
  const stay = stayOf(store, auth)
  const { roomIds = [], leftRooms = [] } = store.tenantContracts.get(stay?.id) ?? {}
  const lock = store.doorLocks.get(auth.lockId)!
  return stay?.ended ?? leftRooms.findLast(({ roomId }) => roomId === lock.roomId && !roomIds.includes(roomId))
}

/** Whatever ends a stay ends its keys with it. */
export function endOf(store: Store, auth: Authorization): number | undefined {
  const end = auth.lastsWithStay ? lastMinuteOf(stayOf(store, auth)?.end) : auth.end
  const left = leavingOf(store, auth)
  return left ? Math.min(end ?? Infinity, left.how === 'void' ? left.time : lastMinuteOf(left.time)!) : end
}

export function authStatus(store: Store, auth: Authorization): AuthStatus {
  const end = endOf(store, auth)
  if (auth.isRemoving) return AuthStatus.removing
  if (end !== undefined && end < store.now()) return AuthStatus.expired
  if (auth.isFrozen) return AuthStatus.frozen
  if (auth.awaitsFace) return AuthStatus.awaitsFace
  return auth.begin > store.now() ? AuthStatus.upcoming : AuthStatus.active
}

export const needsKeySync = (store: Store, lock: DoorLock): boolean =>
  !lock.isAdminPwdSynced || authsOf(store, lock).some(auth => !auth.isSynced)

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
