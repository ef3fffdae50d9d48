import type { CodeOf, StateLooks } from '@/core/codes'

export const OrderStatus = { waiting: 1, underWay: 2, toAccept: 3, done: 4, void: 5 } as const
export type OrderStatus = CodeOf<typeof OrderStatus>

export const orderStates: StateLooks<OrderStatus> = {
  [OrderStatus.waiting]: { text: '待处理', tone: 'overdue' },
  [OrderStatus.underWay]: { text: '处理中', tone: 'let' },
  [OrderStatus.toAccept]: { text: '待验收', tone: 'due' },
  [OrderStatus.done]: { text: '已完结', tone: 'info' },
  [OrderStatus.void]: { text: '作废', tone: 'off' },
}
