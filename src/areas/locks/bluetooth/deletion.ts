// Where no network reaches a lock to delete a password, the phone writes the deletion to it.
import { isTarget } from '@/areas/devices/bluetooth/recognition'
import { delay, withTimeout } from '@/areas/devices/bluetooth/timing'
import { BleTransport } from '@/areas/devices/bluetooth/transport'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { notice } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { getSystemSwitchState } from '@/platform/radio'
import { confirmRemoveDoorLockAuth, removeDoorLockAuth, type LockAuth } from '../api/authorizations'
import { PwdType } from '../codes'
import type { DeletionChannel } from '../rules/abilities'

const TIME_LIMIT = 15_000

/** Aims the link at the lock. False when it isn't near or Bluetooth can't be used, and the user has been told. */
async function findLock(link: BleTransport, mac: string): Promise<boolean> {
  if (!(await getSystemSwitchState()).bluetoothEnabled) {
    toast('请打开蓝牙')
    return false
  }
  const search = new Promise<'found' | 'refused'>(resolve => {
    link.addReceiveListener(event => {
      if (event.name === 'not_author') resolve('refused')
      if (event.name !== 'find_bles' || !isTarget(event.device, { sn: '', mac })) return
      link.aimAt(event.device)
      resolve('found')
    })
  })
  void link.startScan()
  const outcome = await withTimeout(search, TIME_LIMIT).catch(() => 'away')
  if (outcome === 'refused') void showBluetoothPrompt()
  else if (outcome === 'away' && (await link.getBluetoothAdapterState()))
    void notice('蓝牙开锁失败，请检查电池电量或确认是否在门锁附近10m范围内')
  return outcome === 'found'
}

/** False when the lock can't have got the frame. */
const writeFrame = (link: BleTransport, frame: string) =>
  new Promise<boolean>(resolve => {
    link.addReceiveListener(({ name }) => {
      if (name === 'connect_error') resolve(false)
      // A link that goes down may have carried the frame: the vendor knows.
      if (name === 'write_successful' || name === 'disconnect') resolve(true)
    })
    void link.write(frame, () => resolve(false))
  })

async function isConfirmed(id: string): Promise<boolean> {
  for (let round = 0; round < 3; round++) {
    if (round) await delay(500)
    const reply = await okReply(confirmRemoveDoorLockAuth({ id }))
    if (reply && reply.data !== 0) return true
  }
  return false
}

/** Without a frame there is nothing to write: the vendor knows whether the lock has forgotten the password. */
async function deleteOnLock(id: string, link: BleTransport, frame?: string): Promise<boolean> {
  const isWritten = !frame || (await withTimeout(writeFrame(link, frame), TIME_LIMIT).catch(() => undefined))
  const isGone = !!isWritten && (await isConfirmed(id))
  if (!isGone) toast(isWritten === undefined ? '开锁失败..' : '删除失败')
  return isGone
}

/** True only when the authorization is gone, from the lock too; otherwise the user has been told why not. */
export async function deleteAtTheDoor(
  { id, pwdType }: LockAuth,
  mac: string,
  channel: DeletionChannel,
): Promise<boolean> {
  const link = new BleTransport({ channel })
  try {
    if (!(await withLoading(findLock(link, mac), '正在查找门锁...'))) return false
    const reply = await withLoading(okReply(removeDoorLockAuth({ id })), '删除中')
    // A Bluetooth key stands in no lock, whatever the answer holds.
    if (!reply || pwdType === PwdType.bluetooth) return !!reply
    return await withLoading(deleteOnLock(id, link, reply.data), '密码删除中...')
  } finally {
    link.closeBluetooth()
  }
}
