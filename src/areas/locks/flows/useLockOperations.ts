/*
 * Maps each operation on a lock to its action and runs one at a time. `operate` looks the action
 * up in `actions`, where `whenReady` puts the set-up check in front of it and `andRefresh` reloads
 * after it. Actions either open a page, ask the server, or reach the lock through `linkTo`.
 * `refresh` comes from the caller and shows the new state, while unbinding closes the screen
 * instead.
 */
import { askRemark } from '@/areas/devices/flows/prompts'
import { Brand } from '@/areas/devices/rules/brands'
import { confirm, notice, type MessageOptions } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { open, useScreen } from '@/core/navigation'
import { okReply } from '@/core/request'
import { checkTempPassword, getDoorLockTempPassword } from '../api/authorizations'
import {
  editDoorLockRemark,
  syncDoorLockInfo,
  unbindDoorLock,
  viewPlainPassword,
  type DoorLockView,
} from '../api/locks'
import { useLockLink } from '../bluetooth/useLockLink'
import { AccessPurpose } from '../codes'
import { deletionWarning } from '../rules/abilities'
import { tempPasswordEnd } from '../rules/authorizations'
import {
  canAuthorize,
  canGiveTempPassword,
  flagsOf,
  isGen2,
  isRealtimeLock,
  wholeAddress,
  type LockOperation,
} from '../rules/locks'
import { chooseWay, requireReady, syncInfo, syncKeys, wayTo } from './sync'
import { MINI_PROGRAM_ONLY, showPassword, unlockOverBluetooth } from './unlock'
import { useRemoteUnlock } from './useRemoteUnlock'

type Action = (lock: DoorLockView) => unknown

const OFFLINE = '离线设备不支持该操作'
const RECORDS_GO = '解绑后，该门锁上的授权密码记录将会全部删除'

