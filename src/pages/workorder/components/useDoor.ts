import { useDoorOpening } from '@/areas/locks/flows/useDoorOpening'
import type { WorkOrder } from '@/areas/workOrders/api/records'
import { OrderStatus, type OrderKind } from '@/areas/workOrders/codes'

/** Those who repair and clean may open the door of a house in which work is still to do. */
export function useDoor(kind: OrderKind) {
  const door = kind === 'repair' || kind === 'clean' ? useDoorOpening(kind === 'clean' ? 'cleaning' : kind) : undefined
  return {
    isOffered: (order: WorkOrder) =>
      !!door?.isOffered.value && order.status < OrderStatus.done && !!(order.doorLockId || order.doorLockPid),
    open: (order: WorkOrder) => door?.open(order),
  }
}
