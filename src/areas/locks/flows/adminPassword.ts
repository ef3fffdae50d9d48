import { requireBluetooth, withProgress } from '@/areas/devices/flows/prompts'
import { Brand } from '@/areas/devices/rules/brands'
import { notice } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { editAdminPassword, editLumioAdminPassword, type DoorLockView } from '../api/locks'
import type { LockLink } from '../bluetooth/useLockLink'
import { LockNetwork } from '../codes'
import { isNetworked, isSleepingLock } from '../rules/locks'
import { bluetoothProgress, chooseWay, syncKeysByBle, syncKeysByNetwork, wayTo, type Way } from './sync'

const DONE = '修改成功'

const tellOfWaking = () =>
  notice({
    title: '密码已提交',
    tips: '门锁下次联网时生效。如需立即生效，请触摸门锁键盘将其唤醒，或在门锁旁通过蓝牙同步',
  })

const chooseAgain = (lock: DoorLockView) =>
  chooseWay(lock, { title: '密码尚未同步到门锁', tips: '同步前门锁仍使用原管理员密码', otherwise: '稍后同步' })

async function bringToLock(lock: DoorLockView, link: LockLink, way: Way): Promise<boolean> {
  if (way === 'network' && isSleepingLock(lock)) return tellOfWaking().then(() => true)
  if (way === 'network') return withProgress(syncKeysByNetwork(lock, link), { running: '正在同步中...', done: DONE })
  if (!(await requireBluetooth())) return false
  return withProgress(syncKeysByBle(link), { ...bluetoothProgress(), done: DONE }, () => link.release())
}

async function changeOnLumio(lock: DoorLockView, link: LockLink, adminPwd: string): Promise<boolean> {
  if (lock.type === LockNetwork.gateway) link.release()
  let way = await wayTo(lock)
  if (!way || (way === 'bluetooth' && isNetworked(lock) && !(await requireBluetooth()))) return false
  const reply = await withLoading(okReply(editLumioAdminPassword({ doorLockId: lock.id, adminPwd })), '正在修改...')
  if (!reply) return false

  if (way === 'network' && isSleepingLock(lock)) await tellOfWaking()
  else if (reply.data?.isNeedBleSync !== 1) toast(DONE)
  else {
    // The password is saved by now: what fails from here on is tried again without saving anew.
    if (way === 'network') way = await chooseAgain(lock)
    while (way && !(await bringToLock(lock, link, way))) way = await chooseAgain(lock)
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
