import { Brand } from '@/areas/devices/rules/brands'
import { PaymentMode, WaterKind } from '@/areas/meters/codes'
import type { Store } from '../../store'
import { inEveryRoom, type Stage } from '../houses/seed/stage'

function addMeters({ store, chance, room }: Stage, number: number): void {
  const { meters } = store
  const facts = (series: number, brand: number) => ({
    brand,
    sn: `${series}${202_600_000 + number * 13}`,
    paymentMode: number % 4 === 0 ? PaymentMode.postpaid : PaymentMode.prepaid,
    balance: ((number * 1937 + series * 611) % 20_000) / 100,
    usedInLease: 1 + ((number * 7) % 4),
  })
  if (number % 3 !== 2)
    meters.add({
      id: `electric_${room.id}`,
      ...facts(1, number % 2 ? Brand.lumio : Brand.fengdian),
      roomId: room.id,
      isOnline: true,
      isCutOff: number % 23 === 7,
      reading: chance.between(200, 9000),
    })
  if (number % 5 < 2)
    meters.add({
      id: `water_${room.id}`,
      ...facts(2, Brand.chaoyi),
      roomId: room.id,
      water: WaterKind.cold,
      isOnline: number % 20 !== 1,
      isCutOff: false,
      reading: chance.between(10, 400),
    })
  if (number % 10 === 1)
    meters.add({
      id: `hot_${room.id}`,
      ...facts(3, Brand.chaoyi),
      roomId: room.id,
      water: WaterKind.hot,
      isOnline: true,
      isSilent: number % 20 === 1,
      isCutOff: false,
      reading: chance.between(5, 90),
    })
}

export const seedMeters = (store: Store) => inEveryRoom(store, addMeters)
