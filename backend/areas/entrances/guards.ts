/*
 * Answers the requests about entrance gates: listing and counting, binding and unbinding,
 * synchronising, opening from afar, and reading passages and alarms. Lists are built by select,
 * which turns stored gates into views first because address and online status exist only there.
 * Handlers for a single gate get it through findGuard, which checks the right and the ownership,
 * and they leave changes to passes to the functions in actions. A device from the vendor's account
 * becomes a gate by being bound, and boundAs keeps it from being bound twice.
 */
import { OnlineStatus } from '@/areas/devices/codes'
import { brandName } from '@/areas/devices/rules/brands'
import {
  bindEntranceGuard,
  countEntranceGuards,
  editGuardMaintainer,
  editGuardRemark,
  listEntranceGuards,
  listEntranceGuardsOfHouse,
  listGuardAlarms,
  listPassages,
  listVendorGuards,
  openEntranceGuard,
  syncEntranceGuard,
  unbindEntranceGuard,
  viewEntranceGuard,
  type EntranceGuard,
  type GuardCriteria,
} from '@/areas/entrances/api'
import { GuardPlace, OpenResult, UnlockMode } from '@/areas/entrances/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, is, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { findVendorAccount } from '../devices/accounts'
import { onlineStatusOf } from '../devices/online'
import { findRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { addressOfGuard, findGuard, leadsTo, syncPasses, unbindGuard, VIEW } from './actions'
import type { Guard } from './model'

/**
 * The mac is derived, not stored: a fixed beginning plus the last six characters of sn, so that an
 * sn ending in 123456 gives a0bd1d123456.
 */
function toView(store: Store, guard: Guard): EntranceGuard {
  const { id, brand, locationType, custName, sn, uuid, remark, maintainerId, bindTime } = guard
  return {
    ...{ id, brand, locationType, custName, sn, uuid, remark, maintainerId, bindTime, ...onlineStatusOf(guard) },
    mac: `a0bd1d${sn.slice(-6)}`,
    brandName: brandName('entrance', brand),
    fullAddress: addressOfGuard(store, guard),
    maintainerName: staffOf(store, maintainerId).name,
  }
}

/** By `fuzzyQueryType`; any other searches in all of them. */
const searched = { 2: 'fullAddress', 4: 'sn', 5: 'custName', 6: 'uuid' } as const

function select({ store, me }: Context, query: GuardCriteria): EntranceGuard[] {
  // Undefined for a type outside the table, and then a match in any one of the four fields is
  // enough.
  const field = searched[query.fuzzyQueryType as keyof typeof searched]
  // Keyword and field are both compared in lower case. An empty keyword is contained in every
  // text, so it filters nothing out.
  const keyword = query.fuzzyKeyword?.toLowerCase() ?? ''
  // The enterprise is checked on the stored gate, as the view no longer carries its tenantId.
  return store.entranceGuards
    .all()
    .filter(({ id, tenantId }) => tenantId === me.enterprise.tenantId && is(query.id, id))
    .map(guard => toView(store, guard))
    .filter(guard => is(query.brand, guard.brand) && is(query.locationType, guard.locationType))
    .filter(guard => is(query.onlineStatusType, guard.onlineStatus))
    .filter(guard => isWithinDays(guard.bindTime, query.bindTimeBegin, query.bindTimeEnd))
    .filter(guard =>
      (field ? [field] : Object.values(searched)).some(one => guard[one].toLowerCase().includes(keyword)),
    )
    .sort((one, other) => other.bindTime - one.bindTime)
}

/**
 * Returns the id itself, so it can stand in place of the value; an id from another enterprise
 * fails like an unknown one.
 */
const requireMaintainer = ({ store, me }: Context, id: string): string =>
  store.accounts.employees.some(({ empId, tenantId }) => empId === id && tenantId === me.enterprise.tenantId)
    ? id
    : fail('请选择门禁维护人')

/**
 * Searches the gates of all enterprises, since a device can be bound only once, whoever holds it.
 */
const boundAs = (store: Store, deviceCode: string) => store.entranceGuards.all().find(({ uuid }) => uuid === deviceCode)
/**
 * toSorted makes a new array and leaves the rows it was given in their order.
 */
const latestFirst = <Row extends { time: number }>(rows: readonly Row[]) =>
  rows.toSorted((one, other) => other.time - one.time)

/**
 * The whole list is wrapped in VIEW; handlers that need a further right name it in their call to
 * findGuard.
 */
export const guardHandlers = withRight(VIEW, [
  answer(listEntranceGuards, (query, context) => page(select(context, query), query)),
  answer(countEntranceGuards, (query, context) => {
    // The leading undefined replaces any status in the query, so the total ignores it while the
    // other criteria still apply. The names depend on the order of OnlineStatus: online first,
    // then offline.
    const [total = 0, onlineTotal = 0, offlineTotal = 0] = [undefined, ...Object.values(OnlineStatus)].map(
      onlineStatusType => select(context, { ...query, onlineStatusType }).length,
    )
    return { total, onlineTotal, offlineTotal }
  }),
  answer(listEntranceGuardsOfHouse, ({ id }, context) => {
    const { store } = context
    const room = findRoom(context, id)
    // The index by community narrows the search; leadsTo then compares tenant, building and unit
    // as far as the kind of gate requires.
    return store.entranceGuards
      .by('community', room.home.communityId)
      .filter(guard => leadsTo(guard, room))
      .map(guard => toView(store, guard))
  }),
  answer(viewEntranceGuard, ({ id }, context) => toView(context.store, findGuard(context, id))),

  ...Object.values(listVendorGuards).map(endpoint =>
    answer(endpoint, ({ authAccountId, deviceCode = '', deviceSn = '', ...query }, context) => {
      // One handler serves each of the vendor endpoints. The typed text is put into upper case but
      // the stored ids are not, so the search expects them in upper case already.
      const devices = context.store.vendorGuards
        .by('account', findVendorAccount(context, authAccountId).id)
        .filter(({ id, sn }) => id.includes(deviceCode.toUpperCase()) && sn.includes(deviceSn.toUpperCase()))
        .map(({ id, sn }) => ({ deviceCode: id, deviceSn: sn, isBound: flag(boundAs(context.store, id)) }))
      return page(devices, query)
    }),
  ),
  answer(bindEntranceGuard, ({ locationType, houseInfo, entranceGuardData, ...form }, context) => {
    const { store } = context
    // Enterprise and brand come from the account, not from the form.
    const { id: authAccountId, tenantId, brand } = findVendorAccount(context, form.authAccountId)
    const device = store.vendorGuards.get(entranceGuardData?.deviceCode)!
    // Checked before anything is added; the message names the place where the device already
    // stands.
    const bound = boundAs(store, device.id)
    if (bound) fail(`此设备已被绑定在“${addressOfGuard(store, bound)}”`)
    // All values are worked out before add runs, so a missing community or an unknown maintainer
    // fails without leaving half a gate behind. Building and unit are emptied where the kind of
    // gate has none, which addressOfGuard relies on.
    store.entranceGuards.add({
      ...{ id: store.newId(), tenantId, brand, authAccountId, sn: device.sn, uuid: device.id, locationType },
      communityId: store.houses.communities.get(houseInfo?.communityId)?.id ?? fail('请输入小区地址'),
      buildingNo: locationType === GuardPlace.community ? '' : houseInfo.buildingNo,
      unit: locationType === GuardPlace.unit ? houseInfo.unit : '',
      custName: form.custName,
      remark: form.remark,
      maintainerId: requireMaintainer(context, form.maintainerId),
      isOnline: true,
      bindTime: store.now(),
    })
  }),

  answer(syncEntranceGuard, ({ id }, context) => {
    const guard = findGuard(context, id)
    // Must precede syncPasses, which would otherwise record ends that the gate never received.
    if (!guard.isOnline) fail('门禁离线，同步失败')
    syncPasses(context.store, guard)
  }),
  answer(editGuardMaintainer, ({ id, maintainerId }, context) => {
    // The left side is evaluated first, so the gate and the right are checked before the
    // maintainer.
    findGuard(context, id, 'mk_smartDevices_entranceGuard_xgmjwhr').maintainerId = requireMaintainer(
      context,
      maintainerId,
    )
  }),
  answer(editGuardRemark, ({ id, remark = '' }, context) => void (findGuard(context, id).remark = remark)),
  answer(openEntranceGuard, ({ id }, context) => {
    const { store, me } = context
    // The gate must be online, and the right for opening is checked before that, within findGuard.
    if (!findGuard(context, id, 'mk_smartDevices_entranceGuard_yckm').isOnline) fail('门禁离线，无法远程开门')
    const { name: personName, phone: personPhone } = staffOf(store, me.employee.empId)
    const how = { unlockMode: UnlockMode.remote, openDoorResult: OpenResult.opened }
    // The passage is recorded under the employee who opened the gate, and carries no passId
    // because no pass was used.
    store.passages.add({ id: store.newId(), guardId: id, time: store.now(), personName, personPhone, ...how })
  }),
  answer(unbindEntranceGuard, ({ id }, context) =>
    unbindGuard(context.store, findGuard(context, id, 'mk_smartDevices_entranceGuard_jb')),
  ),

  answer(listPassages, ({ entranceGuardId, fuzzyKeyword = '', ...query }, context) => {
    const { store } = context
    const passages = store.passages
      .by('guard', findGuard(context, entranceGuardId, 'mk_smartDevices_entranceGuard_cktxjl').id)
      .filter(one => is(query.unlockMode, one.unlockMode) && is(query.openDoorResult, one.openDoorResult))
      .filter(one => isWithinDays(one.time, query.beginTime, query.endTime))
      .filter(one => `${one.personName} ${one.personPhone}`.includes(fuzzyKeyword))
      .map(one => ({ ...one, personImage: filesByIds(store, [store.passes.get(one.passId)?.fileId ?? ''])[0]?.origin }))
    return page(latestFirst(passages), query)
  }),
  answer(listGuardAlarms, ({ entranceGuardId, ...query }, context) => {
    // Alarms need no more than the default right, whereas passages, which name people, ask for one
    // of their own.
    const alarms = context.store.guardAlarms.by('guard', findGuard(context, entranceGuardId).id)
    return page(latestFirst(alarms.filter(({ time }) => isWithinDays(time, query.beginTime, query.endTime))), query)
  }),
])
