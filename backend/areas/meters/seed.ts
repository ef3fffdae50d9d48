/*
 * Fills the store with sample meters and a short past for them. Rooms get their usual meters by
 * the remainders of a running number, then a fixed set of special cases is bound to named rooms.
 * Either way a meter is bound at a moment weeks ago and then passed to playLastDays, which replays
 * its latest days through the same recharge and consumption code that runs later. Contract
 * accounts get their opening entries last.
 */
import { Brand, brandName } from '@/areas/devices/rules/brands'
import { MeterModel, MeterRole, PaymentMode, WaterKind } from '@/areas/meters/codes'
import { RuntimeMode } from '@/areas/devices/codes'
import { toFen, toYuan } from '@/core/money'
import { at, today, DAY } from '../../clock'
import { entryId } from '../../core/dictionaries'
import type { Store } from '../../store'
import { inEveryRoom, MAIN_COMPANY, type Stage } from '../houses/seed/stage'
import { bindMeter } from './actions'
import type { Meter } from './model'
import { bookRecharge } from './recharges'
import { costOf } from './prices'
import { prepayingRooms, tenancyOf } from './sharing'
import { consume, usualUsage } from './usage'

const DAYS = 3

/** Takes the meter a few days back and lets it run, so that its records lead to what it shows today. */
function playLastDays(store: Store, meter: Meter, number: number): void {
  if (meter.brand === Brand.plain) return
  const usage = usualUsage(meter, number)
  const start = today(store) - DAYS * DAY
  // What was paid is today's balance plus the cost of the days to be replayed, so that the
  // deductions in consume lead a prepaid meter back to its balance. The reading works the same
  // way: 555 with a usage of 5 goes back to 540, then climbs through 545 and 550 to 555.
  const paid = toFen(meter.balance) + DAYS * costOf(meter, usage)
  const { isCutOff } = meter
  meter.reading -= DAYS * usage
  meter.lastRead = { value: meter.reading, time: start }
  meter.balance = 0
  const rooms = prepayingRooms(store, meter).filter(({ id }) => tenancyOf(store, id))
  // A flat's shared meter gets one recharge for each room that has a tenancy; any other prepaid
  // meter gets a single one for itself. A postpaid meter gets none and stays at 0, as consume
  // takes nothing from it.
  if (meter.paymentMode === PaymentMode.prepaid)
    for (const subHouseList of rooms.length ? rooms : [undefined])
      bookRecharge(at(store, start), meter, { feeAmount: toYuan(paid), comment: '', subHouseList }, '系统管理员')
  for (let day = 1; day <= DAYS; day++) consume(at(store, start + day * DAY), meter, usage)
  // Puts back the state from before the replay, whatever the recharge and the deductions did to
  // it.
  meter.isCutOff = isCutOff
}

function addMeters({ store, chance, room }: Stage, number: number): void {
  const { tenantId } = room.home
  function add(
    name: string,
    series: number,
    brand: number,
    more: Partial<Meter> & Pick<Meter, 'reading' | 'unitPrice'>,
  ) {
    // The leading series digit keeps the numbers of one room's meters apart. Number 7 of the main
    // company with series 1 gives 202600000 + 91, hence 1202600091.
    const sn = `${series}${(tenantId === MAIN_COMPANY ? 202_600_000 : 202_500_000) + number * 13}`
    const device = {
      ...{ id: `${name}_${room.id}`, tenantId, brand, authAccountId: `account_${tenantId}_${brand}`, sn },
      name: `${brandName(more.water ? 'water' : 'electric', brand)}${sn.slice(-4)}`,
      paymentMode: number % 4 === 0 ? PaymentMode.postpaid : PaymentMode.prepaid,
      ...{ overdraft: 0, isOnline: true, ...more },
    }
    // Bound 30 to 329 days ago, well before the replayed days. The balance falls between 0 and
    // 199.99: number 7 with series 1 gives 14170 hundredths, or 141.70. Whatever the caller passes
    // in more wins over these defaults.
    const meter = bindMeter(at(store, store.now() - (30 + (number % 300)) * DAY), room.id, device, {
      balance: ((number * 1937 + series * 611) % 20_000) / 100,

      ...more,
    })
    playLastDays(store, meter, number)
  }
  // Rooms with remainder 2 get no such meter. Odd numbers take Lumio; even ones pick by remainder,
  // so 4 gets Chaoyi and 6 Fengdian. The id built from this name is what subOf refers to as pid.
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
  // A remainder of 2 by 6 is also 2 by 3, so this meter lands only in rooms that were given no
  // electric one above. Likewise, the two cold water meters below miss the rooms that already have
  // one.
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
  // These rooms also have cold water, since a remainder of 1 by 10 is 1 by 5 too.
  if (number % 10 === 1)
    add('hot', 3, Brand.chaoyi, {
      water: WaterKind.hot,
      unitPrice: 28,
      isSilent: number % 20 === 1,
      reading: chance.between(5, 90),
    })
}

