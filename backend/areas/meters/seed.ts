import { Brand, brandName } from '@/areas/devices/rules/brands'
import { PaymentMode, WaterKind } from '@/areas/meters/codes'
import { at, DAY } from '../../clock'
import type { Store } from '../../store'
import { inEveryRoom, MAIN_COMPANY, type Stage } from '../houses/seed/stage'
import { bindMeter } from './actions'
import type { Meter } from './model'

function addMeters({ store, chance, room }: Stage, number: number): void {
  const { tenantId } = room.home
  function add(
    name: string,
    series: number,
    brand: number,
    more: Partial<Meter> & Pick<Meter, 'reading' | 'unitPrice'>,
  ) {
    const sn = `${series}${(tenantId === MAIN_COMPANY ? 202_600_000 : 202_500_000) + number * 13}`
    const device = {
      ...{ id: `${name}_${room.id}`, tenantId, brand, authAccountId: `account_${tenantId}_${brand}`, sn },
      name: `${brandName(more.water ? 'water' : 'electric', brand)}${sn.slice(-4)}`,
      paymentMode: number % 4 === 0 ? PaymentMode.postpaid : PaymentMode.prepaid,
      ...{ overdraft: 0, isOnline: true, ...more },
    }
    bindMeter(at(store, store.now() - (30 + (number % 300)) * DAY), room.id, device, {
      balance: ((number * 1937 + series * 611) % 20_000) / 100,
      usedInLease: 1 + ((number * 7) % 4),
      ...more,
    })
  }
  if (number % 3 !== 2)
    add('electric', 1, number % 2 ? Brand.lumio : Brand.fengdian, {
      unitPrice: 0.8,
      isCutOff: number % 23 === 7,
      reading: chance.between(200, 9000),
    })
  if (number % 5 < 2)
    add('water', 2, Brand.chaoyi, {
      water: WaterKind.cold,
      unitPrice: 4.5,
      isOnline: number % 20 !== 1,
      reading: chance.between(10, 400),
    })
  if (number % 10 === 1)
    add('hot', 3, Brand.chaoyi, {
      water: WaterKind.hot,
      unitPrice: 28,
      isSilent: number % 20 === 1,
      reading: chance.between(5, 90),
    })
}

export const seedMeters = (store: Store) => inEveryRoom(store, addMeters)
