import { BindFailure } from '@/areas/devices/rules/binding'
import { Brand } from '@/areas/devices/rules/brands'
import { bindDoorLock, listLeqiGateways, syncLeqiDevices, verifyLockSerial } from '@/areas/locks/api/binding'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { findVendorAccount } from '../devices/accounts'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { bindLock } from './actions'
import type { LockDevice } from './model'

const hasSerial = (sn: string | undefined) => (lock: LockDevice) => lock.sn.toLowerCase() === sn?.toLowerCase()

export const findUnboundLock = ({ store, me }: Context, sn: string | undefined): LockDevice | undefined =>
  store.unboundLocks.by('tenant', me.enterprise.tenantId).find(hasSerial(sn))

const gatewaysOf = (context: Context, accountId: string) =>
  context.store.lockGateways.by('account', findVendorAccount(context, accountId).id)

export const bindingHandlers = [
  ...withRight('mk_smartDevices_doorLoc_bd', [
    answer(verifyLockSerial, ({ sn, authAccountId }, context) => {
      const { store } = context
      findVendorAccount(context, authAccountId)
      const bound = store.doorLocks.all().find(hasSerial(sn))
      const adminAccount = store.vendorAccounts.get(bound?.authAccountId)?.thirdPartyAccountId
      return { isValid: !!(bound ?? findUnboundLock(context, sn)), isBound: !!bound, adminAccount }
    }),
    answer(bindDoorLock, ({ brand, authAccountId, houseInfo, starLock }, context) => {
      const { store, me } = context
      if (brand !== Brand.lumio) fail('暂不支持绑定该品牌的门锁')
      const room = findRoom(context, houseInfo?.houseId)
      const bound = store.doorLocks.all().find(hasSerial(starLock?.uuid))
      if (bound && bound.tenantId !== me.enterprise.tenantId)
        return { deviceId: '', isSuccess: false, failType: BindFailure.otherCompany }
      if (bound)
        return {
          deviceId: '',
          isSuccess: false,
          failType: BindFailure.boundHere,
          message: placeOf(store, bound.roomId).fullAddress,
        }
      const device = findUnboundLock(context, starLock?.uuid) ?? fail('未找到设备')
      const lock = bindLock(store, room.id, device, {
        authAccountId: findVendorAccount(context, authAccountId).id,
        remark: starLock?.remark ?? '',
        isAdminPwdSynced: !device.adminPwd,
      })
      return { deviceId: lock.id, isSuccess: true }
    }),
  ]),
  ...withRight(
    ['mk_smartDevices_doorLoc_bd', 'mk_smartDevices_doorLoc_xgmsxy'],
    [
      answer(listLeqiGateways, ({ authAccountId }, context) =>
        gatewaysOf(context, authAccountId)
          .filter(({ isNew }) => !isNew)
          .map(({ id, name }) => ({ deviceId: id, deviceName: name })),
      ),
      answer(syncLeqiDevices, ({ id }, context) => gatewaysOf(context, id).forEach(gateway => (gateway.isNew = false))),
    ],
  ),
]