/** One meter for each case that the rooms' usual ones don't show. */
function addSpecialMeters(store: Store): void {
  // The counter decides serial number, reading and daily usage, so an entry inserted in the middle
  // shifts those of all later ones.
  let number = 0
  function add(id: string, roomId: string, brand: number, more: Partial<Meter> = {}): void {
    const sn = String(7_202_600_000 + ++number)
    const device = {
      ...{
        id,
        sn,
        brand,
        tenantId: MAIN_COMPANY,
        name: `${brandName(more.water ? 'water' : 'electric', brand)}${sn.slice(-4)}`,
      },
      authAccountId: brand === Brand.plain ? undefined : `account_${MAIN_COMPANY}_${brand}`,
      ...{ paymentMode: PaymentMode.postpaid, overdraft: 0, isOnline: true, reading: 300 + number * 17, ...more },
    }
    playLastDays(
      store,
      bindMeter(at(store, store.now() - 40 * DAY), roomId, device, { unitPrice: 0.8, ...more }),
      number,
    )
  }
  const prepaid = { paymentMode: PaymentMode.prepaid, balance: 30 }
  const cold = { water: WaterKind.cold, unitPrice: 4.5 }

  add('publicPrepaid', 'h25', Brand.chaoyi, { ...prepaid, runtimeMode: RuntimeMode.platform })
  add('publicWater', 'h25', Brand.chaoyi, { ...prepaid, ...cold })
  add('publicPostpaid', 'h50', Brand.yunding)
  add('publicByHand', 'h50', Brand.plain, cold)

  add('outdoorUnit', '', Brand.chaoyi, { role: MeterRole.outdoorUnit, location: '楼顶空调外机1号' })
  const subOf = (roomId: string) => ({
    role: MeterRole.sub,
    pid: `electric_${roomId}`,
    meterSubType: entryId('subMeterType', '单相表'),
  })
  // Both carry the outdoor unit's id, by which tiedTo finds them. The two sub meters after them
  // have none and so remain open for association.
  for (const roomId of ['h52e', 'h32c'])
    add(`sub_${roomId}`, roomId, Brand.chaoyi, { ...subOf(roomId), outdoorUnitId: 'outdoorUnit' })
  add('sub_h50d', 'h50d', Brand.chaoyi, subOf('h50d'))
  add('sub_h30', 'h30', Brand.hitachi, subOf('h30'))

  // The replay still gives faulty meters their last days, but countPastDays passes over them from
  // then on.
  add('faulty', 'h48a', Brand.chaoyi, { ...prepaid, isFaulty: true, isOnline: false })
  add('faultyWater', 'h48a', Brand.chaoyi, { ...prepaid, ...cold, isFaulty: true, isOnline: false })
  add('silent', 'h51b', Brand.chaoyi, { ...prepaid, isSilent: true })
  add('moneyOnly', 'h55c', Brand.painuo, prepaid)
  add('multiRate', 'h52c', Brand.chaoyi, {
    ...prepaid,
    multiRatePrice: { sharpPrice: 1.2, peakPrice: 1, flatPrice: 0.8, valleyPrice: 0.4 },
  })
  add('inArrears', 'h47c', Brand.yunding, {
    ...prepaid,
    balance: -1.5,
    runtimeMode: RuntimeMode.platform,
    isCutOff: true,
    isCutForArrears: true,
  })
}

export function seedMeters(store: Store): void {
  inEveryRoom(store, addMeters)
  addSpecialMeters(store)
  // Each account gets an opening entry equal to what it holds, so that its flows add up to its
  // amount from the start.
  for (const account of store.contractAccounts.all())
    for (const kind of ['electric', 'water'] as const)
      store.accountFlows.add({
        ...{ id: store.newId(), contractId: account.id, kind, type: 'topUp', amount: account[kind] },
        ...{ createTime: today(store), comment: '入住预存' },
      })
}