/** Carries out what can be done with a lock. `refresh` shows what became of it. */
export function useLockOperations(refresh: () => void) {
  const { finish, onShow } = useScreen()
  const linkTo = useLockLink()
  const remote = useRemoteUnlock(refresh)

  /** For what a new lock can't do before it has been set up. */
  const whenReady =
    (action: Action): Action =>
    async lock =>
      (await requireReady(lock, linkTo(lock))) ? action(lock) : refresh()

  // Refreshes even when the action was cancelled or achieved nothing; only one that throws skips
  // it.
  const andRefresh =
    (action: Action): Action =>
    async lock => {
      await action(lock)
      refresh()
    }

  function bluetoothUnlock(lock: DoorLockView) {
    const { isBleUnlockOn, isLockKeyNeedSync } = flagsOf(lock)
    // Comes before the switch is looked at, since an older lock can't be opened from here whatever
    // its settings say.
    if (!isGen2(lock)) return toast(MINI_PROGRAM_ONLY)
    if (isBleUnlockOn !== 1) return toast('蓝牙开锁方式已禁用！请先在设置中打开蓝牙开锁开关')
    // Read once, before unlocking, so that `onSettled` goes by the same answer that the unlocking
    // was given.
    const withKeys = !!isLockKeyNeedSync
    async function onSettled() {
      // Awaited so that the refresh comes after it. Its reply isn't looked at, so a refusal
      // doesn't hold the refresh back.
      if (withKeys) await okReply(syncDoorLockInfo({ id: lock.id }, { silent: true }))
      refresh()
    }
    return unlockOverBluetooth(linkTo, {
      bizType: AccessPurpose.lockDetail,
      houseId: lock.houseId,
      lock,
      withKeys,
      onSettled,
    })
  }

  async function sync(lock: DoorLockView) {
    const byItself = isGen2(lock) ? 'bluetooth' : 'network'
    // Only a second-generation realtime lock leaves a choice. Another of that generation goes by
    // Bluetooth, an older one by network. With no way chosen nothing is synced.
    const way = isGen2(lock) && isRealtimeLock(lock) ? await chooseWay(lock, { title: '选择同步方式' }) : byItself
    if (way) await syncInfo(lock, linkTo(lock), way)
  }

  async function tempPassword(lock: DoorLockView) {
    const { id, brand } = lock
    const check = await withLoading(okReply(checkTempPassword({ id })))
    // No reply and a reply of "no" are different cases: the first just ends here, the second is
    // explained by the notice below.
    if (!check) return
    if (!check.data) return notice('租客在租期间，您没有获取临时密码的权限，请联系管理员')
    if (!canGiveTempPassword(lock)) return toast(OFFLINE)
    const password = (await withLoading(okReply(getDoorLockTempPassword({ id })), '获取临时密码中...'))?.data
    if (!password) return
    // Done before the password is shown, so that the screen behind it doesn't wait for the user to
    // close it.
    refresh()
    // For brands whose temporary passwords open once, this is a remark saying so instead of a
    // time.
    const end = tempPasswordEnd(brand, password.expiredTime)
    await showPassword({ title: '临时密码', pwd: password.pwd, end, address: wholeAddress(lock) })
  }

  async function viewPassword(lock: DoorLockView) {
    const pwd = (await withLoading(okReply(viewPlainPassword({ id: lock.id }))))?.data
    if (pwd) await showPassword({ title: '门锁密码', pwd, end: '', address: wholeAddress(lock) })
  }

  function authorize(lock: DoorLockView) {
    const { id, houseId, housePid, houseType } = lock
    if (!canAuthorize(lock)) return toast(OFFLINE)
    return open('pages/smartDoorLock/addAuthorization', {
      id,
      houseId,
      housePid,
      houseType,
      fullAddress: wholeAddress(lock),
    })
  }

  function modifyInfo({ id: lockInfoId, brand, custName, authAccountId = '', gwId, gwName, uuid }: DoorLockView) {
    if (brand !== Brand.leqi) return open('pages/smartDoorLock/modifyInfokjx', { lockInfoId, custName })
    // The page for this brand is handed the gateway as the device and the lock's `uuid` as the
    // lock, next to the `lockInfoId` that both pages get.
    const entry = { deviceId: gwId, deviceName: gwName, lockId: uuid }
    return open('pages/smartDoorLock/modifyInfoLeqi', { lockInfoId, authAccountId }, entry)
  }

  async function unbind({ id, brand }: DoorLockView) {
    // Empty unless the brand's passwords have to be deleted at the door; then the red advice to
    // delete them first precedes the usual text.
    const warning = deletionWarning([brand])
    const tips: MessageOptions['tips'] = warning
      ? [{ red: `${warning}，建议删除门锁全部密码后再解绑门锁，` }, RECORDS_GO]
      : RECORDS_GO
    const submit = async () => !!(await okReply(unbindDoorLock({ id })))
    if (!(await confirm({ title: '确定要解绑该门锁吗？', tips, danger: '解绑', submit }))) return
    toast('解绑成功')
    // The lock is gone from here, so the screen closes where other actions would refresh it.
    finish()
  }

  // The record type demands an action for every `LockOperation`. Those without `whenReady` also
  // run on a lock that hasn't been set up, such as `unbind` and `settings`. `prepare` is the
  // set-up check alone, followed by a refresh.
  const actions: Record<LockOperation | 'prepare' | 'syncKeys' | 'remark', Action> = {
    bluetoothUnlock: whenReady(bluetoothUnlock),
    remoteUnlock: whenReady(lock => remote.unlock(lock, linkTo(lock))),
    sync: whenReady(andRefresh(sync)),
    syncKeys: whenReady(
      andRefresh(async lock => {
        const way = await wayTo(lock)
        if (way) await syncKeys(lock, linkTo(lock), way)
      }),
    ),
    prepare: whenReady(refresh),
    authorize: whenReady(authorize),
    tempPassword: whenReady(tempPassword),
    viewPassword,
    modifyInfo,
    unbind,
    changePassword: ({ id }) => open('pages/smartDoorLock/editPassword', { id }),
    adminPassword: whenReady(({ id }) => open('pages/smartDoorLockSubcontract/EditAdminPwdLm', { lockInfoId: id })),
    settings: ({ id }) => open('pages/smartDoorLock/doorLockSet', { id }),
    network: ({ id, sn, mac }) =>
      open('pages/smartDoorLockSubcontract/equipmentTipZero', {}, { lock: { id, sn, mac } }),
    syncInterval: ({ id, pwdSyncInterval: hours }) =>
      open('pages/smartDoorLockSubcontract/configfrequency', { id, hours }),
    remark: andRefresh(({ id, remark }) =>
      askRemark(remark, { submit: async remark => !!(await okReply(editDoorLockRemark({ id, remark }))) }),
    ),
  }

  // An object and not a flag, so that each run can recognize its own. Say action A is pending when
  // the screen shows again: `running` is cleared and action B may start. When A then ends,
  // `running` holds B's object, so A leaves it alone and B still blocks further taps.
  let running: object | undefined
  // A screen that was opened may go on saving after the user has left it.
  onShow(() => (running = undefined))
  /** One at a time: a second tap while a request is under way does nothing. */
  async function operate(type: keyof typeof actions, lock: DoorLockView): Promise<void> {
    if (running) return
    const mine = (running = {})
    try {
      await actions[type](lock)
    } finally {
      // In `finally`, so that an action that throws doesn't block the next tap.
      if (running === mine) running = undefined
    }
  }

  return { operate, remote }
}
