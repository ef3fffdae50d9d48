// Opening a door without an authorization of one's own: from afar, or with a password or key for the moment.
import { Brand } from '@/areas/devices/rules/brands'
import {
  checkTempPassword,
  getBluetoothKeyByAuthId,
  getDoorLockTempAuth,
  getDoorLockTempPassword,
  type TemporaryAccessQuery,
} from '@/areas/locks/api/authorizations'
import { getRemoteUnlockResult, remoteOpenDoorLock } from '@/areas/locks/api/locks'
import { AccessPurpose, AuthType, LockNetwork, PwdType } from '@/areas/locks/codes'
import { inspectionAccess, workOrderAccess } from '@/areas/locks/rules/decisions'
import { lockCan } from '@/areas/locks/rules/abilities'
import { REMOTE_UNLOCK_TIME } from '@/areas/locks/rules/locks'
import { holds } from '../../checks'
import { HOUR } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { roles } from '../accounts/roles'
import type { Room } from '../houses/model'
import { findRoom, isHome } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { isOccupied, statusOf } from '../houses/state'
import { authorize, recordUnlocking } from './actions'
import type { Authorization, DoorLock } from './model'
import { openOrdersIn } from './people'
import { findLock, isLumio } from './state'

const TEMPORARY = 'mk_smartDevices_doorLoc_hqlsmm'
const REMOTE = 'mk_smartDevices_doorLoc_yckm'
const WAKES_AFTER = 8000

function whoAsks({ store, me }: Context) {
  const { name, phone } = staffOf(store, me.employee.empId)
  return { personName: name, personPhone: phone }
}

/** Into a home that somebody lives in only those in charge of the whole company let themselves without an errand. */
const mayEnter = ({ store, me }: Context, lock: DoorLock) =>
  roles[me.employee.roleId].seesAll || !isOccupied(statusOf(store, store.houses.rooms.get(lock.roomId)!))

const authTypes: Partial<Record<AccessPurpose, AuthType>> = {
  [AccessPurpose.repair]: AuthType.repair,
  [AccessPurpose.cleaning]: AuthType.cleaning,
}

function letIn(context: Context, lock: DoorLock, pwdType: PwdType, purpose?: AccessPurpose): Authorization {
  const { store, me } = context
  const isPassing = pwdType === PwdType.bluetooth
  return authorize(store, lock, {
    ...whoAsks(context),
    authType: (purpose && authTypes[purpose]) || AuthType.other,
    pwdType,
    isPassing,
    begin: store.now(),
    end: store.now() + (isPassing ? HOUR / 6 : 2 * HOUR),
    comment: '临时密码',
    empId: me.employee.empId,
  })
}

const hasTempPasswords = (lock: DoorLock) => lock.isOnline || lockCan(lock.brand, 'givesTempPasswordOffline')

function errandRefusal(context: Context, room: Room, { bizType, pwdType }: TemporaryAccessQuery): string | undefined {
  const { store } = context
  const isAllowedBy = (rule: typeof workOrderAccess) => decided(store, rule, room.home.deptId)?.includes(pwdType)
  const isInspection = bizType === AccessPurpose.other && holds(context, ['mk_inspection_index', 'mk_inspection_task'])
  if (isInspection && isAllowedBy(inspectionAccess)) return undefined
  if (!isAllowedBy(workOrderAccess)) return '企业未开启此开门方式'
  // The main door is on the way to every room behind it.
  const rooms = isHome(room) ? store.houses.rooms.by('home', room.home.id) : [room]
  const orders = rooms.flatMap(({ id }) => openOrdersIn(store, id))
  const mayWork = orders.some(order => holds(context, `mk_workorder_${order.kind}_ck`))
  return mayWork ? undefined : '该房源没有您可处理的进行中工单'
}

function accessRefusal(context: Context, room: Room, lock: DoorLock, query: TemporaryAccessQuery): string | undefined {
  if (query.pwdType === PwdType.bluetooth && !isLumio(lock) && lock.brand !== Brand.sciener)
    return '此门锁不支持蓝牙开门'
  if (query.pwdType !== PwdType.bluetooth && !hasTempPasswords(lock)) return '离线设备不支持该操作'
  if (query.bizType !== AccessPurpose.lockDetail) return errandRefusal(context, room, query)
  if (!holds(context, [TEMPORARY, REMOTE])) return '您没有开门权限，请联系管理员'
  findLock(context, lock.id, [TEMPORARY, REMOTE])
  return mayEnter(context, lock) ? undefined : '租客在租期间，您没有开门权限，请联系管理员'
}

export const openingHandlers = [
  answer(checkTempPassword, ({ id }, context) => mayEnter(context, findLock(context, id, TEMPORARY))),
  answer(getDoorLockTempPassword, ({ id }, context) => {
    const lock = findLock(context, id, TEMPORARY)
    if (!mayEnter(context, lock)) fail('租客在租期间，您没有获取临时密码的权限')
    if (!hasTempPasswords(lock)) fail('离线设备不支持该操作')
    const { pwd = '', end } = letIn(context, lock, PwdType.temporary)
    return { pwd, expiredTime: end }
  }),
  answer(getDoorLockTempAuth, (query, context) => {
    const room = findRoom(context, query.houseId)
    const { doorLocks } = context.store
    const [lock] = [...doorLocks.by('room', room.id), ...doorLocks.by('room', room.home.id)]
    const failReason = lock ? accessRefusal(context, room, lock, query) : '房源未绑定门锁'
    if (!lock || failReason) return { isSeccess: false, failReason }
    const pwdType = query.pwdType === PwdType.bluetooth ? PwdType.bluetooth : PwdType.temporary
    const { id, thirdId, pwd, end } = letIn(context, lock, pwdType, query.bizType)
    return { isSeccess: true, pwdAuthId: id, thirdPartyPwdId: thirdId, pwdContent: pwd, endTime: end }
  }),
  answer(getBluetoothKeyByAuthId, ({ id }, { store, me }) => {
    const auth = store.lockAuths.get(id)
    const lock = auth?.empId === me.employee.empId ? store.doorLocks.get(auth.lockId) : undefined
    if (!auth || !lock) fail('蓝牙钥匙不存在或已失效')
    return { id: lock.id, keyContent: auth.thirdId, uuid: lock.sn, sn: lock.sn, mac: lock.mac }
  }),

  answer(remoteOpenDoorLock, ({ id }, context) => {
    const { store } = context
    const lock = findLock(context, id, REMOTE)
    const wakesLater = lock.type === LockNetwork.fourG
    if (!lock.isRemoteUnlockOn) fail('远程开锁方式已禁用')
    if (!lock.isOnline && !wakesLater) fail('门锁离线，无法远程开锁')
    const time = store.now() + (wakesLater ? WAKES_AFTER : 0)
    if (wakesLater)
      lock.remoteOpening = { expiry: store.now() + REMOTE_UNLOCK_TIME, doneAt: lock.isOnline ? time : undefined }
    if (lock.isOnline) recordUnlocking(store, lock, '远程开锁', whoAsks(context), { time })
  }),
  answer(
    getRemoteUnlockResult,
    ({ id }, context) => (findLock(context, id, REMOTE).remoteOpening?.doneAt ?? Infinity) <= context.store.now(),
  ),
]
