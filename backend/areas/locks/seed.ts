import type { Store } from '../../store'
import { inEveryRoom, type Stage } from '../houses/seed/stage'

const lockBrands = [
  [1, '科技侠'],
  [2, '果加'],
  [8, '云丁'],
] as const

function addLock({ store, chance, room }: Stage, number: number): void {
  const [brand, brandName] = chance.pick(lockBrands)
  if (number % 4 !== 3) {
    const power = number % 9 === 4 ? 12 : chance.between(35, 100)
    store.doorLocks.add({
      id: `lock_${room.id}`,
      roomId: room.id,
      brand,
      brandName,
      sn: `SN${100_000 + number * 37}`,
      isOnline: number % 11 !== 5,
      power,
    })
  }
}

export const seedLocks = (store: Store) => inEveryRoom(store, addLock)
