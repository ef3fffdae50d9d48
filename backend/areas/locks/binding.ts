import { listLeqiGateways, syncLeqiDevices, verifyLockSerial } from '@/areas/locks/api/binding'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { findVendorAccount } from '../devices/accounts'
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
