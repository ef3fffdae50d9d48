import { requireBluetooth, showBluetoothPrompt, withProgress } from '@/areas/devices/flows/prompts'
import { Brand } from '@/areas/devices/rules/brands'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { editAdminPassword, editLumioAdminPassword, type DoorLockView } from '../api/locks'
import type { LockLink } from '../bluetooth/useLockLink'
import { LockNetwork } from '../codes'
import { isNetworked, isSleepingLock } from '../rules/locks'
import { bluetoothProgress, chooseWay, syncKeysByBle, syncKeysByNetwork, wayTo, type Way } from './sync'

const DONE = '修改成功'

/** A lock asleep gets the password when it wakes. Whoever stands at the door can bring it there at once. */
const tellOfWaking = (lock: DoorLockView) =>
  chooseWay(lock, {
    title: '密码已提交',
    tips: '门锁下次联网时生效。如需立即生效，请触摸门锁键盘将其唤醒，或在门锁旁通过蓝牙下发',
    otherwise: '我知道了',
    onlyAtDoor: true,
  })

const chooseAgain = (lock: DoorLockView) =>
  chooseWay(lock, { title: '密码尚未同步到门锁', tips: '同步前门锁仍使用原管理员密码', otherwise: '稍后同步' })

/** The way to go on with, unless the lock has the password or the user leaves it at that. */
async function bringToLock(lock: DoorLockView, link: LockLink, way: Way): Promise<Way | undefined> {
  if (way === 'network' && isSleepingLock(lock)) return tellOfWaking(lock)
  if (way === 'bluetooth' && !(await requireBluetooth())) {
    // The next question waits until this one is closed.
    await showBluetoothPrompt()
    return chooseAgain(lock)
  }
  const isThere = await (way === 'network'
    ? withProgress(syncKeysByNetwork(lock, link), { running: '正在同步中...', done: DONE })
    : withProgress(syncKeysByBle(link), { ...bluetoothProgress(), done: DONE }, () => link.release()))
  return isThere ? undefined : chooseAgain(lock)
}

async function changeOnLumio(lock: DoorLockView, link: LockLink, adminPwd: string): Promise<boolean> {
  if (lock.type === LockNetwork.gateway) link.release()
  let way = await wayTo(lock)
  if (!way || (way === 'bluetooth' && isNetworked(lock) && !(await requireBluetooth()))) return false
  const reply = await withLoading(okReply(editLumioAdminPassword({ doorLockId: lock.id, adminPwd })), '正在修改...')
  if (!reply) return false

  // The password is saved by now: what fails from here on is tried again without saving anew.
  const isAsleep = way === 'network' && isSleepingLock(lock)
  if (!isAsleep && reply.data?.isNeedBleSync !== 1) toast(DONE)
  else {
    if (way === 'network' && !isAsleep) way = await chooseAgain(lock)
    while (way) way = await bringToLock(lock, link, way)
  }
  return true
}

/** True once the back end has the new password; how far the lock has it, the user has been told. */
export async function changeAdminPassword(lock: DoorLockView, link: LockLink, adminPwd: string): Promise<boolean> {
  if (lock.brand === Brand.lumio) return changeOnLumio(lock, link, adminPwd)
  const isDone = !!(await okReply(editAdminPassword({ doorLockIdList: [lock.id], adminPwd })))
  if (isDone) toast(DONE)
  return isDone
}
