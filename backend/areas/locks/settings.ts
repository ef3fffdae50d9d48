/*
 * Answers the requests that change a lock's name, gateway, remark, switches and passwords, or
 * bring its keys up to date. Handlers get the lock through findLock, which checks the right and
 * the access to the house, and then change the stored record in place. What happens next depends
 * on the connection: an online lock is in step at once, while an offline Lumio lock keeps the
 * change until it is synchronised over Bluetooth.
 */
import { Brand } from '@/areas/devices/rules/brands'
import {
  editAdminPassword,
  editDoorLock,
  editDoorLockRemark,
  editDoorLockSettings,
  editLumioAdminPassword,
  editPlainPassword,
  editSyncInterval,
  syncDoorLockInfo,
  syncDoorLockKeysByNetwork,
  unbindDoorLock,
  viewPlainPassword,
} from '@/areas/locks/api/locks'
import { AuthStatus } from '@/areas/locks/codes'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { findVendorAccount } from '../devices/accounts'
import { placeOf } from '../houses/whereabouts'
import { syncKeys, unbindLock } from './actions'
import type { DoorLock } from './model'
import { authsOf, authStatus, findLock, isLumio, isOver, needsKeySync } from './state'

const VIEW = 'mk_smartDevices_doorLoc_ck'

/**
 * Takes a string of exactly six digits, so '012345' passes and the number 123456 does not.
 */
export const requireAdminPwd = (adminPwd: unknown): string =>
  typeof adminPwd === 'string' && /^\d{6}$/.test(adminPwd) ? adminPwd : fail('管理员密码须为6位数字')

/**
 * Offline, only a Lumio lock accepts a new password; it is then marked as not synchronised, which
 * makes needsKeySync true. The password is checked before Object.assign writes, so a bad one
 * leaves the lock as it was.
 */
function setAdminPwd(context: Context, id: string, adminPwd: string): DoorLock {
  const lock = findLock(context, id, 'mk_smartDevices_doorLoc_xgglymm')
  if (!lock.isOnline && !isLumio(lock)) fail('门锁离线，无法修改管理员密码')
  return Object.assign(lock, { adminPwd: requireAdminPwd(adminPwd), isAdminPwdSynced: lock.isOnline })
}

const plainLock = (lock: DoorLock) => (lock.brand === Brand.plain ? lock : fail('仅普通门锁支持该操作'))

export const lockSettingHandlers = [
  answer(editDoorLock, ({ id, gwId, uuid, custName }, context) => {
    const lock = findLock(context, id, 'mk_smartDevices_doorLoc_xgmsxy')
    // Outside Leqi only the name can change, and an empty one is refused. A Leqi lock keeps its
    // name and moves to another gateway instead.
    if (lock.brand !== Brand.leqi) return void (lock.name = custName || fail('请输入新的门锁名称'))
    const gateway = context.store.lockGateways.get(gwId) ?? fail('网关不存在，请先同步网关')
    // The lock takes over the account of its gateway, so the two can't drift apart. The account is
    // looked up before anything is written.
    lock.authAccountId = findVendorAccount(context, gateway.authAccountId).id
    lock.gwId = gateway.id
    lock.uuid = uuid
  }),
  answer(editDoorLockRemark, ({ id, remark = '' }, context) => void (findLock(context, id, VIEW).remark = remark)),
  answer(editDoorLockSettings, ({ id, isRemoteUnlockOn, isBleUnlockOn }, context) => {
    const lock = findLock(context, id, 'mk_smartDevices_doorLoc_set')
    // A switch that is left out stays as it is; 1 turns it on and any other value turns it off.
    if (isRemoteUnlockOn !== undefined) lock.isRemoteUnlockOn = isRemoteUnlockOn === 1
    if (isBleUnlockOn !== undefined) lock.isBleUnlockOn = isBleUnlockOn === 1
  }),
  answer(editSyncInterval, ({ doorLockIdList, pwdSyncInterval: hours }, context) => {
    for (const id of doorLockIdList) findLock(context, id, 'mk_smartDevices_doorLoc_szsblwtbpl').syncHours = hours
  }),
  answer(unbindDoorLock, ({ id }, context) =>
    unbindLock(context.store, findLock(context, id, 'mk_smartDevices_doorLoc_jb')),
  ),

  answer(
    viewPlainPassword,
    ({ id }, context) => plainLock(findLock(context, id, 'mk_smartDevices_doorLoc_seemm')).pwd!,
  ),
  answer(editPlainPassword, ({ id, pwd }, context) => {
    const { store } = context
    const lock = plainLock(findLock(context, id, 'mk_smartDevices_doorLoc_xgmm'))
    // Set before the loop, because authStatus compares the lock's password with that of each
    // authorization.
    lock.pwd = /^\d{4,20}$/.test(pwd) ? pwd : fail('门锁密码为4-20位数')
    for (const auth of authsOf(store, lock)) {
      const status = authStatus(store, auth)
      // isOver is asked separately because authStatus calls an ended key active as long as its
      // password opens a plain lock. If the new password equals the old '1234', a key that ended
      // yesterday would otherwise get a message. Frozen keys and those being removed keep their
      // old password.
      if (isOver(store, auth) || (status !== AuthStatus.active && status !== AuthStatus.upcoming)) continue
      auth.pwd = pwd
      const text = `${placeOf(store, lock.roomId).fullAddress}的门锁密码已改为${pwd}`
      // Upcoming guests get the new password on their authorization but no message yet.
      if (auth.personPhone && status === AuthStatus.active) store.send({ to: auth.personPhone, text })
    }
  }),

  answer(editAdminPassword, ({ doorLockIdList, adminPwd }, context) => {
    for (const id of doorLockIdList) setAdminPwd(context, id, adminPwd)
  }),
  answer(editLumioAdminPassword, ({ doorLockId, adminPwd }, context) => ({
    isNeedBleSync: flag(!setAdminPwd(context, doorLockId, adminPwd).isAdminPwdSynced),
  })),

  answer(syncDoorLockInfo, ({ id }, context) => {
    const { store } = context
    const lock = findLock(context, id, VIEW)
    // After a synchronisation over Bluetooth there is nothing left that needs the network.
    if (!lock.isOnline && (!isLumio(lock) || needsKeySync(store, lock))) fail('门锁离线，同步失败')
    // Reached only by a Lumio lock with nothing left to synchronise: the request succeeds and
    // changes nothing, not even isPowerRead.
    if (!lock.isOnline) return
    syncKeys(store, lock)
    lock.isPowerRead = true
  }),
  answer(syncDoorLockKeysByNetwork, ({ id }, context) => {
    const lock = findLock(context, id, VIEW)
    // Being offline is no failure here; the answer asks the app to go on over Bluetooth.
    if (lock.isOnline) syncKeys(context.store, lock)
    return { isNeedBleSync: flag(!lock.isOnline) }
  }),
]
