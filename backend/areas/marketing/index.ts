/*
 * Assembles the marketing area: its three tables, its sample data, its handlers and the step that
 * settles due appeals. Seeding uses the same book, startJob and fileAppeal as live requests, each
 * with a store set to an earlier day, so the samples follow the same rules. It reads rooms, which
 * is why the houses must be seeded first.
 */
import { ChangeType, EquityType, PlatformCode, Shelving } from '@/areas/marketing/codes'
import type { Area } from '../../area'
import { addDays, at, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { Table } from '../../table'
import { addressOf, isLettable } from '../houses/rooms'
import { MAIN_COMPANY } from '../houses/seed/stage'
import { vacantDays } from '../houses/state'
import { appealHandlers, decideDueAppeals, fileAppeal, type Appeal } from './appeals'
import { centreHandlers } from './centre'
import { book, equityHandlers, type EquityEntry } from './equity'
import { listingHandlers, platformHandlers, startJob, type ListingRecord } from './listings'
import { topUpHandlers } from './topUp'

/**
 * Adds this area's tables to the store's type. The names and index keys here must match those
 * built in records below.
 */
declare module '../../store' {
  interface Records {
    listings: Table<ListingRecord, 'room' | 'tenant'>
    equityEntries: Table<EquityEntry, 'tenant'>
    equityAppeals: Table<Appeal, 'tenant'>
  }
}

/** Who asked on which platform, how many days ago, and why that was appealed. */
const consultations = [
  [PlatformCode.xianyu, '优选好物小铺', 5, '11'],
  [PlatformCode.xianyu, 'tb_58213', 4, '14'],
  [PlatformCode.fang, '137****6621', 1, '21'],
  [PlatformCode.xianyu, '西湖边的猫', 1],
  [PlatformCode.fang, '158****0934', 2],
] as const

/** The first rooms that stand empty are on offer. */
function seedPromotion(store: Store): void {
  const tenantId = MAIN_COMPANY
  // Gives a view of the store whose clock stands at ten in the morning that many days ago, so
  // records made through it get past dates.
  const daysAgo = (days: number) => at(store, addDays(today(store), -days) + 10 * HOUR)
  const topUp = { tenantId, changeType: ChangeType.income }
  book(daysAgo(20), { ...topUp, equityType: EquityType.coins, amount: 50_000, summary: '推广币充值' })
  book(daysAgo(1), { ...topUp, equityType: EquityType.deposit, amount: 200_000, summary: '缴纳保证金' })

  // More than three days empty means these rooms were already free when the jobs below ran, two
  // days ago. The consultations take their addresses from the same list by index, so it needs at
  // least five rooms.
  const vacant = store.houses.rooms
    .by('tenant', tenantId)
    .filter(room => isLettable(room) && vacantDays(store, room) > 3)
  // Each room gets a job of its own, so its answer comes four seconds after the request and has
  // long arrived today.
  for (const room of vacant.slice(0, 8)) {
    const request = { operate: Shelving.on, empId: room.home.maintainerId }
    startJob(daysAgo(2), [room], [PlatformCode.website, PlatformCode.tmall], request)
  }
  // The reasons and ages give appeals in different stages: '11' from five days ago is due and
  // refunded, '14' from four days ago is due and rejected, and '21' from yesterday is still
  // running. The two without a reason remain open charges.
  consultations.forEach(([platform, subAccount, days, reasonType], index) => {
    const fullAddress = addressOf(store, vacant[index]!)
    const charge = book(daysAgo(days), {
      tenantId,
      equityType: EquityType.coins,
      changeType: ChangeType.expense,
      amount: 800,
      summary: '咨询扣费',
      platform,
      subAccount,
      fullAddress,
    })
    if (reasonType)
      fileAppeal(daysAgo(days), charge, { reasonType, description: '对方没有租房意向，只发来了广告。', picIdList: [] })
  })
}

/**
 * catchUp carries the passing of time into the data; listings don't need it, as their status is
 * read from the clock.
 */
export const marketing: Area = {
  records: () => ({
    listings: new Table({ room: record => record.roomId, tenant: record => record.tenantId }),
    equityEntries: new Table({ tenant: entry => entry.tenantId }),
    equityAppeals: new Table({ tenant: appeal => appeal.tenantId }),
  }),
  seed: seedPromotion,
  seedAfter: ['houses'],
  handlers: [platformHandlers, listingHandlers, centreHandlers, equityHandlers, topUpHandlers, appealHandlers],
  catchUp: decideDueAppeals,
}
