/*
 * Tells how well the rooms are let, in two ways. vacancyOf takes the status of each room as it is
 * now and sorts the vacant ones by how long they have stood empty. occupancyOver counts nights
 * over past spans: historiesOf first works out for each room its time in stock and the stays in
 * it, and these are then cut to each span. Both start from openRoomsIn, which goes by the present
 * setting, so a room closed now is missing from earlier months too.
 */
import type { Scope } from '@/areas/analysis/api/scope'
import { getVacancy, type Vacancy } from '@/areas/analysis/api/vacancy'
import { companyFigures } from '@/areas/analysis/rules/rights'
import { RoomStatus } from '@/areas/houses/codes'
import { withRight } from '../../checks'
import { addDays, today } from '../../clock'
import { answer, type Context } from '../../context'
import type { Room } from '../houses/model'
import { isOccupied, statusOf, vacantDays } from '../houses/state'
import type { TenantContract } from '../tenantContracts/model'
import { isValid, roomsIn } from './scope'
import { dayOf, daysIn, overlap, percent, type Span } from './spans'

/** Closed rooms are not for rent, so no rate counts them: neither here nor in the list of houses. */
export const openRoomsIn = (context: Context, scope: Scope): Room[] =>
  roomsIn(context, scope).filter(room => room.setStatus !== RoomStatus.closed)

export function vacancyOf(context: Context, scope: Scope = {}): Vacancy {
  const { store } = context
  const rooms = openRoomsIn(context, scope).map(room => ({ room, status: statusOf(store, room) }))
  // One entry for each vacant room, so the length of this list is also the number of vacant rooms.
  const days = rooms.filter(({ status }) => status === RoomStatus.vacant).map(({ room }) => vacantDays(store, room))
  // Both bounds belong to the band: 7 days fall into the first and 8 into the second, so no whole
  // number of days is missed or counted twice.
  const between = (first: number, last: number) => days.filter(count => count >= first && count <= last).length
  const [num7In, num8To15, num16To30] = [between(0, 7), between(8, 15), between(16, 30)]
  const [num31To50, num50Out] = [between(31, 50), between(51, Infinity)]
  const rentAlreadyNum = rooms.filter(({ status }) => isOccupied(status)).length
  const dispositionNum = rooms.filter(({ status }) => status === RoomStatus.configuring).length
  // A share of all open rooms, while the rates of the bands are shares of the vacant ones. With
  // 100 rooms, 20 vacant and 5 of these for a week at most, this is 20 of 100 and rate7In is 5 of
  // 20.
  const vacantRate = percent(days.length, rooms.length)
  return {
    vacantRate,
    vacantInfo: {
      ...{ num: days.length, num7In, num8To15, num16To30, num31To50, num50Out },
      rate7In: percent(num7In, days.length),
      rate8To15: percent(num8To15, days.length),
      rate16To30: percent(num16To30, days.length),
      rate31To50: percent(num31To50, days.length),
      rate50Out: percent(num50Out, days.length),
    },
    statInfo: {
      ...{ num: rooms.length, vacantNum: days.length, vacantRate, rentAlreadyNum, dispositionNum },
      rentAlreadyRate: percent(rentAlreadyNum, rooms.length),
      dispositionRate: percent(dispositionNum, rooms.length),
    },
  }
}

/** The days on which it was in force. A tenant who neither left nor renewed is still there. */
export const termOf = ({ begin, end, ended, renewedBy }: TenantContract, now: number): Span => ({
  begin,
  end: ended ? dayOf(ended.time)! : renewedBy ? end : Math.max(end, now),
})

/** Since when each room is the company's to let, and when it was lived in; no two of those spans overlap. */
function historiesOf(context: Context, scope: Scope): { stock: Span; stays: Span[] }[] {
  const { store } = context
  const left = new Map<string, Span[]>()
  // Rooms given up under a contract count from its begin to the day they were left. They are
  // gathered by room in one pass, for the lookup below.
  for (const contract of store.tenantContracts.all().filter(isValid))
    for (const { roomId, time } of contract.leftRooms ?? [])
      left.set(roomId, [...(left.get(roomId) ?? []), { begin: contract.begin, end: dayOf(time)! }])

  const now = today(store)
  return openRoomsIn(context, scope).map(room => {
    const leases = store.tenantContracts.by('room', room.id).filter(isValid)
    // A check-in under a contract is passed over, since the contract's term already stands for
    // that time.
    const lodgers = store.checkIns
      .by('room', room.id)
      .filter(({ contractId, ended, isDeleted }) => !contractId && !isDeleted && ended?.how !== 'void')
    // Must be in order of begin: the trimming below only looks back at earlier spans. A lodger who
    // has not left stays until today.
    const spans = [
      ...leases.map(contract => termOf(contract, now)),
      ...lodgers.map(({ begin, ended }) => ({ begin: dayOf(begin)!, end: dayOf(ended?.time) ?? now })),
      ...(left.get(room.id) ?? []),
    ].sort((one, other) => one.begin - other.begin)

    // The first day that no earlier stay has taken. Days 1 to 10 and then 8 to 15 become 1 to 10
    // and 11 to 15, so no night counts twice. A stay that lies wholly within an earlier one ends
    // up with its begin after its end, and has to count as no days.
    let free = 0
    const stays = spans.map(({ begin, end }) => {
      const stay = { begin: Math.max(begin, free), end }
      free = Math.max(free, addDays(end, 1))
      return stay
    })
    const owners = store.ownerContracts.by('home', room.home.id).filter(isValid)
    // A stay or an owner's contract may begin before readySince; the earliest of them opens the
    // stock, so that no let night falls before it.
    const since = Math.min(dayOf(room.readySince)!, ...[...spans, ...owners].map(({ begin }) => begin))
    return { stock: { begin: since, end: now }, stays }
  })
}

/** For several spans at once. `let` and `all` are nights of rooms, up to today. */
export function occupancyOver(context: Context, scope: Scope, spans: readonly Span[]) {
  // Built once for all spans, as it goes through all tenant contracts.
  const histories = historiesOf(context, scope)
  return spans.map(span => {
    const nights = { let: 0, all: 0, rooms: 0 }
    for (const { stock, stays } of histories) {
      // The stock ends today, so nights still to come are left out even where a lease runs on. A
      // room in stock since 20 June adds 11 nights to a June that is over.
      const counted = overlap(stock, span)
      const all = daysIn(counted)
      if (!all) continue
      nights.all += all
      nights.rooms++
      // Cut to the counted days and not to the whole span. As the stays do not overlap either,
      // `let` cannot exceed `all`.
      for (const stay of stays) nights.let += daysIn(overlap(stay, counted))
    }
    return nights
  })
}

/**
 * Builds the histories anew on each call; for several spans, one call of occupancyOver does with a
 * single pass.
 */
export const occupancyIn = (context: Context, scope: Scope, span: Span) => occupancyOver(context, scope, [span])[0]!

export const vacancyHandlers = withRight(
  ['mk_house_vacantSearch', ...companyFigures],
  [answer(getVacancy, (scope, context) => vacancyOf(context, scope))],
)
