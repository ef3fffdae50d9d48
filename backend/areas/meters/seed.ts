import { WaterKind } from '@/areas/meters/codes'
import type { Store } from '../../store'
import { inEveryRoom, type Stage } from '../houses/seed/stage'

function addMeters({ store, chance, room }: Stage, number: number): void {
  const { meters } = store
  if (number % 3 !== 2)
    meters.add({
      id: `electric_${room.id}`,
      roomId: room.id,
      isOnline: true,
      isCutOff: number % 23 === 7,
      reading: chance.between(200, 9000),
    })
  if (number % 5 < 2)
    meters.add({
      id: `water_${room.id}`,
      roomId: room.id,
      water: WaterKind.cold,
      isOnline: true,
      isCutOff: false,
      reading: chance.between(10, 400),
    })
  if (number % 10 === 1)
    meters.add({
      id: `hot_${room.id}`,
      roomId: room.id,
      water: WaterKind.hot,
      isOnline: true,
      isCutOff: false,
      reading: chance.between(5, 90),
    })
}

export const seedMeters = (store: Store) => inEveryRoom(store, addMeters)
