import type { Area } from '../../area'
import { Table } from '../../table'
import { orderListHandlers } from './lists'
import type { WorkOrder } from './model'
import { seedWorkOrders } from './seed'
import { orderLinkHandlers } from './link'

declare module '../../store' {
  interface Records {
    workOrders: Table<WorkOrder, 'room'>
  }
}

export const workOrders: Area = {
  records: () => ({ workOrders: new Table({ room: order => order.roomId }) }),
  seed: seedWorkOrders,
  seedAfter: ['houses'],
  handlers: [orderLinkHandlers, orderListHandlers],
}
