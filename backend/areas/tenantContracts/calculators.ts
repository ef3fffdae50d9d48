/*
 * Works out figures for someone drafting a tenant contract: lengths and ends of terms, rent
 * periods, prices, and the limits set by the owner's contract. Handlers that take a term pass it
 * through requireTerm, which refuses a reversed one and gives plain days to the shared date rules.
 * Nothing is stored here; the handlers only read and calculate. Money is in fen throughout.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { endOfLength, freeLength, lengthOf, monthsOf } from '@/areas/billPlan/rules/dates'
import { isCentralized } from '@/areas/houses/rules/identity'
import {
  calcScatteredRent,
  calcTermWithFreePeriod,
  checkTmallTrade,
  getContractDuration,
  getContractPreferentialPrice,
  getDynamicPrice,
  getExtensionWish,
  getMultiHouseDynamicPrice,
  getOwnerContractTimeLimit,
  listFrameworkContracts,
  listInvoiceTitles,
  listLeaseDiscountOptions,
  splitRentPeriods,
  type DynamicPriceQuery,
} from '@/areas/tenantContracts/api/drafting'
import { sumChosenHouses } from '@/areas/tenantContracts/api/houses'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import type { OwnerTimeLimit } from '@/areas/tenantContracts/rules/term'
import { addDays } from '@/areas/billPlan/rules/dates'
import { formatDate, parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { requireAmount, withRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { scatteredRent, splitStages } from '../billPlan/periods'
import type { Room } from '../houses/model'
import { findRoom } from '../houses/rooms'
import { latestOwnerContract } from '../ownerContracts/state'
import { contactOf, customerOf } from '../people/customers'
import { findContract } from './actions'
import { roomsOf, toFrameworkEntry } from './view'

/**
 * Formatting before parsing drops any time of day, so two values on the same date compare as
 * equal. A day that cannot be read is refused.
 */
export const timeOf = (day: string): number => parseDate(formatDate(day))?.getTime() ?? fail('请选择合同期限')

/**
 * Begin and end may be the same day. The days come back in the normal text form, which callers
 * should use instead of what they passed in.
 */
function requireTerm(begin: string, end: string): [begin: string, end: string] {
  if (timeOf(begin) > timeOf(end)) fail('开始时间不能大于结束时间')
  return [formatDate(begin), formatDate(end)]
}

export const priceOf = (rooms: Room[]): Fen => rooms.reduce((sum, room) => sum + room.price, 0)
/**
 * Undefined if no room has a preferential price, so that the caller can tell this from a discount.
 * Otherwise rooms without one count at their full price: 1000 without and 2000 reduced to 1800
 * make 2800.
 */
const preferentialPriceOf = (rooms: Room[]): Fen | undefined =>
  rooms.some(room => room.preferentialPrice)
    ? rooms.reduce((sum, room) => sum + (room.preferentialPrice || room.price), 0)
    : undefined

/** A tenant's term must lie within the owner's. */
export function ownerTimeLimit(store: Store, homeId: string): OwnerTimeLimit | undefined {
  const latest = latestOwnerContract(store, homeId)
  if (!latest) return undefined
  // Takes in earlier owner contracts as well, so a term may reach back over several of them;
  // voided ones do not widen it.
  const begin = Math.min(
    ...store.ownerContracts
      .by('home', homeId)
      .filter(({ ended }) => ended?.how !== 'void')
      .map(contract => contract.begin),
  )
  // The allowance is 0 days on both sides, so the earliest begin and the latest end equal the
  // owner's own dates.
  return {
    beginTime: begin,
    endTime: latest.end,
    isEarlyBegin: 1,
    earlyBeginDate: begin,
    earlyBeginDay: 0,
    isLateEnd: 1,
    lateEndDate: latest.end,
    lateEndDay: 0,
    isAllowExceed: 0,
  }
}

/** The sample companies ask more for short stays and less of those who stay on; paying at once has no rule. */
function dynamicPrice(
  context: Context,
  { houseId, beginDate, endDate, signType, periodMonth }: DynamicPriceQuery,
): Fen | undefined {
  // Comes before requireTerm, so the term is not checked for this way of paying.
  if (periodMonth === PAID_AT_ONCE) return undefined
  const months = monthsOf(...requireTerm(beginDate, endDate))
  // Length is tested first: a renewal for under 12 months still pays the surcharge, and only from
  // 12 months on does it get the 0.97.
  const share = months < 3 ? 1.15 : months < 12 ? 1.05 : signType === SigningKind.renewal ? 0.97 : 1
  // Rounds to whole yuan: 234,500 fen at 1.05 gives 246,225, which becomes 246,200.
  return Math.round((findRoom(context, houseId).price * share) / 100) * 100
}

