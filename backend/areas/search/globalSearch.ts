/*
 * Answers the global search, with one handler for each kind of record. A `Kind` says where its
 * records, rooms, person and row come from, and `search` turns that into a handler that checks the
 * marks, filters, sorts and pages. `orders` and `applications` make such handlers for their
 * subkinds, while houses go through `searchHouses` with their own keyword matching. Filtering and
 * ranking work on stored records; the view is passed to `pageOf` last.
 */
import type { OrderKind } from '@/areas/workOrders/codes'
import type { Mark } from '@/core/marks'
import { BillStatus } from '@/areas/bills/codes'
import { billLook } from '@/areas/bills/rules/billStates'
import { roomStates } from '@/areas/houses/codes'
import { searchRecords, type SearchQuery, type SearchRow } from '@/areas/search/api'
import { today } from '../../clock'
import { answer, type Context } from '../../context'
import { is, page } from '../../queries'
import type { Store } from '../../store'
import { holderOf, toApplication } from '../afterRent/views'
import type { Application, ApplicationKind } from '../afterRent/model'
import type { Bill } from '../bills/model'
import { payerOf, stateOf } from '../bills/state'
import { toBill } from '../bills/views'
import { pageOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { addressOf, anyRooms, lettableRooms, visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { addressOfOwnerContract } from '../ownerContracts/places'
import { toOwnerContract } from '../ownerContracts/lists'
import type { OwnerContract } from '../ownerContracts/model'
import { customerOf } from '../people/customers'
import { toBooking } from '../reservations/views'
import type { Reservation } from '../reservations/model'
import { toContract } from '../tenantContracts/lists'
import type { TenantContract } from '../tenantContracts/model'
import { addressOfOrder } from '../workOrders/state'
import { toWorkOrder } from '../workOrders/views'
import type { WorkOrder } from '../workOrders/model'

/**
 * The least that `search` needs of a record: the id to narrow a query to one, and the tenant to
 * keep enterprises apart.
 */
interface Rec {
  id: string
  tenantId: string
}

/**
 * All callbacks take the stored record, so matching doesn't depend on the view that `toRow`
 * builds.
 */
interface Kind<Row extends Rec> {
  /** A person with none of these marks gets no results. */
  marks: Mark[]
  /**
   * Must come oldest first, because `search` reverses what it finds to get the newest on top.
   */
  rows: (store: Store) => Row[]
  /**
   * The order matters: the first room found decides whether the person may see the record.
   */
  roomIds: (row: Row) => string[]
  /** Of a record that may have a typed address, or one for several houses. */
  address?: (store: Store, row: Row) => string
  /**
   * The name and phone that are matched, which needn't be the fields that the row shows.
   */
  who: (store: Store, row: Row) => { name: string; phone: string }
  toRow: (context: Context, row: Row) => SearchRow
  /** What comes before the newest; the lower, the earlier. */
  rank?: (store: Store, row: Row) => number
}

/** Looks at the address, the name and the phone, or at the one of them that the query names; newest first. */
const search =
  <Row extends Rec>({ marks, rows, roomIds, address, who, toRow: toEntry, rank }: Kind<Row>) =>
  (query: SearchQuery, context: Context) => {
    const { store, me } = context
    const keyword = query.fuzzyKeyword?.trim()
    if (!keyword || !marks.some(mark => me.marks.has(mark))) return page([], query)
    const isVisible = visibleTo(store, me)
    // 0 or nothing means all fields, 1 the address, 2 the name, 3 the phone. `Number` lets a
    // numeral sent as text work too.
    const field = Number(query.fuzzyQueryType ?? 0)
    const found = rows(store).filter(row => {
      // An id in the query only narrows the result; the keyword still has to match.
      if (row.tenantId !== me.enterprise.tenantId || (query.id && row.id !== query.id)) return false
      const rooms = anyRooms(store, roomIds(row))
      // Only the first room is asked. A record without a room isn't limited by this step, just by
      // its tenant and the mark.
      if (rooms[0] && !isVisible(rooms[0])) return false
      const { name, phone } = who(store, row)
      // Three lists in the order of the field numbers. The first holds each room's address and the
      // record's own, so a contract for several rooms is found by any of them.
      const texts = [[...rooms.map(room => addressOf(store, room)), address?.(store, row) ?? ''], [name], [phone]]
      // Field 3 reads the list at index 2. A number beyond the lists gives an empty one, so
      // nothing matches.
      return (field ? (texts[field - 1] ?? []) : texts.flat()).some(text => text.includes(keyword))
    })
    // Reversed in place, which is fine because `filter` has made a new array and the store's order
    // isn't touched.
    found.reverse()
    if (rank) {
      // Ranks are worked out once per record, since sorting compares the same record many times
      // and a rank may need a bill's state.
      const ranks = new Map(found.map(row => [row, rank(store, row)]))
      // The sort is stable, so equal ranks stay newest first. Ranks must be finite: two bills at
      // `Number.MAX_VALUE` differ by 0, where two infinities would give NaN.
      found.sort((one, other) => ranks.get(one)! - ranks.get(other)!)
    }
    return pageOf(found, query, row => toEntry(context, row))
  }

/** The kinds of the houses' own search box that stand for anything, an address, a name and a phone. */
const houseFields = [[0], [2, 3], [4, 6, 10], [5, 7, 11]]

const searchHouses = (query: SearchQuery, context: Context) => {
  const keyword = query.fuzzyKeyword?.trim()
  // Either mark is enough, for both sorts of houses.
  const marks: Mark[] = ['mk_house_decentralized', 'mk_house_centralized']
  if (!keyword || !marks.some(mark => context.me.marks.has(mark))) return page([], query)
  // The query's field picks a group of the house search's own kinds, and a match in one of the
  // group will do. An unknown field picks none and finds nothing.
  const fields = houseFields[query.fuzzyQueryType ?? 0] ?? []
  const found = lettableRooms(context).filter(
    room => is(query.id, room.id) && fields.some(field => mentions(context.store, room, keyword, field)),
  )
  // The common fields come after the spread so that they win. A room without a renter gets an
  // empty name and phone.
  return pageOf(found, query, (room: Room): SearchRow => {
    const row = toRow(context, room)
    return {
      ...row,
      id: room.id,
      name: row.renterName ?? '',
      phone: row.renterPhone ?? '',
      statusName: roomStates[row.status].text,
      money: room.price,
    }
  })
}

/**
 * An empty list for a record without a room, which makes `search` skip the question of visibility.
 */
const byRoom = ({ roomId }: { roomId?: string }) => (roomId ? [roomId] : [])

const orders = (kind: OrderKind, mark: Mark) =>
  search<WorkOrder>({
    marks: [mark],
    // Deleted orders stay in the store with a flag, so they have to be left out here.
    rows: store => store.workOrders.all().filter(order => order.kind === kind && !order.isDeleted),
    roomIds: byRoom,
    address: addressOfOrder,
    // The person is whoever applied, as written on the order, not a customer looked up in the
    // store.
    who: (_store, { applyName, applyPhone }) => ({ name: applyName, phone: applyPhone }),
    toRow(context, order) {
      // Taken from the view rather than the order, so the row shows the name and phone as
      // `toWorkOrder` gives them, under the names that all rows share.
      const { applyName, applyPhone, ...entry } = toWorkOrder(context, order)
      return {
        ...entry,
        name: applyName,
        phone: applyPhone,
        fullAddress: addressOfOrder(context.store, order),
      }
    },
  })

const applications = (kind: ApplicationKind, mark: Mark) =>
  search<Application>({
    marks: [mark],
    rows: store => store.applications.all().filter(application => application.kind === kind),
    roomIds: byRoom,
    // An application names no person itself; `holderOf` leads to the record it belongs to, and
    // that one to the customer.
    who: (store, application) => customerOf(store, holderOf(store, application)),
    toRow: (context, application) => ({
      ...toApplication(context, application),
      fullAddress: placeOf(context.store, application.roomId).fullAddress,
    }),
  })

/** What binds today is looked for first, then what is to begin, and last what is over. */
const byTerm = (store: Store, { begin, end, ended, renewedBy }: TenantContract | OwnerContract): number =>
  ended || (renewedBy && end < today(store)) ? 2 : Number(begin > store.now())

export const globalSearchHandlers = [
  answer(searchRecords.house, searchHouses),
  answer(
    searchRecords.reserve,
    search<Reservation>({
      marks: ['mk_house_book'],
      // Ended reservations are included, so they can still be looked up.
      rows: store => store.reservations.all(),
      roomIds: byRoom,
      who: customerOf,
      toRow(context, reservation) {
        const entry = toBooking(context, reservation)
        // Renames the booking's fields to those that all search rows share; the original ones stay
        // in the row as well.
        const { houseAddress: fullAddress, bookStatus: status, bookStatusName: statusName, signDate: beginTime } = entry
        return { ...entry, fullAddress, status, statusName, beginTime }
      },
    }),
  ),
  answer(
    searchRecords.tenantContract,
    search<TenantContract>({
      marks: ['mk_contract_renter'],
      // A contract past its end that hasn't been renewed or ended still ranks 0 in `byTerm`, next
      // to the running ones.
      rows: store => store.tenantContracts.all(),
      roomIds: ({ roomIds }) => roomIds,
      who: customerOf,
      toRow(context, contract) {
        const entry = toContract(context, contract)
        return { ...entry, money: entry.price }
      },
      rank: byTerm,
    }),
  ),
  answer(
    searchRecords.ownerContract,
    search<OwnerContract>({
      marks: ['mk_contract_owner'],
      rows: store => store.ownerContracts.all(),
      // The homes' ids serve as room ids here, and the contract's own address is searched besides
      // theirs.
      roomIds: ({ homeIds }) => homeIds,
      address: addressOfOwnerContract,
      who: customerOf,
      toRow(context, contract) {
        const entry = toOwnerContract(context, contract)
        return { ...entry, money: entry.price, fullAddress: addressOfOwnerContract(context.store, contract) }
      },
      rank: byTerm,
    }),
  ),
  answer(
    searchRecords.bill,
    search<Bill>({
      marks: ['mk_fin_bill'],
      rows: store => store.bills.all(),
      roomIds: ({ roomIds }) => roomIds,
      // A bill's payer may be an enterprise, whose name is then matched in place of the person's;
      // the phone is the payer's in both cases.
      who(store, bill) {
        const { payerName, payerPhone, enterpriseName } = payerOf(store, bill)
        return { name: enterpriseName ?? payerName, phone: payerPhone }
      },
      toRow(context, bill) {
        // `toBill` takes the bill together with its state, so the state is worked out here first.
        const entry = toBill(context, { bill, state: stateOf(context.store, bill) })
        const { payerName: name, payerPhone: phone, billStatus: status, totalMoney: money } = entry
        return { ...entry, name, phone, status, statusName: billLook(entry).text, money }
      },
      // What is owed longest is what somebody looks for.
      rank: (store, bill) => (stateOf(store, bill).status === BillStatus.unsettled ? bill.due : Number.MAX_VALUE),
    }),
  ),
  answer(searchRecords.repair, orders('repair', 'mk_workorder_repair_ck')),
  answer(searchRecords.cleaning, orders('clean', 'mk_workorder_clean_ck')),
  answer(searchRecords.distribution, orders('distribution', 'mk_workorder_distribution_ck')),
  answer(searchRecords.complaint, orders('complaint', 'mk_workorder_complaint')),
  answer(searchRecords.universal, orders('universal', 'mk_workorder_universal')),
  answer(searchRecords.roomChange, applications('change', 'mk_room_change_apply')),
  answer(searchRecords.cancelroom, applications('quit', 'mk_room_quit_apply')),
  answer(searchRecords.extendroom, applications('extend', 'mk_room_extend_apply')),
]
