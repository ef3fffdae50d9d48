/*
 * Ranks departments and people by the contracts signed in a month, and lists the lettings behind
 * the figures. The signings of the month are collected first, then ranked, counted or split into
 * rooms. Two rights apply: one opens a ranking, the other shows its figures, and whoever holds
 * only the first gets rows without counts.
 */
import {
  getLettingStat,
  listDeptLetOutRank,
  listEmpLetOutRank,
  listSigningRank,
  pageLettings,
  type LetOutCounts,
  type LetOutQuery,
  type LetOutRank,
  type Letting,
  type LettingQuery,
  type SigningCounts,
} from '@/areas/analysis/api/rankings'
import { Nature, RankedContracts, RankKind } from '@/areas/analysis/codes'
import { rankingMarks } from '@/areas/analysis/rules/rights'
import { sumOf } from '@/areas/bills/rules/amounts'
import { isCentralized } from '@/areas/houses/rules/identity'
import { holds, requireRight, withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, is, page } from '../../queries'
import { addressOf } from '../houses/rooms'
import { countSignings, rankSignings, roomCount, signingsOf, type Signing } from './signings'
import { monthAsked } from './spans'

/**
 * For lettings only; listSigningRank looks up the marks of the nature it is asked for.
 */
const marks = rankingMarks[Nature.letOut]

const toQuantities = (counts: SigningCounts): LetOutCounts => ({
  newQuantity: counts.newSignNum,
  extendQuantity: counts.extendNum,
  changeQuantity: counts.changeNum,
  turnQuantity: counts.subleaseNum,
  otherQuantity: counts.otherNum,
  totalQuantity: counts.total,
})

/**
 * The rankings, the counts and the list of lettings all draw on this, so they rest on the same
 * signings.
 */
const letOut = (context: Context, query: LetOutQuery) =>
  signingsOf(context, Nature.letOut, monthAsked(query.yearMonth), query)

/** A department's own people, as its row has counted them: the departments below it have rows of their own. */
const lettingsOf = (context: Context, query: LettingQuery) =>
  letOut(context, query).filter(({ deptId }) => is(query.deptId, deptId))

/**
 * `by` also makes the names of the fields: 'emp' gives empId and empName. The rank shows only in
 * the order of the rows. Without the right to the figures the spread adds nothing, and the counts
 * are absent rather than zero.
 */
const rankLetOut = (by: 'emp' | 'dept') => (query: LetOutQuery, context: Context) =>
  rankSignings(context, letOut(context, query), by, roomCount).map((row): LetOutRank => ({
    [`${by}Id`]: row.id,
    [`${by}Name`]: row.name,
    isMySelf: row.isMySelf,
    ...(holds(context, marks.figures) && toQuantities(row)),
  }))

function toLettings(context: Context, { contract, rooms, signType }: Signing): Letting[] {
  const { id, price, deposit, depositMonth, periodMonth, begin: beginTime, end: endTime } = contract
  // What the rooms are listed at decides how the contract's price and deposit are split. A price
  // of 2,700 for rooms listed at 2,000 and 1,000 gives 1,800 and 900; if nothing is listed, the
  // rooms share equally.
  const listed = sumOf(rooms, room => room?.price ?? 0)
  return rooms.map(room => {
    const share = listed ? room!.price / listed : 1 / rooms.length
    // The right depends on the kind of home, so rows of one list can differ in isPrivilege.
    const houseMark = room && isCentralized(room.home) ? 'mk_house_centralized' : 'mk_house_decentralized'
    // One contract can give several rows, so the room is part of the id. If the room is not known,
    // the address comes from the contract.
    return {
      id: `${id}/${room?.id ?? ''}`,
      ...{ signType, depositMonth, periodMonth, beginTime, endTime },
      price: Math.round(price * share),
      deposit: Math.round(deposit * share),
      fullAddress: room ? addressOf(context.store, room) : contract.details.fullAddress,
      houseId: context.store.houses.rooms.get(room?.id)?.id,
      houseType: room?.home.houseType,
      isPrivilege: flag(holds(context, houseMark)),
    }
  })
}

export const rankingHandlers = [
  ...withRight(marks.open, [
    answer(listDeptLetOutRank, rankLetOut('dept')),
    answer(listEmpLetOutRank, rankLetOut('emp')),
  ]),

  ...withRight(marks.figures, [
    answer(getLettingStat, (query, context) => toQuantities(countSignings(lettingsOf(context, query), roomCount))),
    answer(pageLettings, (query, context) => {
      // The filter returns a new array, so sorting in place leaves the signings as they were
      // collected.
      const signings = lettingsOf(context, query)
        .filter(({ signType }) => is(query.signType, signType))
        .sort((one, other) => other.contract.begin - one.contract.begin)
      // Split into rooms before paging, so a page counts rooms and not contracts, and a contract
      // may run over two pages.
      return page(
        signings.flatMap(signing => toLettings(context, signing)),
        query,
      )
    }),
  ]),

  answer(listSigningRank, (query, context) => {
    // Any type other than owner is read as letting.
    const nature = Number(query.bussinessType) === RankedContracts.owner ? Nature.takeIn : Nature.letOut
    // Which right is needed depends on the query, so it is checked here and not by withRight
    // around the handler.
    requireRight(context, rankingMarks[nature].open)
    const signings = signingsOf(context, nature, monthAsked(query.yearMonth), query)
    const rows = rankSignings(context, signings, Number(query.type) === RankKind.departments ? 'dept' : 'emp')
    if (holds(context, rankingMarks[nature].figures)) return rows
    // Names the fields that may be seen instead of removing the others, so a count added to the
    // rows later stays hidden.
    return rows.map(({ id, name, rank, isMySelf }) => ({ id, name, rank, isMySelf }))
  }),
]
