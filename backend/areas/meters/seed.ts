import { WaterKind } from '@/areas/meters/codes'
import type { Store } from '../../store'
import { inEveryRoom, type Stage } from '../houses/seed/stage'

const SAMPLE_BRAND = 2

function addMeters({ store, chance, room }: Stage, number: number): void {
  const { meters } = store
  if (number % 3 !== 2)
    meters.add({
      id: `electric_${room.id}`,
      roomId: room.id,
      brand: SAMPLE_BRAND,
      isOnline: true,
      isCutOff: number % 23 === 7,
      reading: chance.between(200, 9000),
    })
  if (number % 5 < 2)
    meters.add({
      id: `water_${room.id}`,
      roomId: room.id,
      brand: SAMPLE_BRAND,
      water: WaterKind.cold,
      isOnline: number % 20 !== 1,
      isCutOff: false,
      reading: chance.between(10, 400),
    })
  if (number % 10 === 1)
    meters.add({
      id: `hot_${room.id}`,
      roomId: room.id,
      brand: SAMPLE_BRAND,
      water: WaterKind.hot,
      isOnline: true,
      isSilent: number % 20 === 1,
      isCutOff: false,
      reading: chance.between(5, 90),
    })
}

export const seedMeters = (store: Store) => inEveryRoom(store, addMeters)
