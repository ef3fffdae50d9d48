import { Brand } from '@/areas/devices/rules/brands'
import {
  addDirectPwdAuth,
  addDoorLockAuth,
  confirmRemoveDoorLockAuth,
  extendDoorLockAuth,
  freezeDoorLockAuth,
  getLockAuthStat,
  getLockFaceFeature,
  inviteToEnterFace,
  listLockAuths,
  removeDoorLockAuth,
  saveFacePhoto,
  unfreezeDoorLockAuth,
  viewAuthorizationPassword,
  type Grant,
  type LockAuth,
  type LockAuthResult,
  type NewLockAuth,
} from '@/areas/locks/api/authorizations'
import { AuthStatus, AuthType, lockSceneTable, PwdType, pwdTypes } from '@/areas/locks/codes'
import { isPassword } from '@/areas/locks/rules/authorizations'
import { deletionChannelOf, lockCan } from '@/areas/locks/rules/abilities'
import { formatPeriod, parseDate } from '@/core/date'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { beginCommand } from '../devices/frames'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { phoneFor } from '../people/phones'
import { authorize, changeKey } from './actions'
import type { Authorization, DoorLock } from './model'
import { authsOf, authStatus, endOf, findAuthorization, findLock, isKnown, isLumio, leavingOf } from './state'

const VIEW = 'mk_smartDevices_doorLoc_ck'
const GRANT = 'mk_smartDevices_doorLoc_sqmm'
const REMOVE = 'mk_smartDevices_doorLoc_scsqmm'

function toAuth(store: Store, lock: DoorLock, auth: Authorization): LockAuth {
  const { id, authType, pwdType, personName, personPhone, comment, fileUrl, activationInfo, createTime } = auth
  return {
    ...{ id, authType, pwdType, personName, personPhone, comment, fileUrl, activationInfo, createTime },
    brand: lock.brand,
    status: authStatus(store, auth),
    syncStatus: flag(isKnown(store, lock, auth)),
    pwdTypeName: pwdTypes[pwdType].name,
    startTime: auth.begin,
    endTime: endOf(store, auth),
    createrName: staffOf(store, auth.empId).name,
  }
}

/** The number of somebody who lives there takes the same right here as everywhere. */
const phoneOf = ({ me }: Context, { authType, personPhone }: Authorization) =>
  authType === AuthType.checkIn ? phoneFor(me, 'checkIn', personPhone) : personPhone

function readGrant({ store, me }: Context, grant: Grant) {
  const { authType, personName, personPhone = '', comment = '', bizId = '' } = grant
  const begin = parseDate(grant.startTime)?.getTime() ?? fail('请输入授权开始时间')
  const end = parseDate(grant.endTime)?.getTime()
  if (end !== undefined && end <= Math.max(begin, store.now())) fail('授权结束时间须晚于开始时间和当前时间')
  return { authType, personName, personPhone, comment, bizId, begin, end, empId: me.employee.empId }
}

const isEnrolled = (pwdType: PwdType, { isLocalAddFace }: NewLockAuth) =>
  pwdType === PwdType.card || pwdType === PwdType.fingerprint || (pwdType === PwdType.face && isLocalAddFace === 1)

/** Why this lock can't take this kind of key now. */
function refusalOf(lock: DoorLock, pwdType: PwdType): string | undefined {
  const others: Record<number, PwdType> = { [Brand.zhifang]: PwdType.bluetooth, [Brand.vooct]: PwdType.face }
  if (isLumio(lock)) return lock.isInitialized ? undefined : '门锁尚未完成激活和初始化'
  if (pwdType !== PwdType.password && pwdType !== others[lock.brand]) return '该门锁不支持此开门方式'
  return lock.isOnline || lockCan(lock.brand, 'authorizesOffline') ? undefined : '门锁离线'
}

function grantOne(context: Context, lock: DoorLock, pwdType: PwdType, query: NewLockAuth): LockAuthResult {
  const { store } = context
  if (isEnrolled(pwdType, query) && !lock.isOnline) fail('门锁离线，请使用蓝牙录入')
  const about = { doorLockId: lock.id, brand: lock.brand, pwdType }
  const failMsg = refusalOf(lock, pwdType)
  if (failMsg) return { ...about, isSucceed: 0, failMsg }

  const auth = authorize(store, lock, {
    ...readGrant(context, query),
    pwdType,
    awaitsFace: pwdType === PwdType.face && !isEnrolled(pwdType, query) && !query.fileId,
    isSynced: !isLumio(lock) || (lock.isOnline && query.isSendByNetwork !== 0),
  })
  if (query.isSendNotify && auth.personPhone) {
    const period = formatPeriod(auth.begin, auth.end, { time: 'minute' })
    const key = auth.pwd ? `密码${auth.pwd}` : pwdTypes[pwdType].name
    store.send({
      to: auth.personPhone,
      text: `您可使用${key}开启${placeOf(store, lock.roomId).fullAddress}，有效期${period}`,
    })
  }
  const { status, startTime, activationInfo } = toAuth(store, lock, auth)
  const isNeedSync = flag(!auth.isSynced)
  return { ...about, isSucceed: 1, pwd: auth.pwd, status, startTime, endTime: auth.end, activationInfo, isNeedSync }
}

