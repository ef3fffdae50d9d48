import { Brand, brandName } from '@/areas/devices/rules/brands'
import { MeterModel, PaymentMode, WaterKind } from '@/areas/meters/codes'
import { RuntimeMode } from '@/areas/devices/codes'
import { toFen, toYuan } from '@/core/money'
import { at, today, DAY } from '../../clock'
import type { Store } from '../../store'
import { inEveryRoom, MAIN_COMPANY, type Stage } from '../houses/seed/stage'
import { bindMeter } from './actions'
import type { Meter } from './model'
import { bookRecharge } from './recharges'
import { costOf } from './prices'
import { consume, usualUsage } from './usage'

const DAYS = 3

/** Takes the meter a few days back and lets it run, so that its records lead to what it shows today. */
function playLastDays(store: Store, meter: Meter, number: number): void {
  if (meter.brand === Brand.plain) return
  const usage = usualUsage(meter, number)
  const start = today(store) - DAYS * DAY
  const paid = toFen(meter.balance) + DAYS * costOf(meter, usage)
  const { isCutOff, usedInLease } = meter
  meter.reading -= DAYS * usage
  meter.lastRead = { value: meter.reading, time: start }
  meter.balance = 0
  if (meter.paymentMode === PaymentMode.prepaid)
    bookRecharge(at(store, start), meter, { requestNo: meter.id, feeAmount: toYuan(paid), comment: '' }, '系统管理员')
  for (let day = 1; day <= DAYS; day++) consume(at(store, start + day * DAY), meter, usage)
  Object.assign(meter, { isCutOff, usedInLease })
}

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
    const meter = bindMeter(at(store, store.now() - (30 + (number % 300)) * DAY), room.id, device, {
      balance: ((number * 1937 + series * 611) % 20_000) / 100,
      usedInLease: 1 + ((number * 7) % 4),
      ...more,
    })
    playLastDays(store, meter, number)
  }
  if (number % 3 !== 2)
    add('electric', 1, number % 2 ? Brand.lumio : [Brand.fengdian, Brand.chaoyi, Brand.yunding][(number % 7) % 3]!, {
      ...(number % 2
        ? { type: number % 10 === 9 ? MeterModel.bluetooth : MeterModel.wifi, isNetworkConfigured: true }
        : {}),
      ...(number % 7 === 2 && number % 2 === 0 && { runtimeMode: RuntimeMode.platform }),
      isFailing: number % 29 === 13,
      isUninitialized: number % 58 === 27,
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
  const byHand = { paymentMode: PaymentMode.postpaid, balance: 0, authAccountId: undefined }
  if (room.home.buildingId && number % 6 === 2)
    add('plain', 4, Brand.plain, { ...byHand, unitPrice: 1, reading: 100 + number * 3 })
  if (room.home.buildingId && number % 10 === 3)
    add('plainWater', 5, Brand.plain, { ...byHand, water: WaterKind.cold, unitPrice: 5, reading: 20 + number })
  if (number % 30 === 9)
    add('lumioWater', 6, Brand.lumio, {
      water: WaterKind.cold,
      type: MeterModel.water,
      unitPrice: 4.5,
      reading: 30 + number,
    })
  if (number % 10 === 1)
    add('hot', 3, Brand.chaoyi, {
      water: WaterKind.hot,
      unitPrice: 28,
      isSilent: number % 20 === 1,
      reading: chance.between(5, 90),
    })
}

export function seedMeters(store: Store): void {
  inEveryRoom(store, addMeters)
  for (const account of store.contractAccounts.all())
    for (const kind of ['electric', 'water'] as const)
      store.accountFlows.add({
        ...{ id: store.newId(), contractId: account.id, kind, type: 'topUp', amount: account[kind] },
        ...{ createTime: today(store), comment: '入住预存' },
      })
}
