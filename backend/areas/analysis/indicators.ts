/*
 * Works out month by month how well rooms are let, bills collected and contracts renewed, counts
 * the houses of a scope, and keeps each company's benchmarks. The monthly handlers cut the query
 * into months with monthsAsked and pass these on to the occupancy, the collections or the
 * contracts. Results come back in the order of the months and are matched to them by index, so
 * that order must not change on the way. Only the benchmarks are written to the store.
 */
import {
  getConfiscatedRateStat,
  getEnterpriceRateStat,
  getExtendRateStat,
  getHouseStat,
  getOwnChannelRateStat,
  getPerHouseDateRecvStat,
  getRentRateStat,
  listBenchmarks,
  saveBenchmarks,
  type BenchmarkEntry,
  type IndicatorQuery,
  type RatePoint,
} from '@/areas/analysis/api/indicators'
import { MOST_BENCHMARKS } from '@/areas/analysis/codes'
import { companyFigures } from '@/areas/analysis/rules/rights'
import { CustomerType } from '@/areas/people/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { timeTodate } from '@/core/date'
import { withRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { entryId } from '../../core/dictionaries'
import type { Store } from '../../store'
import { figuresOf } from '../houses/figures'
import type { TenantContract } from '../tenantContracts/model'
import { collectionOver } from './money'
import { occupancyOver, termOf } from './occupancy'
import { leasesIn, roomsIn } from './scope'
import { dayOf, daysIn, monthOf, monthsOf, overlap, percent, type Span } from './spans'

const MOST_MONTHS = 36

/** The last twelve months, where the query names no others. */
function monthsAsked({ store }: Context, { beginTime, endTime }: IndicatorQuery): Span[] {
  const end = dayOf(endTime) ?? dayOf(store.now())!
  // Eleven months back from the month of the end makes twelve with it: an end on 15 June 2024
  // gives 1 July 2023. A begin that the query names is taken as it is.
  const begin = dayOf(beginTime) ?? monthOf(end, -11).begin
  // Counted in calendar months: the begin may lie at most 35 months before the month of the end,
  // which makes 36 with that month itself.
  if (begin < monthOf(end, 1 - MOST_MONTHS).begin) fail(`统计周期不能超过${MOST_MONTHS}个月`)
  return monthsOf({ begin, end })
}

const dateStr = ({ begin }: Span) => timeTodate('Y-m', begin)

const point = (month: Span, validQuantity: number, totalQuantity: number): RatePoint => ({
  dateStr: dateStr(month),
  rate: percent(validQuantity, totalQuantity),
  validQuantity,
  totalQuantity,
})

/** Month by month: of the contracts that count then, the share that meets the test. */
const shareOfLeases =
  (
    countsDuring: (contract: TenantContract, now: number) => Span | undefined,
    meets: (contract: TenantContract, store: Store) => boolean,
  ) =>
  (query: IndicatorQuery, context: Context): RatePoint[] => {
    const months = monthsAsked(context, query).map(month => ({ month, valid: 0, total: 0 }))
    const now = today(context.store)
    for (const contract of leasesIn(context, query)) {
      // No span means that the contract counts in no month at all.
      const span = countsDuring(contract, now)
      // One shared day is enough, so a term from 20 January to 5 March counts once in each of
      // three months, while a single day counts in one. The filter keeps the row objects
      // themselves, so the increments below reach `months`.
      const own = span ? months.filter(({ month }) => daysIn(overlap(span, month))) : []
      // The test looks at the contract as it stands now, so its answer is the same for all the
      // months it counts in.
      const isValid = own.length > 0 && meets(contract, context.store)
      for (const row of own) {
        row.total++
        if (isValid) row.valid++
      }
    }
    return months.map(({ month, valid, total }) => point(month, valid, total))
  }

const onDay = (day: number): Span => ({ begin: day, end: day })

/** On its last day. One that was left before its last month never came up for renewal. */
const fallsDue = ({ end, ended }: TenantContract) =>
  !ended || ended.how === 'renewed' || ended.how === 'extended' || ended.time >= monthOf(end).begin
    ? onDay(end)
    : undefined

/**
 * Looked up once, when the module loads; contracts are then compared by id and not by name.
 */
const ownChannels = ['自营成交', '员工推荐'].map(name => entryId('transactionChannel', name))
/** Where a contract names no channel, nobody else brought it. */
const isOwnChannel = ({ details: { transactionChannel } }: TenantContract) =>
  !transactionChannel || ownChannels.includes(transactionChannel)

function readBenchmarks(store: Store, { type, itemList }: BenchmarkEntry): BenchmarkEntry {
  // The limit holds for each indicator by itself. All entries are read before saveBenchmarks
  // stores any, so a refusal leaves the former benchmarks in place.
  if (itemList.length > MOST_BENCHMARKS) fail(`每个指标最多配置${MOST_BENCHMARKS}个基准`)
  return {
    type,
    itemList: itemList.map(item => {
      const [name, value] = [item.name.trim(), Number(item.value)]
      // An item that brings its id keeps it, and a new one gets its id here. The type comes from
      // the entry, whatever the item says.
      return { id: item.id || store.newId(), name, type, value }
    }),
  }
}

export const indicatorHandlers = withRight(companyFigures, [
  answer(getRentRateStat, (query, context) => {
    const months = monthsAsked(context, query)
    return occupancyOver(context, query, months).map((nights, index) => point(months[index]!, nights.let, nights.all))
  }),

  /** The present month counts with the bills that are still to fall due in it, as on the dashboard. */
  answer(getConfiscatedRateStat, (query, context) => {
    // On 10 June a span of 1 to 10 June is stretched to 30 June. A month that the query cuts off
    // on another day stays cut.
    const months = monthsAsked(context, query).map(month =>
      month.end === today(context.store) ? { ...month, end: monthOf(month.end).end } : month,
    )
    return collectionOver(context, query, months).map(({ collected, receivable }, index) =>
      point(months[index]!, collected, receivable),
    )
  }),

  /** Of whole months: half a month's bills would read as half the income. */
  answer(getPerHouseDateRecvStat, (query, context) => {
    const months = monthsAsked(context, query).map(({ begin }) => monthOf(begin))
    // Both calls get the same months, so one index fits both results.
    const collections = collectionOver(context, query, months)
    // `rooms` are those that were in stock for at least a day of the month. With 900,000 fen
    // receivable and 4 rooms the amount is 225,000; with no rooms it is 0, and nothing is divided.
    return occupancyOver(context, query, months).map(({ rooms }, index) => {
      const { receivable } = collections[index]!
      return {
        dateStr: dateStr(months[index]!),
        statAmount: rooms && Math.round(receivable / rooms),
        totalAmount: receivable,
        totalHouseQuantity: rooms,
      }
    })
  }),

  answer(
    getExtendRateStat,
    shareOfLeases(fallsDue, ({ renewedBy, ended }) => !!renewedBy || ended?.how === 'extended'),
  ),

  answer(
    getEnterpriceRateStat,
    shareOfLeases(termOf, ({ customerId }, store) => store.customers.get(customerId)?.type === CustomerType.enterprise),
  ),

  answer(
    getOwnChannelRateStat,
    shareOfLeases(
      ({ begin, details }) => (details.signType === SigningKind.fresh ? onDay(begin) : undefined),
      isOwnChannel,
    ),
  ),

  answer(getHouseStat, (scope, context) => {
    // Starts from roomsIn and not openRoomsIn, so closed rooms are not dropped at this point.
    const rooms = roomsIn(context, scope)
    // The total stands after the spread so that it wins over a field of the same name. Three rooms
    // of one home count as one house outside a project, and as three within one.
    return {
      ...figuresOf(context.store, rooms),
      // As in the lists, every room of a project counts as a house.
      totalHouseQuantity: new Set(rooms.map(({ id, home }) => (home.projectId ? id : home.id))).size,
    }
  }),

  answer(listBenchmarks, (_query, { store, me }) => store.analysis.benchmarks.get(me.enterprise.tenantId) ?? []),

  answer(saveBenchmarks, (entries, { store, me }) => {
    // Replaces the company's whole list: an indicator missing from the entries loses its
    // benchmarks.
    store.analysis.benchmarks.set(
      me.enterprise.tenantId,
      entries.map(entry => readBenchmarks(store, entry)),
    )
  }),
])
