/*
 * Shows houses outside centralized projects as cards by community, cards by house or a plain list,
 * and counts their states. Each request selects the rooms by its criteria, groups or sorts them,
 * cuts out the page and only then works out the cards or rows. The community cards need a second
 * selection that ignores the state, because their figures count more rooms than they show.
 */
import {
  decentralizedStatusStat,
  houseDecentralizedDiagram,
  houseDecentralizedDiagramByHouse,
  houseDecentralizedList,
} from '@/areas/houses/api/houses'
import type { BuildingUnit, CommunityCard, HouseCard, HouseCriteria } from '@/areas/houses/api/board'
import type { Page } from '@/core/request/types'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import { toCell, toRow } from './cells'
import { matcher } from './criteria'
import { figuresOf } from './figures'
import type { Room } from './model'
import { addressOfHome, communityOf, isCentralized, lettableRooms } from './rooms'
import { sortRooms } from './sorting'

/** Houses in communities, let whole or by room; centralized ones have a board of their own. */
const select = (context: Context, query: HouseCriteria): Room[] =>
  lettableRooms(context)
    .filter(({ home }) => !isCentralized(home))
    .filter(matcher(context.store, query))

/** The same houses whatever their state: how many are let can't be told from those that were chosen for being vacant. */
export const inAnyState = <Query extends HouseCriteria>(query: Query): Query => ({
  ...query,
  status: '',
  bizStatus: '',
  isHasBook: 0,
  isLocked: 0,
  lockedReason: '',
})

/**
 * Groups come in the order in which their first rows appear, and rows keep their order within a
 * group. A group is created with its first row, so none is empty; the cards rely on this when they
 * take the first room.
 */
export function groupBy<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Row[][] {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const key = keyOf(row)
    const group = groups.get(key)
    if (group) group.push(row)
    else groups.set(key, [row])
  }
  return [...groups.values()]
}

/** Texts with numbers in their natural order: 2栋 comes before 10栋. */
export const natural = new Intl.Collator('zh', { numeric: true }).compare

/**
 * A difference of 0 passes on to the next comparison: floor first, then doorplate, then room name.
 * So door 1002 on floor 10 comes after 901 on floor 9.
 */
export const byDoor = (one: Room, other: Room) =>
  one.home.floor - other.home.floor ||
  natural(one.home.doorplate, other.home.doorplate) ||
  natural(one.name, other.name)
/**
 * Serves both as the key of a group and as its sorting text: unit 1 of building 2 gives 2/1.
 */
export const unitOf = ({ home }: Room) => `${home.buildingNo}/${home.unit}`

function toUnits(context: Context, rooms: Room[]): BuildingUnit[] {
  return groupBy(rooms, unitOf)
    .sort(([one], [other]) => natural(unitOf(one!), unitOf(other!)))
    .map(group => {
      const { buildingNo, unit } = group[0]!.home
      // Sorting in place changes just the array that the grouping made, not the rooms passed in.
      return { buildingNo, unit, houseRoomList: group.sort(byDoor).map(room => toCell(context, room)) }
    })
}

/**
 * The units show the chosen rooms, but the figures and the number of rooms come from `all`. If 3
 * vacant rooms were chosen out of 10 in the community, the card shows 3 cells and counts 10.
 */
function toCommunityCard(context: Context, rooms: Room[], all: Room[]): CommunityCard {
  const { id, name, areaName } = communityOf(context.store, rooms[0]!.home)
  const counted = all.filter(({ home }) => home.communityId === id)
  return {
    ...figuresOf(context.store, counted),
    communityId: id,
    communityName: name,
    areaName,
    roomNum: counted.length,
    buildingUnitList: toUnits(context, rooms),
  }
}

/**
 * Here the figures count the chosen rooms themselves, so they agree with the cells on the card.
 */
function toHouseCard(context: Context, rooms: Room[]): HouseCard {
  const { home } = rooms[0]!
  return {
    ...figuresOf(context.store, rooms),
    housePid: home.id,
    houseAlias: home.alias,
    fullAddress: addressOfHome(context.store, home),
    communityId: home.communityId,
    roomNum: rooms.length,
    houseRoomList: rooms.map(room => toCell(context, room)),
  }
}

/** Cuts out the page first: only what is asked for is worked out. */
export function pageOf<Group, Card>(
  groups: Group[],
  query: { current: number; size: number },
  toCard: (group: Group) => Card,
): Page<Card> {
  // The totals count groups, not rooms: a page of 10 holds up to 10 communities, however many
  // rooms they have.
  const { records, ...totals } = page(groups, query)
  return { ...totals, records: records.map(toCard) }
}

export const boardHandlers = [
  answer(houseDecentralizedDiagram, (query, context) => {
    // Selected once for all the cards of the page; each card then picks out its own community.
    const all = select(context, inAnyState(query))
    return pageOf(
      groupBy(select(context, query), room => room.home.communityId),
      query,
      rooms => toCommunityCard(context, rooms, all),
    )
  }),
  answer(houseDecentralizedDiagramByHouse, (query, context) =>
    pageOf(
      groupBy(select(context, query), room => room.home.id),
      query,
      rooms => toHouseCard(context, rooms),
    ),
  ),
  answer(houseDecentralizedList, (query, context) =>
    pageOf(sortRooms(context.store, select(context, query), query), query, room => toRow(context, room)),
  ),
  answer(decentralizedStatusStat, (query, context) => figuresOf(context.store, select(context, query))),
]
