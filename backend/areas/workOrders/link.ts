/*
 * Ties an order that has only a typed address to a house, through one handler per listed kind,
 * each with a right of its own.
 */
import { relateHouse } from '@/areas/houses/api/links'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord } from '../../context'
import { findRoom } from '../houses/rooms'

export const orderLinkHandlers = (['repair', 'clean', 'complaint', 'distribution', 'universal'] as const).map(kind =>
  answer(relateHouse[kind], ({ id, houseId }, context) => {
    const { workOrders } = context.store
    requireRight(context, `mk_workorder_${kind}_glfy`)
    const order = ownRecord(context, workOrders.get(id), '工单不存在')
    if (order.kind !== kind) fail('工单不存在', 404)
    // The tie is made once; a room already set is not replaced.
    if (order.roomId) fail('工单已关联房源')
    workOrders.change(order, { roomId: findRoom(context, houseId).id })
  }),
)
