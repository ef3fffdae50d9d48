// Meters that several rooms pay for: those of public areas, and those of outdoor units.
import { shareOut, sumOf } from '@/areas/bills/rules/amounts'
import { HouseType } from '@/areas/houses/codes'
import { AllocationMode, MeterRole, PaymentMode } from '@/areas/meters/codes'
import { daysBetween, startOfDay } from '@/core/date'
import { addDays } from '../../clock'
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import type { CheckIn } from '../checkIns/model'
import type { Room } from '../houses/model'
import { isLettable, isPublicPlace } from '../houses/rooms'
import { currentContract } from '../tenantContracts/actions'
import { residencesIn, type Residence } from '../tenantContracts/residence'
import { occupantsPayMeters } from './billing'
import type { Meter, Share } from './model'
import { hundredths } from './prices'
import { mainMeterIn, tiedTo } from './state'

/** The contract or the stay under which somebody uses the room. */
export const tenancyOf = (store: Store, roomId: string) => currentContract(store, roomId) ?? residents(store, roomId)[0]

/** The rooms that a public area with this meter serves; none for any other meter. */
function servedRooms(store: Store, meter: Meter): Room[] {
  const { rooms } = store.houses
  const area = rooms.get(meter.roomId)
  if (!area || isLettable(area)) return []
  const { id, tenantId, houseType, projectId, buildingId, unit } = area.home
  const isServed = ({ home }: Room) =>
    houseType === HouseType.projectArea
      ? home.projectId === projectId
      : home.buildingId === buildingId && (!unit || home.unit === unit)
  const served = isPublicPlace(area.home) ? rooms.by('tenant', tenantId).filter(isServed) : rooms.by('home', id)
  return served.filter(isLettable)
}

/** The meters of public areas on the way to the room, whether it shares in them or not. */
export const metersServing = (store: Store, room: Room): Meter[] =>
  store.meters.all().filter(meter => servedRooms(store, meter).includes(room))

/** The rooms that share what a public area's meter counts. */
const sharingRooms = (store: Store, meter: Meter): Room[] =>
  meter.pubAllocationMode === AllocationMode.none
    ? []
    : servedRooms(store, meter).filter(room => !!meter.water || !room.isOutOfPublicElectricity)

/** The rooms of a flat pay ahead each for itself; a building's hall has one balance. */
export function prepayingRooms(store: Store, meter: Meter): Room[] {
  const home = store.houses.rooms.get(meter.roomId)?.home
  return meter.paymentMode === PaymentMode.prepaid && home && !isPublicPlace(home) ? sharingRooms(store, meter) : []
}

/** The meters of its flat, of the building's halls and of outdoor units whose costs the room shares. */
export const sharedMetersOf = (store: Store, roomId: string): Meter[] =>
  store.meters
    .all()
    .filter(
      meter =>
        sharingRooms(store, meter).some(({ id }) => id === roomId) ||
        (meter.role === MeterRole.outdoorUnit && tiedTo(store, meter).some(sub => sub.roomId === roomId)),
    )

/** What a meter has counted after one moment and up to another. */
export function usageBetween(store: Store, { id }: Pick<Meter, 'id'>, from: number, to: number): number {
  const days = store.meterDays.by('meter', id).map(({ createTime: time, usage }) => ({ time, usage }))
  const counted = days.length ? days : store.meterReadings.by('meter', id)
  return hundredths(counted.reduce((sum, { time, usage }) => sum + (time > from && time <= to ? usage : 0), 0))
}

/** Divides a quantity by weights, so that the parts add up to the hundredth. */
export const divide = (usage: number, weights: number[]): number[] =>
  shareOut(Math.round(usage * 100), weights).map(part => part / 100)

/** Somebody who is about to leave, and their last day. */
export type Departure = Pick<Residence, 'id'> & { time: number }

/** Those who have used the room in this time, with the days that it was theirs. */
function usersOf(store: Store, roomId: string, from: number, to: number, leaving?: Departure) {
  const stays = residencesIn(store, [roomId], startOfDay(from)!).filter(({ begin }) => begin <= to)
  return stays.flatMap(stay => {
    const contract = 'roomIds' in stay ? stay : undefined
    if (!contract && (stay as CheckIn).contractId) return []
    const occupants = stays.filter(one => 'contractId' in one && one.contractId === stay.id)
    const payers = occupants.length && occupantsPayMeters(store, contract) ? occupants : [stay]
    const renewed = contract?.renewedBy ? addDays(contract.end, 1) : undefined
    const last = (stay.id === leaving?.id ? leaving.time : stay.ended?.time) ?? renewed ?? to
    const days = Math.max(daysBetween(Math.max(stay.begin, from), Math.min(last, to)), 0)
    return { roomId, payerIds: payers.map(({ id }) => id), weight: days, begin: stay.begin, last }
  })
}

/** How many days of this time nobody was there. */
function vacantDays(users: readonly { begin: number; last: number }[], from: number, to: number): number {
  const days = Array.from({ length: Math.max(daysBetween(from, to), 0) }, (_, past) => addDays(startOfDay(from)!, past))
  return days.filter(day => !users.some(({ begin, last }) => begin <= day && day < last)).length
}

/**
 * Who pays for a usage: the rooms of a public area by the days that they were lived in, those of an outdoor unit by
 * what their own units used. Without such rooms, and for days on which nobody lived there, it stays with the meter's own.
 */
export function sharesOf(
  store: Store,
  meter: Meter,
  usage: number,
  from: number,
  to: number,
  leaving?: Departure,
): Share[] {
  const rooms = sharingRooms(store, meter)
  const own = { roomId: meter.roomId, payerIds: meter.holderIds[meter.roomId] ?? [] }
  const inRooms = rooms.flatMap(({ id }) => usersOf(store, id, from, to, leaving))
  const users =
    meter.role === MeterRole.outdoorUnit
      ? tiedTo(store, meter).map(({ holderIds, roomId, ...sub }) => ({
          ...{ roomId, payerIds: holderIds[roomId] ?? [] },
          weight: usageBetween(store, sub, from, to),
        }))
      : [...inRooms, { ...own, weight: vacantDays(inRooms, from, to) }]
  // Within a day, all who were there share alike.
  const isAlike = meter.role !== MeterRole.outdoorUnit && !daysBetween(from, to)
  const weighed = isAlike ? inRooms.map(one => ({ ...one, weight: 1 })) : users.filter(({ weight }) => weight > 0)
  const ownMeters =
    meter.pubAllocationMode === AllocationMode.byMainMeter
      ? rooms.flatMap(({ id }) => mainMeterIn(store, id, meter.water) ?? [])
      : []
  const shared = Math.max(hundredths(usage - sumOf(ownMeters, one => usageBetween(store, one, from, to))), 0)
  if (!weighed.length) return [{ ...own, usage: shared }]
  const parts = divide(
    shared,
    weighed.map(({ weight }) => weight),
  )
  return weighed.map(({ roomId, payerIds }, index) => ({ roomId, payerIds, usage: parts[index]! }))
}
