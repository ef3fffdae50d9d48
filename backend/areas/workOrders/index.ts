/*
 * Registers the order records, settings, handlers and sample data as one area of the backend. Its
 * seeding is listed after that of houses and goods, since sample orders are played in rooms that
 * must already exist.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { orderConfiguration } from './configuration'
import { orderHandlers } from './handlers'
import { orderListHandlers } from './lists'
import { orderLookupHandlers } from './lookups'
import type { WorkOrder } from './model'
import { seedPastOrders, seedWorkOrders } from './seed'

declare module '../../store' {
  interface Records {
    /** A deleted order is found by its id alone. */
    workOrders: Table<WorkOrder, 'room' | 'tenant'>
  }
}

export const workOrders: Area = {
  records: () => ({
    workOrders: new Table({
      // Once `isDeleted` is set, neither index gets a key for the order.
      room: order => (order.isDeleted ? undefined : order.roomId),
      tenant: order => (order.isDeleted ? undefined : order.tenantId),
    }),
  }),
  configuration: orderConfiguration,
  seed: seedWorkOrders,
  seedPast: seedPastOrders,
  seedAfter: ['houses', 'goods'],
  handlers: [orderHandlers, orderListHandlers, orderLookupHandlers],
}
