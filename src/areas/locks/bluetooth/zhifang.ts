// A Zhifang lock has no link to the network that could delete a password: the phone writes the deletion to it.
import { hexToBuffer, toHexText } from '@/areas/devices/bluetooth/bytes'
import { hasCode } from '@/areas/devices/bluetooth/errors'
import { delay, ignoring, withTimeout } from '@/areas/devices/bluetooth/timing'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { hexDigits } from '@/areas/devices/rules/mac'
import { notice } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { openAppSettings } from '@/platform/app'
import { BleCode, radio, type FoundDevice } from '@/platform/radio'
import { confirmRemoveDoorLockAuth, removeDoorLockAuth } from '../api/authorizations'
import { ZHIFANG_SERVICE } from '../rules/locks'

const WRITE = '0000AFF1-0000-1000-8000-00805F9B34FB'
const NOTIFY = '0000AFF2-0000-1000-8000-00805F9B34FB'
/**
 * The scan and the whole of `writeFrame` get this long apiece; the connection inside `writeFrame`
 * has the same limit, so discovery and writing share what it leaves over.
 */
const TIME_LIMIT = 15_000
const { central } = radio

/** Bytes 4 to 9 of what the lock advertises. */
const macOf = ({ advertisData }: FoundDevice) => toHexText(advertisData?.slice(4, 10)).toUpperCase()

/** With a fresh adapter; false when there is none, and the user has been told why. */
async function openAdapter(): Promise<boolean> {
  // An adapter still open from earlier work is closed first, and a failure to close it doesn't
  // stop the opening.
  await ignoring(central.close())
  await delay(300)
  try {
    await central.open()
  } catch (error) {
    if (hasCode(error, BleCode.switchedOff)) toast('请打开蓝牙')
    else void showBluetoothPrompt()
    return false
  }
  try {
    const { available } = await central.state()
    if (!available) toast('您的设备无法开启蓝牙连接')
    return available
  } catch (error) {
    if (hasCode(error, BleCode.notOpened)) void openAppSettings()
    return false
  }
}

/**
 * Gives the device id to connect to, or undefined when time runs out or the scan can't start. An
 * empty `mac` matches no device, so such a search ends without a result.
 */
async function findLock(mac: string): Promise<string | undefined> {
  let stopListening = () => {}
  const found = new Promise<string>(resolve => {
    // Listening begins before the scan, so that an early device isn't missed. A promise runs its
    // executor at once, so `stopListening` is already the real one when it is called below.
    stopListening = central.onFound(devices => {
      const lock = devices.find(device => mac && macOf(device) === hexDigits(mac))
      if (lock) resolve(lock.deviceId)
    })
  })
  const search = central.startScan({ allowDuplicates: false }).then(() => found)
  const deviceId = await withTimeout(search, TIME_LIMIT).catch(() => undefined)
  stopListening()
  await ignoring(central.stopScan())
  return deviceId
}

/**
 * The order matters: services and characteristics are looked up on the open connection before they
 * are used, and notifications are on before the frame goes out. A step that fails rejects, and
 * `deleteOnLock` turns that into a toast.
 */
async function writeFrame(deviceId: string, frame: string): Promise<void> {
  const service = ZHIFANG_SERVICE
  await central.connect(deviceId, TIME_LIMIT)
  await central.services(deviceId)
  await central.characteristics(deviceId, service)
  await central.startNotifications({ deviceId, service, characteristic: NOTIFY })
  await central.write({ deviceId, service, characteristic: WRITE }, hexToBuffer(frame))
}

/**
 * Asks up to three times, with 500 ms before the second and third, so the pauses add up to one
 * second at most. A failed request and an answer of 0 both lead to the next round.
 */
async function isConfirmed(id: string): Promise<boolean> {
  for (let round = 0; round < 3; round++) {
    if (round) await delay(500)
    const reply = await okReply(confirmRemoveDoorLockAuth({ id }))
    if (reply && reply.data !== 0) return true
  }
  return false
}

async function deleteOnLock(id: string, deviceId: string, frame: string): Promise<boolean> {
  try {
    await withTimeout(writeFrame(deviceId, frame), TIME_LIMIT)
  } catch (error) {
    toast(hasCode(error, BleCode.ownLimit) ? '开锁失败..' : '删除失败')
    return false
  }
  const isGone = await isConfirmed(id)
  if (!isGone) toast('删除失败')
  return isGone
}

/** True only when the authorization is gone, from the lock too; otherwise the user has been told why not. */
export async function removeOverBluetooth(id: string, mac: string): Promise<boolean> {
  try {
    if (!(await withLoading(openAdapter(), '正在查找门锁...'))) return false
    // The lock is looked for before the back end is asked to delete, so a lock out of reach leaves
    // the authorization untouched.
    const deviceId = await withLoading(findLock(mac), '正在查找门锁...')
    if (!deviceId) {
      void notice('蓝牙开锁失败，请检查电池电量或确认是否在门锁附近10m范围内')
      return false
    }
    const reply = await withLoading(okReply(removeDoorLockAuth({ id })), '删除中')
    // An answer without a frame leaves nothing to write and counts as done; no answer at all
    // counts as failed.
    if (!reply?.data) return !!reply
    return await withLoading(deleteOnLock(id, deviceId, reply.data), '密码删除中...')
  } finally {
    // Runs on the early returns too. It isn't awaited, so the caller gets the result without
    // waiting for the adapter to close.
    void ignoring(central.close())
  }
}
