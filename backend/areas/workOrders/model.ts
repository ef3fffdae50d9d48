import type { OrderStatus } from '@/areas/workOrders/codes'

export type WorkOrderKind = 'repair' | 'clean' | 'distribution' | 'universal' | 'complaint'

export interface WorkOrder {
  id: string
  tenantId: string
  kind: WorkOrderKind
  /** Empty until an order with a typed address is tied to a house. */
  roomId: string
  applyName: string
  applyPhone: string
  content: string
  status: OrderStatus
  /** The employee who does the work, once it is dispatched. */
  handlerId?: string
  createTime: number
  visitDate: number
  visitTimePart: string
}
