import { randomInt } from 'node:crypto'
import { Brand } from '@/areas/devices/rules/brands'
import { AuthType, PwdType } from '@/areas/locks/codes'
import { isPassword } from '@/areas/locks/rules/authorizations'
import { startOfDay } from '@/core/date'
import { DAY } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import { residentWithoutContract } from '../checkIns/actions'
import { openContracts } from '../tenantContracts/actions'
import { residenceById, residenceOf } from '../tenantContracts/residence'
import type { Authorization, DoorLock, LockDevice, Unlocking } from './model'
import { authsOf, endOf, isLumio, roomsBehind } from './state'

/** Puts a lock onto a door. One that waited among the unbound ones leaves them. */
export function bindLock(store: Store, roomId: string, device: LockDevice, more: Partial<DoorLock> = {}): DoorLock {
  if (store.doorLocks.by('room', roomId).length) fail('该房源已绑定门锁，请先解绑')
  const waiting = store.unboundLocks.get(device.id)
  if (waiting) store.unboundLocks.remove(waiting)
  return store.doorLocks.add({
    ...device,
    roomId,
    bindTime: store.now(),
    remark: '',
    isRemoteUnlockOn: true,
    isBleUnlockOn: true,
    isAdminPwdSynced: true,
    isPowerRead: true,
    syncHours: 6,
    ...more,
  })
}

/** Its authorizations and records go with it; a vendor's lock can be bound anew. */
export function unbindLock(store: Store, lock: DoorLock): void {
  for (const auth of store.lockAuths.by('lock', lock.id)) store.lockAuths.remove(auth)
  for (const unlocking of store.unlockings.by('lock', lock.id)) store.unlockings.remove(unlocking)
  for (const alarm of store.lockAlarms.by('lock', lock.id)) store.lockAlarms.remove(alarm)
  store.doorLocks.remove(lock)
  if (lock.brand === Brand.plain) return
  const { id, tenantId, brand, authAccountId, sn, mac, name, type, isOnline, power, fault } = lock
  const isReady = !isLumio(lock)
  const device = { id, tenantId, brand, authAccountId, sn, mac, name, type, isOnline, power, fault }
  store.unboundLocks.add({ ...device, isActivated: isReady, isInitialized: isReady })
}

export type NewAuthorization = Pick<
  Authorization,
  'authType' | 'pwdType' | 'personName' | 'personPhone' | 'begin' | 'empId'
> &
  Partial<Authorization>

const digits = (count: number) => String(randomInt(10 ** count)).padStart(count, '0')

/** For those who live there, the form names no stay when their name was typed. Whom nobody knows comes with the tenant. */
function homeOf(store: Store, lock: DoorLock, grant: NewAuthorization): string {
  const { authType, bizId, begin } = grant
  if (bizId || authType !== AuthType.checkIn) return bizId ?? ''
  const own = residenceOf(store, roomsBehind(store, lock), grant, begin)
  const contract = openContracts(store, lock.roomId).findLast(one => one.begin <= begin)
  return (own ?? contract ?? residentWithoutContract(store, lock.roomId))?.id ?? ''
}

export function authorize(store: Store, lock: DoorLock, grant: NewAuthorization): Authorization {
  const id = store.newId()
  const bizId = homeOf(store, lock, grant)
  const stay = residenceById(store, bizId)
  const needsActivation = lock.brand === Brand.yunding && grant.pwdType === PwdType.password && !lock.isOnline
  const auth = store.lockAuths.add({
    id,
    lockId: lock.id,
    thirdId: `key_${id}`,
    comment: '',
    pwd: isPassword(grant) ? (lock.pwd ?? digits(6)) : undefined,
    activationInfo: needsActivation ? { code: digits(8), invalidTime: store.now() + DAY } : undefined,
    isFrozen: false,
    awaitsFace: false,
    isRemoving: false,
    isSynced: true,
    isPassing: false,
    createTime: store.now(),
    ...grant,
    bizId,
    lastsWithStay: !!stay && startOfDay(grant.end) === stay.end,
  })
  auth.toldEnd = endOf(store, auth)
  return auth
}

/** A lock out of the network's reach takes the change at its next synchronisation. */
export function changeKey(store: Store, auth: Authorization, change: Partial<Authorization>): void {
  Object.assign(auth, change, { isSynced: store.doorLocks.get(auth.lockId)!.isOnline })
}

/** The lock has taken all keys as they are now. */
export function syncKeys(store: Store, lock: DoorLock): void {
  lock.isAdminPwdSynced = true
  for (const auth of authsOf(store, lock)) {
    if (auth.isRemoving) store.lockAuths.remove(auth)
    Object.assign(auth, { isSynced: true, toldEnd: endOf(store, auth) })
  }
}

export function recordUnlocking(
  store: Store,
  lock: DoorLock,
  wayName: string,
  { personName, personPhone }: Pick<Unlocking, 'personName' | 'personPhone'>,
  more: Partial<Unlocking> = {},
): void {
  const id = store.newId()
  store.unlockings.add({
    id,
    lockId: lock.id,
    time: store.now(),
    wayName,
    personName,
    personPhone,
    isInLock: false,
    ...more,
  })
}