/**
 * A contract that ends today is still in force.
 */
export const contractsInForce = ({ store, me }: Context) =>
  store.tenantContracts
    .all()
    .filter(({ tenantId, ended, end }) => tenantId === me.enterprise.tenantId && !ended && end >= today(store))

export const calculatorHandlers = [
  answer(getContractDuration, ({ beginDate, endDate }) => {
    const { year, month, day } = lengthOf(...requireTerm(beginDate, endDate))
    return { endDate: timeOf(endDate), year, mon: month, day }
  }),
  answer(calcTermWithFreePeriod, query => {
    const [begin, end] = requireTerm(query.beginTime, query.endTime)
    // The free period starts on the day after the term ends; without the added day, the last day
    // would be counted twice.
    return { beginTime: timeOf(begin), endTime: timeOf(endOfLength(addDays(end, 1), freeLength(query))) }
  }),
  answer(splitRentPeriods, ({ stagedList, ...terms }) => {
    const [beginTime, endTime] = requireTerm(terms.beginTime, terms.endTime)
    // The checked days must follow the spread, or the raw ones from the query would win.
    return splitStages({ ...terms, beginTime, endTime }, stagedList)
  }),
  answer(calcScatteredRent, query => scatteredRent(query, requireAmount(query.price, '租金', { min: 0 }))),
  answer(getOwnerContractTimeLimit, ({ housePid }, context) =>
    ownerTimeLimit(context.store, findRoom(context, housePid).home.id),
  ),
  answer(getDynamicPrice, (query, context) => dynamicPrice(context, query)),
  answer(getMultiHouseDynamicPrice, (queries, context) => {
    // A house without a price makes the whole answer say that there is no rule, while the sum
    // counts it as 0.
    const prices = queries.map(query => dynamicPrice(context, query))
    return {
      isHasDynaminxConfig: !prices.includes(undefined),
      dynaminxPrice: prices.reduce((sum: Fen, price = 0) => sum + price, 0),
    }
  }),
  answer(listLeaseDiscountOptions, ({ contractType }) => ({
    schemeId: `discounts-${contractType}`,
    options: (contractType === ContractModel.severalHouses ? [9.5, 9, 8.5] : [9.8, 9.5, 9]).map(value => ({ value })),
  })),
  answer(checkTmallTrade, ({ houseId }, context) => flag(isCentralized(findRoom(context, houseId).home))),

  ...withRight('mk_contract_renter', [
    answer(getContractPreferentialPrice, ({ id }, context) => {
      const rooms = roomsOf(context.store, findContract(context, id))
      return { originalPrice: priceOf(rooms), preferentialPrice: preferentialPriceOf(rooms) }
    }),
    answer(sumChosenHouses, ({ houseIdList }, context) => {
      const rooms = houseIdList.map(id => findRoom(context, id))
      return { totalActualPrice: priceOf(rooms), totalPreferentialPrice: preferentialPriceOf(rooms) }
    }),
    answer(getExtensionWish, ({ id }, context) => {
      // A room's applications may come from other contracts, hence the test on contractId. The
      // last match wins, and 14 months are answered as 1 year and 2 months. None found, or 0
      // months, means no wish.
      const months = findContract(context, id)
        .roomIds.flatMap(roomId => context.store.applications.by('room', roomId))
        .findLast(({ kind, contractId }) => kind === 'extend' && contractId === id)?.months
      return months ? { isExtend: 1, year: Math.floor(months / 12), month: months % 12 } : { isExtend: 0 }
    }),
    answer(listFrameworkContracts, (_query, context) =>
      contractsInForce(context)
        .filter(({ modelType }) => modelType === ContractModel.framework)
        .map(contract => toFrameworkEntry(context, contract)),
    ),
    answer(listInvoiceTitles, ({ phone }, { store, me }) => {
      // Titles are gathered by the customer's phone, within the own enterprise, from ended
      // contracts too.
      const invoices = store.tenantContracts
        .all()
        .filter(
          contract =>
            contract.tenantId === me.enterprise.tenantId && contactOf(customerOf(store, contract)).phone === phone,
        )
        .flatMap(({ details: { invoiceInfo } }) => (invoiceInfo.name ? invoiceInfo : []))
      // One entry per name. Where a name occurs again, the later contract's details replace the
      // earlier ones but keep their place in the list.
      return [...new Map(invoices.map(invoice => [invoice.name, invoice])).values()]
    }),
  ]),
]
