import {
  cleanlistForHouse,
  distributionlistForHouse,
  repairlistForHouse,
  universallistForHouse,
  type WorkOrderEntry,
  type WorkOrderQuery,
} from '@/areas/workOrders/api'
import { orderStates } from '@/areas/workOrders/codes'
import { answer, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { phoneFor } from '../people/phones'
import type { WorkOrder, WorkOrderKind } from './model'

export function toWorkOrder({ store, me }: Context, order: WorkOrder): WorkOrderEntry {
  const { id, kind, roomId, applyName, applyPhone, status, createTime, visitDate, visitTimePart } = order
  return {
    id,
    roomName: placeOf(store, roomId).roomName,
    applyName,
    applyPhone: phoneFor(me, kind, applyPhone),
    status,
    statusName: orderStates[status].text,
    createTime,
    ...(kind === 'distribution' ? { expectCompleteDate: visitDate } : { visitDate, visitTimePart }),
  }
}

const listOrders = (kind: WorkOrderKind) => (query: WorkOrderQuery, context: Context) => {
  const found = scopeOf(context, query)
    .flatMap(id => context.store.workOrders.by('room', id))
    .filter(order => order.kind === kind)
  return page(
    newestFirst(found).map(order => toWorkOrder(context, order)),
    query,
  )
}

export const orderListHandlers = [
  answer(repairlistForHouse, listOrders('repair')),
  answer(cleanlistForHouse, listOrders('clean')),
  answer(distributionlistForHouse, listOrders('distribution')),
  answer(universallistForHouse, listOrders('universal')),
]
