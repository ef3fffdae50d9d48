// What each command does to the records once the lock has carried it out.
import type { CommandExtra, GeneratedCommand } from '@/areas/devices/api/commands'
import { lockCommandGenerate, lockCommandResponse } from '@/areas/locks/api/commands'
import { AuthStatus, lockSceneTable, type LockScene } from '@/areas/locks/codes'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { flag } from '../../queries'
import { beginCommand, takeAnswer, WIFI_PASSWORD, type Command } from '../devices/frames'
import { recordUnlocking, syncKeys } from './actions'
import { findUnboundLock } from './binding'
import type { DoorLock } from './model'
import { requireAdminPwd } from './settings'
import { authStatus, findLock, isLumio, needsKeySync } from './state'

type Extra = Record<string, string | undefined>

interface Scene {
  /** Without it the scene is open to whoever may see the lock or holds a key of it. */
  mark?: Mark
  /** Undefined when there is nothing to transfer. */
  plan(context: Context, lock: DoorLock, extra: Extra): Omit<Command, 'scene'> | undefined
}

const SETTINGS = 'mk_smartDevices_doorLoc_set'

const keysOf = ({ store, me }: Context, lock: DoorLock) =>
  store.lockAuths
    .by('lock', lock.id)
    .filter(auth => auth.isPassing && auth.empId === me.employee.empId && authStatus(store, auth) === AuthStatus.active)

const enrolment: Scene = {
  mark: 'mk_smartDevices_doorLoc_sqmm',
  plan: ({ store }) => ({ answers: 2, finish: () => ({ keyId: `key_${store.newId()}` }) }),
}
const withoutEffect: Scene = { plan: () => ({ finish() {} }) }

const scenes: Partial<Record<LockScene, Scene>> = {
  BLUETOOTH_UNLOCK: {
    plan(context, lock, { bleKeyId }) {
      const key = keysOf(context, lock).find(({ thirdId }) => thirdId === bleKeyId) ?? fail('蓝牙钥匙不存在或已失效')
      if (!lock.isBleUnlockOn) fail('蓝牙开锁方式已禁用')
      const finish = () => {
        recordUnlocking(context.store, lock, '蓝牙开锁', key, { isInLock: true })
        lock.isPowerRead = false
      }
      return { steps: 2, finish }
    },
  },
  PULL_RECORD: {
    plan({ store }, lock) {
      const unknown = store.unlockings.by('lock', lock.id).filter(({ isInLock }) => isInLock)
      return unknown.length ? { finish: () => unknown.forEach(record => (record.isInLock = false)) } : undefined
    },
  },
  KEY_SYNC: {
    plan: ({ store }, lock) =>
      needsKeySync(store, lock) ? { steps: 2, finish: () => syncKeys(store, lock) } : undefined,
  },
  GET_LOCK_INFO: { plan: (_context, lock) => ({ finish: () => void (lock.isPowerRead = true) }) },
  TIME_SYNC: withoutEffect,
  LOCK_SETTINGS: withoutEffect,
  LOCK_BIND: { mark: SETTINGS, plan: (_context, lock) => ({ finish: () => void (lock.isActivated = true) }) },
  INITIALIZE: {
    mark: SETTINGS,
    plan: (_context, lock) => ({ finish: () => lock.isActivated && void (lock.isInitialized = true) }),
  },
  LOCAL_ADD_CARD: enrolment,
  LOCAL_ADD_FP: enrolment,
  LOCAL_ADD_FACE: enrolment,
  WIFI_CONFIG: {
    mark: SETTINGS,
    plan(_context, lock, { pwd }) {
      const isRight = pwd === WIFI_PASSWORD
      const finish = () => {
        lock.isOnline ||= isRight
        return isRight && { isCompleted: 1 }
      }
      return { answers: 2, meanwhile: { isCompleted: 0 }, finish }
    },
  },
}

function forBoundLock(context: Context, id: string, key: LockScene, extra: Extra): GeneratedCommand {
  const { store } = context
  const scene = scenes[key] ?? fail('门锁不支持该指令')
  const lock = ownRecord(context, store.doorLocks.get(id), '门锁不存在或已解绑')
  if (scene.mark || !keysOf(context, lock).length)
    findLock(context, id, scene.mark ?? ['mk_smartDevices_doorLoc_ck', 'mk_smartDevices_doorLoc_bd'])
  if (!isLumio(lock)) fail('门锁不支持该指令')
  const command = scene.plan(context, lock, extra)
  return command
    ? beginCommand(store, { scene: lockSceneTable[key], ...command })
    : { traceId: store.newId(), content: '' }
}

/** Before it is bound a lock can only be asked who it is, and be given its administrator. */
function forUnboundLock(context: Context, key: LockScene, extra: Extra): GeneratedCommand {
  requireRight(context, 'mk_smartDevices_doorLoc_bd')
  if (key !== 'GET_LOCK_INFO' && key !== 'LOCK_BIND') fail('请先绑定门锁')
  const lock = findUnboundLock(context, extra.sn) ?? fail('未找到设备')
  const changes = key === 'LOCK_BIND' && {
    isActivated: true,
    isInitialized: true,
    adminPwd: requireAdminPwd(extra.adminPwd),
  }
  const finish = () => void Object.assign(lock, changes, changes && extra.name && { name: extra.name })
  const extraParam: CommandExtra = { preLockId: lock.id, deviceId: lock.sn, isActivated: flag(lock.isActivated) }
  return { ...beginCommand(context.store, { scene: lockSceneTable[key], finish }), extraParam }
}

export const commandHandlers = [
  answer(lockCommandGenerate, ({ cmdScene, id, extraParam = {} }, context) => {
    const key = (Object.keys(lockSceneTable) as LockScene[]).find(name => lockSceneTable[name] === cmdScene)
    if (!key) fail('门锁不支持该指令')
    return id ? forBoundLock(context, id, key, extraParam as Extra) : forUnboundLock(context, key, extraParam as Extra)
  }),
  answer(lockCommandResponse, ({ respContent }, { store }) => takeAnswer(store, respContent)),
]
