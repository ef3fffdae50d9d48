/*
 * Finds locks over Bluetooth, has the back end check them, lists the valid ones and asks a chosen
 * one for its details. All of it goes through one queue, which `link` creates when it is first
 * needed and `release` closes and forgets. Each scan begins with a new queue, while `connect` goes
 * on with the present one. The end of the scope closes whichever queue is held then.
 */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { toHexText } from '@/areas/devices/bluetooth/bytes'
import { Brand } from '@/areas/devices/rules/brands'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { toMac } from '@/areas/devices/rules/mac'
import { verifyLockSerial, type SerialCheck } from '@/areas/locks/api/binding'
import { DoorLockBleQueue } from '@/areas/locks/bluetooth/queue'
import { LOCK_NAME_PREFIX } from '@/areas/locks/rules/locks'
import type { FoundLock } from '@/areas/locks/screens'
import { notice } from '@/components/overlay/dialogs'
import { okReply } from '@/core/request'
import { getSystemSwitchState, type FoundDevice } from '@/platform/radio'

export interface NearbyLock extends SerialCheck {
  device: FoundDevice
  name: string
  serial: string
}

/** A lock advertises several times a second. */
const CHECKS_EVERY = 5000

/** Looks for Lumio locks, and asks the back end about each. */
export function useNearbyLocks(authAccountId: string) {
  // Only a new array is noticed by a shallow ref, so rows are added and replaced by assignment,
  // not in place.
  const locks = shallowRef<NearbyLock[]>([])
  const isScanning = ref(false)
  /** By name: from when on it is asked about again. */
  const nextChecks = new Map<string, number>()
  let queue: DoorLockBleQueue | undefined
  let isGone = false

  async function identifyLock(device: FoundDevice): Promise<void> {
    const name = device.localName ?? ''
    // A name not seen before counts as due since 0. The name is put in upper case for the
    // comparison, the prefix is not.
    if (!name.toUpperCase().startsWith(LOCK_NAME_PREFIX) || Date.now() < (nextChecks.get(name) ?? 0)) return
    // Infinity keeps further advertisements from asking again while this request is under way. An
    // answer at 12000 then allows the next one from 17000, also if it failed or the lock wasn't
    // valid.
    nextChecks.set(name, Infinity)
    const serial = name.slice(LOCK_NAME_PREFIX.length)
    const bleAdvertiseData = toMac(toHexText(device.advertisData))
    const check = (await okReply(verifyLockSerial({ brand: Brand.lumio, authAccountId, sn: serial, bleAdvertiseData })))
      ?.data
    nextChecks.set(name, Date.now() + CHECKS_EVERY)
    // A negative or missing answer adds no row, and leaves one from an earlier answer in place.
    if (!check?.isValid) return
    const lock = { ...check, device, name, serial }
    // The advertised name identifies a row. A new lock goes to the top if it can still be bound,
    // and to the end if it is bound already.
    const place = locks.value.findIndex(other => other.name === name)
    // A row keeps its place, so that no other slides under the finger.
    if (place >= 0) locks.value = locks.value.with(place, lock)
    else locks.value = lock.isBound ? [...locks.value, lock] : [lock, ...locks.value]
  }

  // Leaves the found locks listed. The next `link` builds a new queue with listeners of its own.
  function release(): void {
    queue?.closeBluetooth()
    queue = undefined
    isScanning.value = false
  }

  function link(): DoorLockBleQueue {
    if (queue) return queue
    queue = new DoorLockBleQueue({ lockId: '', authAccountId })
    queue.addReceiveListener(event => {
      if (event.name === 'find_bles') void identifyLock(event.device)
      if (event.name === 'not_author') void showBluetoothPrompt()
      if (event.name === 'not_author' || event.name === 'disconnect') isScanning.value = false
    })
    return queue
  }

  async function startScan(): Promise<void> {
    const { locationEnabled, bluetoothEnabled } = await getSystemSwitchState()
    const list = [...(locationEnabled ? [] : ['系统定位服务未开启']), ...(bluetoothEnabled ? [] : ['手机蓝牙未开启'])]
    // The scope may have ended during the wait; a queue opened now would have nobody left to close
    // it.
    if (isGone) return
    if (list.length) return notice({ title: '以下功能未开启', icon: 'warning', tips: '绑定门锁需要开启以下功能', list })
    // A queue that has been aimed at one lock reports no others.
    release()
    isScanning.value = true
    await link().startScan()
    // A phone that refuses says nothing.
    isScanning.value = queue?.phase === 'scanning'
  }

  function stopScan(): void {
    queue?.stopScan()
    isScanning.value = false
  }

  /** Asks the lock who it is; undefined when it can't be reached. */
  async function connect({ device, serial }: NearbyLock): Promise<FoundLock | undefined> {
    const queue = link()
    // The scan has to end before the queue is aimed at the one device.
    stopScan()
    queue.aimAt(device)
    const outcome = await queue.run({
      sceneKey: 'GET_LOCK_INFO',
      exclusive: true,
      extraParam: { sn: serial, authAccountId },
    })
    // A queue that failed is closed, so that the next attempt begins with a new one.
    if (!outcome.ok) return void release()
    const { isActivated, preLockId, deviceId } = outcome.extra
    // The queue stays open for the caller to go on with, but it is still held here: `release`, a
    // new scan or the end of the scope closes it for the caller too.
    return { serial, isActivated, preLockId, deviceId, queue }
  }

  onScopeDispose(() => {
    isGone = true
    release()
  })

  return { locks, isScanning, startScan, stopScan, connect, release }
}
