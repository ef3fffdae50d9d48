/*
 * Builds an unfilled handover from the goods and meters that a room has now. Smart meters bring
 * their id and present reading, and kinds without one get a line to be read by hand. A room let on
 * its own is split from the shared part of its home, while a whole home has everything in the
 * lists of the room.
 */
import type { GoodsLine, HandoverLists, MeterLine } from '@/areas/handover/api'
import { MeterName, NOT_SMART, ValueType } from '@/areas/handover/codes'
import { MeterRole, WaterKind } from '@/areas/meters/codes'
import type { Store } from '../../store'
import { goodsOf } from '../goods/state'
import type { Room } from '../houses/model'
import { anyRoom, isHome } from '../houses/rooms'

const waterNames = {
  [WaterKind.cold]: MeterName.water,
  [WaterKind.hot]: MeterName.hotWater,
  [WaterKind.reclaimed]: MeterName.reclaimedWater,
}

/**
 * Has no meter id and no reading, which tells it apart from the line of a smart meter.
 */
const byHand = (name: MeterName): MeterLine => ({ name, brand: NOT_SMART, valueType: ValueType.reading })

const goodsLines = (store: Store, room: Room): GoodsLine[] =>
  goodsOf(store, room.id).map(({ name, quantity }) => ({ name, value: quantity }))

/** The room's smart meters, and one to read by hand for each of `kinds` that has none. */
function meterLines(store: Store, room: Room, kinds: MeterName[]): MeterLine[] {
  const smart = store.meters
    .by('room', room.id)
    .filter(({ role }) => role === MeterRole.main)
    .map(({ id, brand, water, reading }): MeterLine => {
      // A main meter without a kind of water counts as an electric one.
      const name = water ? waterNames[water] : MeterName.electric
      return { name, meterId: id, brand, valueType: ValueType.reading, meterRead: reading }
    })
  // Kinds are compared by name: a smart hot water meter does not stand for cold water, which still
  // gets its line by hand.
  return [...smart, ...kinds.filter(kind => !smart.some(line => line.name === kind)).map(byHand)]
}

/** A handover that nobody has filled in yet: the goods and meters that the room has today. */
export function templateOf(store: Store, room: Room): HandoverLists {
  // Stays undefined for a whole home. Otherwise the room itself asks by hand for electricity at
  // most, and water and gas belong to the shared part.
  const shared = isHome(room) ? undefined : anyRoom(store, room.home.id)
  const building = store.houses.buildings.get(room.home.buildingId)
  const allKinds = [MeterName.electric, MeterName.water, MeterName.gas]
  return {
    roomGoodsDeliveryList: goodsLines(store, room),
    pubGoodsDeliveryList: shared ? goodsLines(store, shared) : [],
    roomEnergyDeliveryList: meterLines(store, room, shared ? [MeterName.electric] : allKinds),
    pubEnergyDeliveryList: shared ? meterLines(store, shared, allKinds) : [],
    buildingHouseEnergyDeliveryList: building ? [{ energyDelivery: [byHand(MeterName.electric)] }] : [],
  }
}
