import type {
  Acceptance,
  Appraisal,
  Completion,
  Dispatch,
  ExpenseItem,
  OrderRequest,
  RequestedGoods,
} from '@/areas/workOrders/api/records'
import type { OrderKind, OrderStatus, StepType } from '@/areas/workOrders/codes'
import type { Charge } from '../bills/model'
import type { requestFields } from '@/areas/workOrders/rules/entry'

export interface Fee {
  item: ExpenseItem
  /** The bearer's first; an advance adds what is owed to the supplier. */
  charges: Charge[]
}

export interface WorkOrder extends Pick<OrderRequest, (typeof requestFields)[number]> {
  id: string
  tenantId: string
  kind: OrderKind
  /** Empty until an order with a typed address is tied to a house. */
  roomId: string
  status: OrderStatus
  createTime: number
  createrId: string
  /** The day of the visit, or that by which a delivery is wanted. */
  dueDay?: number
  fileIds: string[]
  goods: RequestedGoods[]
  fees: Fee[]
  /** What bought goods have cost, once the delivery is closed. */
  goodsFees?: Fee[]
  dispatch?: Dispatch
  completion?: Omit<Completion, 'id' | 'expenseBillFormList'>
  acceptance?: Pick<Acceptance, Extract<keyof Acceptance, `accepting${string}`>> & { empId: string; time: number }
  appraisal?: Appraisal & { time: number }
  closedAt?: number
  urgedAt?: number
  cancelReason?: string
  isDeleted?: boolean
}

declare module '../followUps/actions' {
  interface FollowUpExtras {
    step: { type: StepType; currentHandlerName?: string; star?: number; result?: string; resultType?: number }
  }
}
