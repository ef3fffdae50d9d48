/*
 * Answers searches for electric and water meters with a paged list of rows and a set of counts.
 * Both start from select; the list then narrows that selection with isInState, while the
 * statistics run isInState over it several times with different criteria, so a count needn't match
 * the length of the list. Nothing here changes the store. The handlers are built once per kind,
 * each pair behind the rights of its own kind.
 */
import { ValveStatus } from '@/areas/devices/codes'
import { getMeterListStat, listMeters, type MeterCriteria, type MeterRow } from '@/areas/meters/api/lists'
import { IN_ARREARS, paymentModeNames, waterKindNames, type MeterKind } from '@/areas/meters/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, is, isSet, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { onlineStatusOf } from '../devices/online'
import { deviceMatcher } from '../devices/search'
import { addressOf } from '../houses/rooms'
import { valveStatusOf } from './lists'
import type { Meter } from './model'
import { usageBetween } from './sharing'
import { isGuaranteed } from './state'

/** What the counts are taken from: everything but the states. */
function select(context: Context, kind: MeterKind, query: MeterCriteria): Meter[] {
  const matches = deviceMatcher(context, query)
  const { contractId, cityId, areaId, townId, deptId, maintainerId, houseType, fuzzyKeyword = '' } = query
  // It stands in no house, so whatever is asked of the house leaves it out.
  const isOwnOutdoorUnit = ({ tenantId, location, sn }: Meter) =>
    tenantId === context.me.enterprise.tenantId &&
    ![contractId, cityId, areaId, townId, deptId, maintainerId, houseType].some(Boolean) &&
    `${location} ${sn}`.includes(fuzzyKeyword)
  // A meter with a location skips deviceMatcher, which is why isOwnOutdoorUnit compares the tenant
  // itself; without that, other companies' units would turn up. Both balance limits are inclusive,
  // and one that isn't set lets any balance pass. The meter type is compared with the water kind
  // of a water meter, but with the role of an electric one.
  return context.store.meters
    .all()
    .filter(meter => (kind === 'water') === !!meter.water && is(query.id, meter.id))
    .filter(meter => is(query.brand, meter.brand) && is(query.paymentMode, meter.paymentMode))
    .filter(meter => is(query.meterType, meter.water ?? meter.role))
    .filter(meter => is(query.enableGuarantee, flag(isGuaranteed(context.store, meter))))
    .filter(meter => isWithinDays(meter.bindTime, query.bindTimeBegin, query.bindTimeEnd))
    .filter(({ balance }) => !isSet(query.surplusBalanceMin) || balance >= Number(query.surplusBalanceMin))
    .filter(({ balance }) => !isSet(query.surplusBalanceMax) || balance <= Number(query.surplusBalanceMax))
    .filter(meter => (meter.location ? isOwnOutdoorUnit(meter) : matches(meter)))
}

/**
 * Criteria left out don't restrict, so a caller can pass just the one it counts by. A faulty meter
 * has no supply flag, being neither supplied nor cut off. Arrears need a balance strictly below
 * zero: -0.01 counts, 0 doesn't.
 */
const isInState = (meter: Meter, query: MeterCriteria) =>
  is(query.status, onlineStatusOf(meter).onlineStatus) &&
  is(query.valveStatus, valveStatusOf(meter)) &&
  is(query.isWaterSupply, meter.isFaulty ? undefined : flag(!meter.isCutOff)) &&
  (!query.arrearsStatus || meter.balance < 0) &&
  (!query.isError || is(ValveStatus.notReported, valveStatusOf(meter)))

function toRow(store: Store, meter: Meter, contractId?: string): MeterRow {
  const contract = store.tenantContracts.get(contractId)
  // Sums the records after the contract's begin and up to its end, or up to now while it runs.
  // Without a contract it stays undefined.
  const used = contract && usageBetween(store, meter, contract.begin, contract.ended?.time ?? store.now())
  const room = store.houses.rooms.get(meter.roomId)
  const { onlineStatus, onlineStatusName } = onlineStatusOf(meter)
  return {
    id: meter.id,
    brand: meter.brand,
    houseAlias: room?.home.alias,
    fullAddress: room ? addressOf(store, room) : (meter.location ?? ''),
    valveStatus: valveStatusOf(meter),
    status: onlineStatus,
    statusName: onlineStatusName,
    paymentMode: meter.paymentMode,
    paymentModeName: paymentModeNames[meter.paymentMode],
    surplusBalance: meter.balance,
    ...(meter.isCutOff && !meter.water && { powerOffSceneList: [meter.isCutForArrears ? '余额不足断电' : '人工断电'] }),
    ...(meter.water
      ? { meterType: meter.water, meterTypeName: waterKindNames[meter.water], contractWaterUsed: used }
      : { contractPowerUsed: used }),
  }
}

const answersFor = (kind: MeterKind) => [
  answer(listMeters[kind], (query, context) => {
    const meters = select(context, kind, query).filter(meter => isInState(meter, query))
    if (query.sort) {
      // Each address is worked out once, since the comparison below runs many times. No contract
      // is passed, so no usage is summed just for sorting.
      const addresses = new Map(meters.map(meter => [meter, toRow(context.store, meter).fullAddress]))
      const direction = query.order === 'desc' ? -1 : 1
      meters.sort((one, other) => direction * addresses.get(one)!.localeCompare(addresses.get(other)!, 'zh'))
    }
    // Paging has to follow sorting. Only the meters of this page then get their contract usage
    // added up.
    const { records, ...rest } = page(meters, query)
    return { ...rest, records: records.map(meter => toRow(context.store, meter, query.contractId)) }
  }),
  answer(getMeterListStat[kind], (query, context) => {
    const meters = select(context, kind, query)
    // Passes the valve status alone, so these figures stay the same whatever state the query asks
    // for.
    const count = (valveStatus: ValveStatus) => meters.filter(meter => isInState(meter, { valveStatus })).length
    // Online status is left out so that both sides of it can be counted. With 10 meters selected,
    // 6 fitting the other states and 4 of those online, the answer is total 10, normal 4, abnormal
    // 2.
    const supplied = meters.filter(meter => isInState(meter, { ...query, status: undefined }))
    const online = supplied.filter(meter => meter.isOnline).length
    const [open, cutOff] = [count(ValveStatus.open), count(ValveStatus.cutOff)]
    return {
      total: meters.length,
      normalTotal: online,
      arrearsTotal: meters.filter(meter => isInState(meter, { arrearsStatus: IN_ARREARS })).length,
      abnormalTotal: supplied.length - online,
      ...(kind === 'water'
        ? { valveOpenTotal: open, valveCloseTotal: cutOff, valveErrorTotal: count(ValveStatus.notReported) }
        : { powerSupplyTotal: open, powerOffTotal: cutOff, errTotal: count(ValveStatus.notReported) }),
    }
  }),
]

export const meterSearchHandlers = [
  ...withRight(['mk_smartdevice_electricmeter', 'mk_smartDevices_electric_ck'], answersFor('electric')),
  ...withRight(['mk_smartdevice_watermeter', 'mk_smartDevices_water_ck'], answersFor('water')),
]
