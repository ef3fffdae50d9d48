// Bringing a Lumio lock and the back end into step: through the network, or with the phone at the door.
import { BUSY } from '@/areas/devices/bluetooth/queue'
import { requireBluetooth, withProgress } from '@/areas/devices/flows/prompts'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast, withLoading } from '@/core/feedback'
import { okReply, outcomeOf } from '@/core/request'
import { radio } from '@/platform/radio'
import { syncDoorLockInfo, syncDoorLockKeysByNetwork, type DoorLockView } from '../api/locks'
import type { LockLink } from '../bluetooth/useLockLink'
import { flagsOf, isNetworked, isRealtimeLock, missingStep } from '../rules/locks'

export type Way = 'network' | 'bluetooth'

/** An Android phone finds devices only while its location is on. */
export const nearLockHint = () => `请确保手机蓝牙${radio.platformType === 'android' ? '及定位' : ''}打开并靠近门锁`

/** Undefined when the user takes neither way; `otherwise` names that choice. */
export async function chooseWay(
  lock: Pick<DoorLockView, 'type'>,
  { title = '选择下发方式', tips = '', otherwise = '', onlyAtDoor = false } = {},
): Promise<Way | undefined> {
  const when = isRealtimeLock(lock) ? '通过网关即时下发，无需到门口' : '门锁下次唤醒时生效，无需到门口'
  const way = await chooseRecord<Way>({
    title,
    tips,
    otherwise,
    choices: [
      ...(isNetworked(lock) && !onlyAtDoor ? [{ value: 'network', title: '网络下发', lines: [when] } as const] : []),
      { value: 'bluetooth', title: '蓝牙下发', lines: [nearLockHint()] },
    ],
  })
  return way ?? undefined
}

/** A lock without a network leaves no choice. */
export const wayTo = (lock: DoorLockView): Promise<Way | undefined> =>
  isNetworked(lock) ? chooseWay(lock) : Promise.resolve('bluetooth')

export async function syncKeysByBle(link: LockLink, timeOut?: number): Promise<boolean> {
  return (await link.run({ sceneKey: 'KEY_SYNC', exclusive: true, timeOut })).ok
}

export async function syncKeysByNetwork(lock: DoorLockView, link: LockLink): Promise<boolean> {
  link.release()
  const outcome = await outcomeOf(syncDoorLockKeysByNetwork({ id: lock.id }))
  if (outcome.kind === 'refused') toast(outcome.msg || '同步失败')
  if (outcome.kind !== 'done') return false
  const isOutOfReach = outcome.data?.isNeedBleSync === 1
  // A lock asleep fetches them when it wakes.
  if (isOutOfReach && isRealtimeLock(lock)) toast('网关不在线')
  return !isOutOfReach
}

export const bluetoothProgress = () => ({ running: '正在通过蓝牙同步', hint: nearLockHint() })

/** False while the lock is at work or Bluetooth is off, and the user has been told. */
async function requireLock(link: LockLink): Promise<boolean> {
  if (!link.isBusy) return requireBluetooth()
  toast(BUSY)
  return false
}

/** Brings the keys to the lock, and tells how that ended. */
export async function syncKeys(lock: DoorLockView, link: LockLink, way: Way): Promise<boolean> {
  if (way === 'network')
    return withProgress(syncKeysByNetwork(lock, link), { running: '正在同步中...', done: '操作成功' })
  if (!(await requireLock(link))) return false
  const isDone = await withProgress(syncKeysByBle(link), bluetoothProgress(), () => link.release())
  if (isDone) await okReply(syncDoorLockInfo({ id: lock.id }, { silent: true }))
  toast(isDone ? '同步成功' : '同步失败', 4000)
  return isDone
}

/** Each command has a time limit of its own: a lock with much to tell isn't given up while it does. */
async function readLock(lock: DoorLockView, link: LockLink): Promise<boolean> {
  if (!(await link.waitConnected())) return false
  const outcomes = await Promise.all([
    link.run({ sceneKey: 'TIME_SYNC' }),
    flagsOf(lock).isLockKeyNeedSync ? link.run({ sceneKey: 'KEY_SYNC' }) : { ok: true },
    link.run({ sceneKey: 'GET_LOCK_INFO' }),
    link.run({ sceneKey: 'LOCK_SETTINGS' }),
    link.run({ sceneKey: 'PULL_RECORD', exclusive: true }),
  ])
  const isDone = outcomes.every(({ ok }) => ok)
  if (isDone) await okReply(syncDoorLockInfo({ id: lock.id }, { silent: true }))
  return isDone
}

/** Clock, keys, battery, settings and records. */
export async function syncInfo(lock: DoorLockView, link: LockLink, way: Way): Promise<void> {
  if (way === 'network') {
    link.release()
    const work = okReply(syncDoorLockInfo({ id: lock.id })).then(Boolean)
    if (await withProgress(work, { running: '正在同步中...' })) toast('同步成功')
  } else if (await requireLock(link)) {
    const isDone = await withProgress(readLock(lock, link), bluetoothProgress(), () => link.release())
    toast(isDone ? '同步成功' : '同步失败')
  }
}

export async function initBleLock(link: LockLink): Promise<void> {
  if (!(await requireLock(link))) return
  const { ok } = await withLoading(link.run({ sceneKey: 'INITIALIZE', exclusive: true }), '初始化中...')
  toast(ok ? '初始化成功' : '初始化失败，请重试')
}

async function activateDoorLock(link: LockLink): Promise<void> {
  if (!(await requireBluetooth())) return
  const work = link.run({ sceneKey: 'LOCK_BIND' }).then(({ ok }) => ok)
  const texts = { running: '门锁激活中...', hint: nearLockHint(), done: '激活成功', failed: '激活失败，请重试' }
  void work.then(ok => (ok ? link.run({ sceneKey: 'KEY_SYNC' }) : undefined))
  await withProgress(work, texts, () => link.release())
}

/** Offers the step that a new lock lacks. True when it lacks none. */
export async function requireReady(lock: DoorLockView, link: LockLink): Promise<boolean> {
  const step = missingStep(lock)
  if (!step) return true
  const name = step === 'activation' ? '激活' : '初始化'
  const tips = `${name}后才能使用。${nearLockHint()}`
  if (await confirm({ title: `门锁尚未${name}`, tips, confirmText: `立即${name}` }))
    await (step === 'activation' ? activateDoorLock(link) : initBleLock(link))
  return false
}