/** Only a Lumio lock can be told beside the door: out of the network's reach, any other refuses a change. */
function sendChange(
  { store }: Context,
  lock: DoorLock,
  auth: Authorization,
  verb: string,
  change: Partial<Authorization>,
): void {
  if (auth.isRemoving && !change.isRemoving) fail('该授权已删除，等待同步到门锁')
  if (!lock.isOnline && !isLumio(lock)) fail(`门锁离线，无法${verb}，请恢复联网后重试`)
  changeKey(store, auth, change)
}

function awaitingFace(context: Context, id: string, mark: Parameters<typeof findAuthorization>[2]) {
  const found = findAuthorization(context, id, mark)
  return authStatus(context.store, found.auth) === AuthStatus.awaitsFace ? found : fail('该授权无需录入人脸')
}

export const authorizationHandlers = [
  answer(listLockAuths, (query, context) => {
    const lock = findLock(context, query.doorLockId, VIEW)
    const auths = authsOf(context.store, lock).reverse()
    return page(
      auths.map(auth => ({ ...toAuth(context.store, lock, auth), personPhone: phoneOf(context, auth) })),
      query,
    )
  }),
  answer(getLockAuthStat, ({ id }, context) => {
    const statuses = authsOf(context.store, findLock(context, id, VIEW)).map(auth => authStatus(context.store, auth))
    const count = (wanted: AuthStatus) => statuses.filter(status => status === wanted).length
    return {
      inEffectiveTotal: count(AuthStatus.active),
      beEffectiveTotal: count(AuthStatus.upcoming),
      frozenTotal: count(AuthStatus.frozen),
      beCollectFaces: count(AuthStatus.awaitsFace),
    }
  }),
  answer(viewAuthorizationPassword, ({ id }, context) => {
    const { auth } = findAuthorization(context, id, ['mk_smartDevices_doorLoc_seemm', GRANT])
    return auth.pwd ?? fail('该授权没有密码')
  }),

  answer(addDoorLockAuth, (query, context) => {
    requireRight(context, GRANT)
    const locks = [...new Set(query.doorLockIdList)].map(id => findLock(context, id, GRANT))
    return {
      authResultList: locks.flatMap(lock =>
        query.pwdTypeList.map(type => grantOne(context, lock, Number(type) as PwdType, query)),
      ),
    }
  }),
  answer(addDirectPwdAuth, ({ lockId, thirdId, pwdType, ...grant }, context) => {
    const lock = findLock(context, lockId, GRANT)
    if (!thirdId) fail('门锁未返回钥匙编号')
    if (authsOf(context.store, lock).some(auth => auth.thirdId === thirdId)) return
    authorize(context.store, lock, { ...readGrant(context, grant), pwdType, thirdId })
  }),

  answer(freezeDoorLockAuth, ({ id }, context) => {
    const { lock, auth } = findAuthorization(context, id, 'mk_smartDevices_doorLoc_djsqmm')
    if (lock.brand === Brand.plain) fail('普通门锁无法单独冻结密码，请删除授权后修改门锁密码')
    sendChange(context, lock, auth, '冻结', { isFrozen: true })
  }),
  answer(unfreezeDoorLockAuth, ({ id }, context) => {
    const { lock, auth } = findAuthorization(context, id, 'mk_smartDevices_doorLoc_jdsqmm')
    sendChange(context, lock, auth, '解冻', { isFrozen: false })
  }),
  answer(extendDoorLockAuth, ({ doorLockPwdAuthId, newEndTime }, context) => {
    const { lock, auth } = findAuthorization(context, doorLockPwdAuthId, 'mk_smartDevices_doorLoc_mmyc')
    if (!(newEndTime > (endOf(context.store, auth) ?? Infinity))) fail('新结束日期必须晚于当前失效日期')
    if (leavingOf(context.store, auth)) fail('被授权人已离房，请重新授权')
    sendChange(context, lock, auth, '延长', { end: newEndTime, lastsWithStay: false })
  }),
  answer(removeDoorLockAuth, ({ id }, context) => {
    const { store } = context
    const { lock, auth } = findAuthorization(context, id, REMOVE)
    const remove = () => void (store.lockAuths.get(id) && store.lockAuths.remove(auth))
    // Such a lock is told by the phone, and confirms to its vendor.
    if (deletionChannelOf(lock.brand))
      return isPassword(auth)
        ? beginCommand(store, { scene: lockSceneTable.DEL_PWD, finish: remove }).content
        : remove()
    sendChange(context, lock, auth, '删除', { isRemoving: true })
    return auth.isSynced ? remove() : undefined
  }),
  answer(confirmRemoveDoorLockAuth, ({ id }, context) => {
    requireRight(context, REMOVE)
    return flag(!context.store.lockAuths.get(id))
  }),

  answer(getLockFaceFeature, ({ deviceId, faceUrl }, context) => {
    findLock(context, deviceId, GRANT)
    return { id: faceUrl ? `face_${faceUrl.length}_${context.store.now()}` : fail('未识别到人脸，请重新上传') }
  }),
  answer(inviteToEnterFace, ({ id }, context) => {
    const { lock, auth } = awaitingFace(context, id, 'mk_smartDevices_doorLoc_txrlrl')
    const to = auth.personPhone || fail('被授权人未留手机号，无法提醒')
    context.store.send({ to, text: `请尽快录入人脸，以便开启${placeOf(context.store, lock.roomId).fullAddress}的门锁` })
  }),
  answer(saveFacePhoto, ({ authId, fileUrl }, context) => {
    const { lock, auth } = awaitingFace(context, authId, 'mk_smartDevices_doorLoc_rlrl')
    sendChange(context, lock, auth, '下发人脸', { fileUrl, awaitsFace: false })
  }),
]
