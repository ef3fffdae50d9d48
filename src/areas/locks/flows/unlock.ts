import { BUSY } from '@/areas/devices/bluetooth/queue'
import { requireBluetooth } from '@/areas/devices/flows/prompts'
import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { getBluetoothKeyByAuthId, getDoorLockTempAuth, type TemporaryAccessQuery } from '../api/authorizations'
import type { LockAddress, LockLink } from '../bluetooth/useLockLink'
import { PwdType } from '../codes'

export const MINI_PROGRAM_ONLY = '请前往Halvik小程序进行蓝牙开门！'

/** A password or key for the moment; undefined when it is refused, and the user has been told why. */
export async function takeAccess(query: TemporaryAccessQuery) {
  const access = (await okReply(getDoorLockTempAuth(query)))?.data
  if (access?.isSeccess) return access
  if (access) toast(access.failReason ?? '授权失败')
  return undefined
}

export interface UnlockOptions extends Omit<TemporaryAccessQuery, 'pwdType'> {
  /** Where it is at hand; else the key tells which lock it is for. */
  lock?: LockAddress
  /** The keys are brought to the lock while the phone is there. */
  withKeys?: boolean
  /** Called when the commands that follow the opening have ended, however they did. */
  onSettled?: () => void
}

/** Opens the door, and then lets the link set the lock's clock and fetch its records without keeping the user. */
async function runUnlockBatch(link: LockLink, bleKeyId: string | undefined, options: UnlockOptions): Promise<boolean> {
  link.isUnlocking = true
  if (!(await link.waitConnected())) return (link.isUnlocking = false)
  const unlocking = link.run({ sceneKey: 'BLUETOOTH_UNLOCK', exclusive: true, timeOut: 20, extraParam: { bleKeyId } })
  void Promise.all([
    link.run({ sceneKey: 'TIME_SYNC', extraParam: { isExpirationTimeNeedSync: 1 } }),
    options.withKeys && link.run({ sceneKey: 'KEY_SYNC' }),
    link.run({ sceneKey: 'PULL_RECORD' }),
    link.run({ sceneKey: 'GET_LOCK_INFO' }),
  ]).then(() => {
    link.isUnlocking = false
    options.onSettled?.()
  })
  return (await unlocking).ok
}

/** Opens the Lumio lock of a house over Bluetooth, and tells the user how that ended. */
export async function unlockOverBluetooth(linkTo: (lock: LockAddress) => LockLink, options: UnlockOptions) {
  const { bizType, houseId, checkWorkorder } = options

  async function unlock(): Promise<string | undefined> {
    const access = await takeAccess({ bizType, houseId, checkWorkorder, pwdType: PwdType.bluetooth })
    if (!access || !(await requireBluetooth())) return undefined
    const key = (await okReply(getBluetoothKeyByAuthId({ id: access.pwdAuthId })))?.data
    if (!key) return '开锁失败'
    const link = linkTo(options.lock ?? key)
    if (link.isBusy) return BUSY
    return (await runUnlockBatch(link, access.thirdPartyPwdId, options)) ? '开锁成功' : '开锁失败'
  }

  const result = await withLoading(unlock(), '门锁开锁中，请稍后')
  if (result) toast(result)
}

const PasswordPopup = lazy(() => import('../components/PasswordPopup.vue'))

/** Shows a password that can be copied together with its end and the address. */
export const showPassword = (password: { title: string; pwd: string; end: string; address: string }) =>
  openPopup(PasswordPopup, password)
