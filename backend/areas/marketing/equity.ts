// The company's deposit and promotion coins. Balances are the sums of their entries.
import {
  getEarnestConfig,
  getEquityBalances,
  getEquityInOutStat,
  listEquityChanges,
  preListValidNimcoin,
  viewEquityChange,
  type EquityChange,
  type EquityChangeQuery,
  type ListingAllowance,
} from '@/areas/marketing/api/equity'
import { ChangeType, EquityType, equityTypes, paidPlatforms, platformName, signedAmount } from '@/areas/marketing/codes'
import { formatYuan, type Fen } from '@/core/money'
import { withRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { flag, is, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'

/**
 * The amount is stored without a sign, an expense of 800 as 800; changeType gives the direction,
 * and signedAmount applies it when entries are summed.
 */
export interface EquityEntry extends EquityChange {
  tenantId: string
  equityType: EquityType
  /**
   * Missing on entries that belong to no platform, such as top-ups and deposits.
   */
  platform?: number
  amount: Fen
}

/** What one house costs on a paid platform, and how much deposit vouches for one on Xianyu. */
export const LISTING_PRICE: Fen = 200
/**
 * A deposit of 200,000 vouches for 40 houses at this rate.
 */
export const DEPOSIT_PER_HOUSE: Fen = 5000

/**
 * The time may differ from now: refunds for refused listings are dated ahead to the platform's
 * answer, and appeal refunds back to the decision. The new id and the time come last, so a copied
 * entry can't keep its old ones.
 */
export const book = (store: Store, entry: Omit<EquityEntry, 'id' | 'time'>, time = store.now()): EquityEntry =>
  store.equityEntries.add({ ...entry, id: store.newId(), time })

/**
 * The shared source for lists, totals and balances. Entries dated in the future stay hidden until
 * their time comes, so a refund that is already booked doesn't count yet.
 */
export function entriesOf({ store, me }: Context, query: EquityChangeQuery): EquityEntry[] {
  // The query names a platform in lower case, while an entry holds its code, so the code is
  // translated first. Without a keyword an entry passes if it has at least one of the three texts.
  const matches = (entry: EquityEntry) =>
    entry.time <= store.now() &&
    is(query.equityType, entry.equityType) &&
    is(query.changeType, entry.changeType) &&
    is(query.platform, paidPlatforms[entry.platform ?? 0]?.toLowerCase()) &&
    isWithinDays(entry.time, query.changeTimeBegin, query.changeTimeEnd) &&
    [entry.summary, entry.fullAddress, entry.subAccount].some(text => text?.includes(query.fuzzyKeyword ?? ''))
  // filter returns a new array, so sorting in place doesn't disturb the table.
  return store.equityEntries
    .by('tenant', me.enterprise.tenantId)
    .filter(matches)
    .sort((one, other) => other.time - one.time)
}

const sumOf = (entries: EquityEntry[]): Fen => entries.reduce((sum, entry) => sum + signedAmount(entry), 0)
export const balanceOf = (context: Context, equityType: EquityType): Fen => sumOf(entriesOf(context, { equityType }))

export function allowanceOf(context: Context): ListingAllowance {
  // Just whole houses count, and a negative balance gives 0: 1,150 coins at 200 each pay for 5
  // houses.
  const houses = Math.max(0, Math.floor(balanceOf(context, EquityType.coins) / LISTING_PRICE))
  // Builds two keys for each paid platform. All of them draw on the same coins, so the quantities
  // are alternatives and must not be added up.
  return Object.fromEntries(
    Object.values(paidPlatforms).flatMap(name => [
      [`isAllowPush${name}`, flag(houses)],
      [`canOnShelvesHouseQuantity${name}`, houses],
    ]),
  )
}

export const equityHandlers = [
  answer(getEarnestConfig, () => ({
    useRules: `每套真实房源占用保证金${formatYuan(DEPOSIT_PER_HOUSE)}，经平台核实为虚假房源的将扣除保证金。`,
  })),
  ...withRight(
    ['mk_extension_promotion', 'mk_extension_promotion_lsjl'],
    [answer(preListValidNimcoin, (_query, context) => allowanceOf(context))],
  ),
  ...withRight('mk_extension_marketing', [
    answer(getEquityBalances, (_query, context) => ({
      earnestBalance: balanceOf(context, EquityType.deposit),
      nimcoinQuantity: balanceOf(context, EquityType.coins),
    })),
    answer(listEquityChanges, (query, context) => page(entriesOf(context, query), query)),
    answer(getEquityInOutStat, (query, context) => {
      // Expenses sum to a negative number, and abs turns that into the amount spent. The query's
      // own filters apply first, so asking for one changeType leaves the other total at 0.
      const total = (type: number) =>
        Math.abs(sumOf(entriesOf(context, query).filter(({ changeType }) => changeType === type)))
      return { inTotal: total(ChangeType.income), outTotal: total(ChangeType.expense) }
    }),
    answer(viewEquityChange, ({ id }, context) => {
      const entry = ownRecord(context, context.store.equityEntries.get(id), '明细不存在')
      // An entry without a platform is shown as a bank transfer.
      const channel = entry.platform ? platformName(entry.platform) : '对公转账'
      // The stored entry goes out with its display texts added. Income is shown as received by the
      // company's promotion account, an expense as received by the channel.
      return {
        ...entry,
        statusName: '已完成',
        belongTypeName: equityTypes.find(type => type.id === entry.equityType)!.name,
        receiveAccountName: entry.changeType === ChangeType.income ? '本公司推广账户' : channel,
        transactionChannelTypeName: channel,
        completedTime: entry.time,
        serialNumber: `TG${entry.id}`,
        equityContent: JSON.stringify({ 房源: entry.fullAddress, 咨询用户: entry.subAccount }),
      }
    }),
  ]),
]
