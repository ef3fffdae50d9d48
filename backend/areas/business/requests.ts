/*
 * Answers the paged lists of what tenants ask for: applications, work orders and appointments to
 * move in. The application and work order lists are built by two factories, which resolve the
 * rooms in the query's scope, gather their records through the `room` index, keep one kind, sort
 * and cut out a page. Only then is each record turned into the shape that the client expects, with
 * status names and addresses looked up and phone numbers passed through `phoneFor` for the current
 * user.
 */
import type { CheckInApply, HouseOrRoom, RoomApply, WorkOrderEntry } from '../../../src/areas/houses/api/records'
import type { Context, Handler, Handlers } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { addressOf, anyRoom, findRoom, scopeOf } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { newestFirst } from './houseContracts'
import type { Application, ApplicationKind, WorkOrder, WorkOrderKind } from './model'
import { phoneFor } from '../people/phones'

// What tenants ask for: applications and work orders.

type Paged<Query> = Query & { current: number; size: number }

const applicationStatusNames: Record<Application['status'], string> = {
  1: '待处理',
  2: '已通过',
  3: '已驳回',
  9: '无效',
}
const orderStatusNames: Record<WorkOrder['status'], string> = {
  1: '待处理',
  2: '处理中',
  3: '待验收',
  4: '已完结',
  5: '作废',
}

/**
 * A room that cannot be found gives an empty text, so one dangling id does not break the whole
 * list.
 */
const nameOfRoom = (store: Store, id: string) => anyRoom(store, id)?.name ?? ''
/**
 * Takes `undefined` as well, because an application to change rooms may come without a target
 * room.
 */
const addressById = (store: Store, id: string | undefined) => {
  const room = anyRoom(store, id)
  return room ? addressOf(store, room) : ''
}

/**
 * The applicant's name and phone come from the customer of the contract, so the contract has to be
 * in the store. For a change, `fullAddress` is that of the target room, while `roomName` stays
 * with the present one. An extension is given in years only when the months divide evenly: 24
 * becomes 2年, 18 stays 18个月.
 */
export function toApplication({ store, me }: Context, application: Application): RoomApply {
  const { id, kind, status, createTime, contractId, roomId, targetRoomId, time, months = 0 } = application
  const { name, phone } = customerOf(store, store.business.contracts.get(contractId)!)
  return {
    id,
    name,
    phone: phoneFor(me, 'tenant', phone),
    roomName: nameOfRoom(store, roomId),
    status,
    statusName: applicationStatusNames[status],
    createTime,
    contractId,
    fullAddress: kind === 'change' ? addressById(store, targetRoomId) : addressById(store, roomId),
    ...(kind === 'quit' && { quitTime: time }),
    ...(kind === 'sublet' && { subletTime: time }),
    ...(kind === 'extend' && { renewalPeriod: months % 12 ? `${months}个月` : `${months / 12}年` }),
  }
}

/**
 * A distribution order reports `visitDate` as the day of expected completion and drops the part of
 * the day; the other kinds send both fields as they are.
 */
export function toWorkOrder({ store, me }: Context, order: WorkOrder): WorkOrderEntry {
  const { id, kind, roomId, applyName, applyPhone, status, createTime, visitDate, visitTimePart } = order
  return {
    id,
    roomName: nameOfRoom(store, roomId),
    applyName,
    applyPhone: phoneFor(me, kind, applyPhone),
    status,
    statusName: orderStatusNames[status],
    createTime,
    ...(kind === 'distribution' ? { expectCompleteDate: visitDate } : { visitDate, visitTimePart }),
  }
}

const listApplications =
  (kind: ApplicationKind): Handler =>
  (query: Paged<HouseOrRoom>, context) => {
    const found = scopeOf(context, query)
      .flatMap(id => context.store.business.applications.by('room', id))
      .filter(application => application.kind === kind)
    // Sorting comes before paging. The records were gathered room by room, so a page cut first
    // would show the first rooms instead of the newest applications.
    return page(
      newestFirst(found).map(application => toApplication(context, application)),
      query,
    )
  }

const listOrders =
  (kind: WorkOrderKind): Handler =>
  (query: Paged<HouseOrRoom>, context) => {
    const found = scopeOf(context, query)
      .flatMap(id => context.store.business.workOrders.by('room', id))
      .filter(order => order.kind === kind)
    return page(
      newestFirst(found).map(order => toWorkOrder(context, order)),
      query,
    )
  }

export const requestHandlers: Handlers = {
  '/app2b/house/room_change_apply_list': listApplications('change'),
  '/app2b/house/room_quit_apply_list': listApplications('quit'),
  '/app2b/house/room_extend_apply_list': listApplications('extend'),
  '/app2b/room_sublet_apply/list': listApplications('sublet'),

  '/app2b/repair/list_for_house': listOrders('repair'),
  '/app2b/clean/list_for_house': listOrders('clean'),
  '/app2b/distribution/list_for_house': listOrders('distribution'),
  '/app2b/universal/list_for_house': listOrders('universal'),

  '/app2b/check_in_pre_apply/list': (query: Paged<{ houseId: string }>, context) => {
    const { store, me } = context
    // This list is about a single room, found by `houseId`, and not about a scope of rooms. Its
    // entries keep the order that the `room` index gives them.
    const { id: roomId } = findRoom(context, query.houseId)
    const toEntry = ({
      id,
      status,
      begin,
      end,
      customerId,
    }: ReturnType<typeof store.business.appointments.all>[number]): CheckInApply => {
      // An appointment has no contract behind it, so its own `customerId` is enough to find the
      // person.
      const { gender, name, phone } = customerOf(store, { customerId })
      return {
        id,
        status,
        gender,
        applyName: name,
        applyPhone: phoneFor(me, 'appointment', phone),
        beginTime: begin,
        endTime: end,
        fullAddress: addressById(store, roomId),
      }
    }
    return page(store.business.appointments.by('room', roomId).map(toEntry), query)
  },
}
