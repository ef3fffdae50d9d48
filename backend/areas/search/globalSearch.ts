import type { OrderKind } from '@/areas/workOrders/codes'
import type { Mark } from '@/core/marks'
import { roomStatuses } from '@/areas/houses/codes'
import { searchRecords, type SearchQuery, type SearchRow } from '@/areas/search/api'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { toApplication } from '../afterRent/lists'
import type { Application, ApplicationKind } from '../afterRent/model'
import type { Bill } from '../bills/model'
import { payerOf, stateOf } from '../bills/state'
import { toBill } from '../bills/views'
import { pageOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { addressOf, anyRoom, lettableRooms, visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { addressOfOwnerContract } from '../ownerContracts/places'
import { toOwnerContract } from '../ownerContracts/lists'
import type { OwnerContract } from '../ownerContracts/model'
import { customerOf } from '../people/customers'
import { toBooking } from '../reservations/lists'
import type { Reservation } from '../reservations/model'
import { toContract } from '../tenantContracts/lists'
import type { TenantContract } from '../tenantContracts/model'
import { addressOfOrder } from '../workOrders/state'
import { toWorkOrder } from '../workOrders/views'
import type { WorkOrder } from '../workOrders/model'

interface Rec {
  id: string
  tenantId: string
}

interface Kind<Row extends Rec> {
  /** A person with none of these marks gets no results. */
  marks: Mark[]
  rows: (store: Store) => Row[]
  roomId: (row: Row) => string | undefined
  who: (store: Store, row: Row) => { name: string; phone: string }
  toRow: (context: Context, row: Row) => SearchRow
}

/** Looks at the address, the name and the phone, or at the one of them that the query names; newest first. */
const search =
  <Row extends Rec>({ marks, rows, roomId, who, toRow: toEntry }: Kind<Row>) =>
  (query: SearchQuery, context: Context) => {
    const { store, me } = context
    const keyword = query.fuzzyKeyword?.trim()
    if (!keyword || !marks.some(mark => me.marks.has(mark))) return page([], query)
    const isVisible = visibleTo(store, me)
    const field = Number(query.fuzzyQueryType ?? 0)
    const found = rows(store).filter(row => {
      if (row.tenantId !== me.enterprise.tenantId || (query.id && row.id !== query.id)) return false
      const room = anyRoom(store, roomId(row))
      if (room && !isVisible(room)) return false
      const { name, phone } = who(store, row)
      const texts = [room ? addressOf(store, room) : '', name, phone]
      return (field ? [texts[field - 1] ?? ''] : texts).some(text => text.includes(keyword))
    })
    return pageOf(found.reverse(), query, row => toEntry(context, row))
  }

/** Houses are found by everything that their own search box knows. */
const searchHouses = (query: SearchQuery, context: Context) => {
  const keyword = query.fuzzyKeyword?.trim()
  const marks: Mark[] = ['mk_house_decentralized', 'mk_house_centralized']
  if (!keyword || !marks.some(mark => context.me.marks.has(mark))) return page([], query)
  const found = lettableRooms(context).filter(
    room => (!query.id || room.id === query.id) && mentions(context.store, room, keyword, 0),
  )
  return pageOf(found, query, (room: Room): SearchRow => {
    const row = toRow(context, room)
    const statusName = roomStatuses.find(({ value }) => value === row.status)?.label ?? '已租'
    return {
      ...row,
      id: room.id,
      name: row.renterName ?? '',
      phone: row.renterPhone ?? '',
      statusName,
      money: room.price,
    }
  })
}

const byRoom = ({ roomId }: { roomId?: string }) => roomId

const orders = (kind: OrderKind, mark: Mark) =>
  search<WorkOrder>({
    marks: [mark],
    rows: store => store.workOrders.all().filter(order => order.kind === kind && !order.isDeleted),
    roomId: byRoom,
    who: (_store, { applyName, applyPhone }) => ({ name: applyName, phone: applyPhone }),
    toRow(context, order) {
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
    roomId: byRoom,
    who: (store, { contractId }) => customerOf(store, store.tenantContracts.get(contractId)!),
    toRow: (context, application) => ({
      ...toApplication(context, application),
      fullAddress: placeOf(context.store, application.roomId).fullAddress,
    }),
  })

export const globalSearchHandlers = [
  answer(searchRecords.house, searchHouses),
  answer(
    searchRecords.reserve,
    search<Reservation>({
      marks: ['mk_house_book'],
      rows: store => store.reservations.all(),
      roomId: byRoom,
      who: customerOf,
      toRow(context, reservation) {
        const entry = toBooking(context, reservation)
        return { ...entry, status: entry.bookStatus, statusName: entry.bookStatusName, beginTime: entry.signDate }
      },
    }),
  ),
  answer(
    searchRecords.tenantContract,
    search<TenantContract>({
      marks: ['mk_contract_renter'],
      rows: store => store.tenantContracts.all(),
      roomId: ({ roomIds }) => roomIds[0],
      who: customerOf,
      toRow(context, contract) {
        const entry = toContract(context, contract)
        return { ...entry, money: entry.price }
      },
    }),
  ),
  answer(
    searchRecords.ownerContract,
    search<OwnerContract>({
      marks: ['mk_contract_owner'],
      rows: store => store.ownerContracts.all(),
      roomId: ({ homeIds }) => homeIds[0],
      who: customerOf,
      toRow(context, contract) {
        const entry = toOwnerContract(context, contract)
        return { ...entry, money: entry.price, fullAddress: addressOfOwnerContract(context.store, contract) }
      },
    }),
  ),
  answer(
    searchRecords.bill,
    search<Bill>({
      marks: ['mk_fin_bill'],
      rows: store => store.bills.all(),
      roomId: ({ roomIds }) => roomIds[0],
      who(store, bill) {
        const { payerName, payerPhone, enterpriseName } = payerOf(store, bill)
        return { name: enterpriseName ?? payerName, phone: payerPhone }
      },
      toRow(context, bill) {
        const entry = toBill(context, { bill, state: stateOf(context.store, bill) })
        const {
          payerName: name,
          payerPhone: phone,
          billStatus: status,
          billStatusName: statusName,
          totalMoney: money,
        } = entry
        return { ...entry, name, phone, status, statusName, money }
      },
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
