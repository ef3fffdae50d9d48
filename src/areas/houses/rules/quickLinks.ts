/*
 * Turns the records behind a room into short display values: a party with name, phone, period and
 * terms, or a device state with a text and a tone. Tenant and owner come out in the same shape,
 * and are undefined when there is no record to tell of. Lock and meter always give a state, and
 * share one constant for a device that isn't bound.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import type { RoomDoorLock, RoomMeter } from '../api/board'
import type { RoomStay, RoomSummary } from '../api/view'
import { formatPeriod } from '@/core/date'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import type { StateTone } from '@/core/codes'
import { OnlineStatus, ValveStatus } from '@/areas/devices/codes'

// What the quick links say about a room, its tenant, its owner and its devices.

/** Somebody with a contract about the room. */
export interface PartySummary {
  name: string
  phone: string
  period: string
  terms: string
}

/** Who rents the room, or lives there without a contract; what one record doesn't tell the other may. */
export function tenantOf({
  renterContract: contract,
  checkInInfo: stay,
}: Pick<RoomSummary, 'renterContract' | 'checkInInfo'>): PartySummary | undefined {
  if (!contract && !stay) return undefined
  // The contract wins, and the stay fills in what is null or undefined there. A deposit of 0 in
  // the contract therefore stands.
  const of = <Key extends keyof RoomStay>(key: Key) => contract?.[key] ?? stay?.[key]
  const begin = of('houseCheckInBeginTime') ?? of('renterBeginTime')
  const end = of('houseCheckInEndTime') ?? of('renterEndTime')
  // Name and phone fall back with ||, so an empty text also gives way to the next source. A stay
  // whose contract has no id gets its terms from its own periodMonth.
  return {
    name: contract?.renterName || contract?.houseCheckInName || stay?.renterName || stay?.houseCheckInName || '',
    phone: contract?.houseCheckInPhone || contract?.renterPhone || stay?.houseCheckInPhone || stay?.renterPhone || '',
    period: formatPeriod(begin, end, { separator: '-' }),
    terms:
      contract?.renterContractId || !stay
        ? rentTermsText({ depositMonth: of('depositMonth'), periodMonth: of('periodMonth'), deposit: of('deposit') })
        : stay.periodMonth === PAID_AT_ONCE
          ? '一次性付'
          : '每月结算',
  }
}

export function ownerOf({ ownerContract: contract }: Pick<RoomSummary, 'ownerContract'>): PartySummary | undefined {
  if (!contract) return undefined
  return {
    name: contract.name || contract.managerName,
    phone: contract.phone || contract.managerPhone,
    period: formatPeriod(contract.beginTime, contract.endTime, { separator: '-' }),
    terms: contract.ownerContractMode === OwnerMode.sharedRent ? '' : rentTermsText(contract),
  }
}

export interface DeviceState {
  text: string
  tone: StateTone
}

/**
 * Returned as the same object to every caller, so it must not be changed in place.
 */
const unbound: DeviceState = { text: '未绑定', tone: 'off' }

/** Here a lock is low only below the company's mark. */
export function lockState(lock: Partial<RoomDoorLock> | undefined, lowBattery: number): DeviceState {
  if (!lock?.id) return unbound
  // Comes before the battery, so an offline lock with low power reads as offline.
  if (lock.onlineStatus !== OnlineStatus.online) return { text: '已离线', tone: 'overdue' }
  // With a mark of 20, power 19 is low and 20 is not; unknown power counts as online.
  return lock.power !== undefined && lock.power < lowBattery
    ? { text: `电量低于${lowBattery}%`, tone: 'overdue' }
    : { text: '在线', tone: 'let' }
}

const meterTexts = {
  electric: { on: '供电中', off: '已断电', unknown: '状态异常' },
  water: { on: '供水中', off: '已断水', unknown: '状态未知' },
}

export function meterState(meter: Partial<RoomMeter> | undefined, kind: keyof typeof meterTexts): DeviceState {
  const { on, off, unknown } = meterTexts[kind]
  if (!meter?.id) return unbound
  const status = meter.valveStatus ?? ValveStatus.notReported
  if (status === ValveStatus.cutOff) return { text: off, tone: 'overdue' }
  // Whatever is neither cut off nor unreported counts as supplied.
  return status === ValveStatus.notReported ? { text: unknown, tone: 'overdue' } : { text: on, tone: 'let' }
}
