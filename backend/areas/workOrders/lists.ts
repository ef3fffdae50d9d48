import {
  cleanlistForHouse,
  distributionlistForHouse,
  repairlistForHouse,
  universallistForHouse,
  type WorkOrderEntry,
  type WorkOrderQuery,
} from '@/areas/workOrders/api'
import { orderStates } from '@/areas/workOrders/codes'
import { withRight } from '../../checks'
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
  ...withRight('mk_workorder_repair_ck', [answer(repairlistForHouse, listOrders('repair'))]),
  ...withRight('mk_workorder_clean_ck', [answer(cleanlistForHouse, listOrders('clean'))]),
  ...withRight('mk_workorder_distribution_ck', [answer(distributionlistForHouse, listOrders('distribution'))]),
  ...withRight('mk_workorder_universal_ck', [answer(universallistForHouse, listOrders('universal'))]),
]
