import { Brand } from '@/areas/devices/rules/brands'
import {
  getDoorLockListStat,
  listAlarmRecords,
  listDoorLocks,
  listUnlockRecords,
  viewDoorLock,
  type DoorLock as LockRow,
  type DoorLockCriteria,
  type DoorLockView,
  type LockFlags,
} from '@/areas/locks/api/locks'
import { LockFilter, LockNetwork } from '@/areas/locks/codes'
import { lowBattery } from '@/areas/locks/rules/decisions'
import { GENERATION_2 } from '@/areas/locks/rules/locks'
import { withRight } from '../../checks'
import { DAY } from '../../clock'
import { answer, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { flag, is, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import { deviceMatcher } from '../devices/search'
import { communityOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import type { DoorLock } from './model'
import { findLock, isLumio, needsKeySync, unlockingsOf } from './state'

const VIEW = 'mk_smartDevices_doorLoc_ck'

const isUnopenedFor = (store: Store, lock: DoorLock, days: number) =>
  (unlockingsOf(store, lock)[0]?.time ?? lock.bindTime) < store.now() - days * DAY

function statesOf(store: Store): Record<LockFilter, (lock: DoorLock) => boolean> {
  const low = decided(store, lowBattery)
  return {
    [LockFilter.online]: lock => lock.isOnline,
    [LockFilter.offline]: lock => !lock.isOnline,
    [LockFilter.unopened]: lock => isUnopenedFor(store, lock, 3),
    [LockFilter.lowPower]: lock => lock.power <= low,
  }
}

/** What the counts are taken from: everything but the status that they count. */
function select(context: Context, query: DoorLockCriteria): DoorLock[] {
  const { store } = context
  return store.doorLocks
    .all()
    .filter(lock => is(query.id, lock.id) && is(query.brand, lock.brand))
    .filter(deviceMatcher(context, query))
    .filter(lock => isWithinDays(lock.bindTime, query.bindTimeBegin, query.bindTimeEnd))
    .filter(lock => !query.unlockedDays || isUnopenedFor(store, lock, Number(query.unlockedDays)))
}

function toRow(store: Store, lock: DoorLock): LockRow {
  const { id, brand, sn, type, power, remark } = lock
  return {
    ...{ id, brand, sn, type, power, remark },
    ...placeOf(store, lock.roomId),
    ...onlineStatusOf(lock),
    custName: lock.name,
    houseType: store.houses.rooms.get(lock.roomId)!.home.houseType,
  }
}

const flagsOf = (store: Store, lock: DoorLock): LockFlags & { generation?: string } => ({
  isRemoteUnlockOn: flag(lock.isRemoteUnlockOn),
  isBleUnlockOn: flag(lock.isBleUnlockOn),
  ...(isLumio(lock) && {
    generation: GENERATION_2,
    isActivated: flag(lock.isActivated),
    isInitialized: flag(lock.isInitialized),
    isLockKeyNeedSync: flag(needsKeySync(store, lock)),
    withKeyboard: 1,
    withBle: 1,
    withCard: 1,
    withFingerpriit: 1,
    withFace: flag(lock.type !== LockNetwork.fourG),
  }),
  ...(lock.brand !== Brand.plain &&
    !store.vendorAccounts.get(lock.authAccountId) && { invalidReason: '门锁所属的设备账号已解绑' }),
})

function toView(store: Store, lock: DoorLock): DoorLockView {
  const { cityName, areaName } = communityOf(store, store.houses.rooms.get(lock.roomId)!.home)
  const { mac, authAccountId, gwId, uuid, bindTime } = lock
  return {
    ...toRow(store, lock),
    ...{ mac, authAccountId, gwId, uuid, bindTime, cityName, areaName },
    gwName: store.lockGateways.get(gwId)?.name,
    gwOnlineStatus: flag(lock.isOnline),
    pwdSyncInterval: lock.syncHours,
    isPowerNeedSync: flag(!lock.isPowerRead),
    extraParam: JSON.stringify(flagsOf(store, lock)),
  }
}

function sorted(store: Store, locks: DoorLock[], { sort, order }: DoorLockCriteria): DoorLock[] {
  if (sort !== 'fullAddress') return locks.sort((one, other) => other.bindTime - one.bindTime)
  const { compare } = new Intl.Collator('zh', { numeric: true })
  const address = (lock: DoorLock) => placeOf(store, lock.roomId).fullAddress
  return locks.sort((one, other) => compare(address(one), address(other)) * (order === 'desc' ? -1 : 1))
}

export const lockListHandlers = [
  ...withRight(
    ['mk_smartdevice_doorlock', VIEW],
    [
      answer(listDoorLocks, (query, context) => {
        const { store } = context
        const isInState = query.onlineStatusType ? statesOf(store)[query.onlineStatusType] : undefined
        const locks = select(context, query).filter(lock => isInState?.(lock) ?? true)
        const { records, ...rest } = page(sorted(store, locks, query), query)
        return { ...rest, records: records.map(lock => toRow(store, lock)) }
      }),
      answer(getDoorLockListStat, (query, context) => {
        const locks = select(context, query)
        const states = statesOf(context.store)
        const count = (state: LockFilter) => locks.filter(states[state]).length
        return {
          total: locks.length,
          onlineTotal: count(LockFilter.online),
          offlineTotal: count(LockFilter.offline),
          lowPowerTotal: count(LockFilter.lowPower),
          threeDaysUnlockedTotal: count(LockFilter.unopened),
        }
      }),
    ],
  ),
  answer(viewDoorLock, ({ id }, context) => toView(context.store, findLock(context, id, VIEW))),
  answer(listUnlockRecords, (query, context) =>
    page(unlockingsOf(context.store, findLock(context, query.doorLockId, VIEW)), query),
  ),
  answer(listAlarmRecords, (query, context) => {
    const alarms = context.store.lockAlarms.by('lock', findLock(context, query.doorLockId, VIEW).id)
    return page(
      alarms.toSorted((one, other) => other.time - one.time),
      query,
    )
  }),
]
