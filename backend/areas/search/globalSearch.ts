import type { Mark } from '@/core/marks'
import { roomStatuses } from '../../../src/areas/houses/codes'
import type { SearchQuery, SearchRow } from '../../../src/areas/search/api'
import type { Context, Handler, Handlers } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { pageOf } from '../houses/boards'
import { toRow } from '../houses/cells'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { addressOf, anyRoom, lettableRooms, visibleTo } from '../houses/rooms'
import { toBill } from '../bills/billLists'
import { stateOf } from '../bills/bills'
import { customerOf } from '../people/customers'
import { toBooking, toContract, toOwnerContract } from '../business/houseContracts'
import type {
  Application,
  ApplicationKind,
  Bill,
  OwnerContract,
  Reservation,
  TenantContract,
  WorkOrder,
  WorkOrderKind,
} from '../business/model'
import { toApplication, toWorkOrder } from '../business/requests'

interface Rec {
  id: string
  tenantId: string
}

interface Kind<Row extends Rec> {
  /** Whoever holds none of them finds nothing. */
  marks: Mark[]
  rows: (store: Store) => Row[]
  roomId: (row: Row) => string | undefined
  who: (store: Store, row: Row) => { name: string; phone: string }
  toRow: (context: Context, row: Row) => SearchRow
}

const addressById = (store: Store, id: string | undefined) => {
  const room = anyRoom(store, id)
  return room ? addressOf(store, room) : ''
}

/** Looks at the address, the name and the phone, or at the one of them that the query names; newest first. */
const search =
  <Row extends Rec>({ marks, rows, roomId, who, toRow: toEntry }: Kind<Row>): Handler =>
  (query: SearchQuery, context) => {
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
const searchHouses: Handler = (query: SearchQuery, context) => {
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

const orders = (kind: WorkOrderKind, mark: Mark) =>
  search<WorkOrder>({
    marks: [mark],
    rows: store => store.business.workOrders.all().filter(order => order.kind === kind),
    roomId: byRoom,
    who: (_store, { applyName, applyPhone }) => ({ name: applyName, phone: applyPhone }),
    toRow(context, order) {
      const { applyName, applyPhone, ...entry } = toWorkOrder(context, order)
      return { ...entry, name: applyName, phone: applyPhone, fullAddress: addressById(context.store, order.roomId) }
    },
  })

const applications = (kind: ApplicationKind, mark: Mark) =>
  search<Application>({
    marks: [mark],
    rows: store => store.business.applications.all().filter(application => application.kind === kind),
    roomId: byRoom,
    who: (store, { contractId }) => customerOf(store, store.business.contracts.get(contractId)!),
    toRow: (context, application) => ({
      ...toApplication(context, application),
      fullAddress: addressById(context.store, application.roomId),
    }),
  })

export const globalSearchHandlers: Handlers = {
  '/app2b/golbal_search/list_house': searchHouses,
  '/app2b/golbal_search/list_house_book': search<Reservation>({
    marks: ['mk_house_book'],
    rows: store => store.business.reservations.all(),
    roomId: byRoom,
    who: customerOf,
    toRow(context, reservation) {
      const entry = toBooking(context, reservation)
      return { ...entry, status: entry.bookStatus, statusName: entry.bookStatusName, beginTime: entry.signDate }
    },
  }),
  '/app2b/golbal_search/list_renter_contract': search<TenantContract>({
    marks: ['mk_contract_renter'],
    rows: store => store.business.contracts.all(),
    roomId: ({ roomIds }) => roomIds[0],
    who: customerOf,
    toRow(context, contract) {
      const entry = toContract(context, contract)
      return { ...entry, money: entry.price }
    },
  }),
  '/app2b/golbal_search/list_owner_contract': search<OwnerContract>({
    marks: ['mk_contract_owner'],
    rows: store => store.business.ownerContracts.all(),
    roomId: ({ homeId }) => homeId,
    who: customerOf,
    toRow(context, contract) {
      const entry = toOwnerContract(context, contract)
      return { ...entry, money: entry.price, fullAddress: addressById(context.store, contract.homeId) }
    },
  }),
  '/app2b/golbal_search/list_bill': search<Bill>({
    marks: ['mk_fin_bill'],
    rows: store => store.business.bills.all(),
    roomId: ({ roomIds }) => roomIds[0],
    who: customerOf,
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
  '/app2b/golbal_search/list_repair': orders('repair', 'mk_workorder_repair_ck'),
  '/app2b/golbal_search/list_clean': orders('clean', 'mk_workorder_clean_ck'),
  '/app2b/golbal_search/list_distribution': orders('distribution', 'mk_workorder_distribution_ck'),
  '/app2b/golbal_search/list_complaint': orders('complaint', 'mk_workorder_complaint'),
  '/app2b/golbal_search/list_universal': orders('universal', 'mk_workorder_universal'),
  '/app2b/golbal_search/list_room_change_apply': applications('change', 'mk_room_change_apply'),
  '/app2b/golbal_search/list_room_quit_apply': applications('quit', 'mk_room_quit_apply'),
  '/app2b/golbal_search/list_room_extend_apply': applications('extend', 'mk_room_extend_apply'),
}
