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

export const orderKinds = ['repair', 'clean', 'complaint', 'distribution', 'universal'] as const
export type OrderKind = (typeof orderKinds)[number]
/** The kinds that are a job for somebody: they have fees, approvals and urging. A complaint has none of these. */
export type JobKind = Exclude<OrderKind, 'complaint'>

/** `sourceType`: for whom an order was raised. */
export const OrderSource = { tenant: 1, company: 2 } as const
export type OrderSource = CodeOf<typeof OrderSource>
export const orderSources = [
  { id: OrderSource.tenant, name: '租客' },
  { id: OrderSource.company, name: '公司' },
]

/** `belongType`: who asks, under a contract whose signer doesn't live there. */
export const Requester = { occupant: 1, signer: 2 } as const

/** The `type` of the dispatch screen. */
export const DispatchType = { first: 1, handOn: 2, again: 3 } as const
export type DispatchType = CodeOf<typeof DispatchType>

export const AcceptingResult = { rejected: 0, passed: 1 } as const

/** Of a complaint. */
export const AppraiseResult = { none: 0, solved: 1, unsolved: 2 } as const

/** `undertaker`: who bears a fee. */
export const Undertaker = { tenant: 1, owner: 2, company: 3, occupant: 4 } as const
export type Undertaker = CodeOf<typeof Undertaker>

/** `settlementStatus`: how the bills of an order stand. */
export const FeeSettlement = { settled: 1, open: 2 } as const

export const settlementMethods = [
  { id: 1, name: '单笔结算' },
  { id: 2, name: '统一结算' },
]
export const settlementParties = [
  { id: 1, name: '供应商' },
  { id: 2, name: '工人' },
]

/** The `type` of a follow-up record. */
export const StepType = {
  note: 0,
  dispatched: 1,
  handedOn: 2,
  completed: 3,
  accepted: 4,
  appraised: 5,
  dispatchedAgain: 6,
  raised: 7,
  cancelled: 8,
  urged: 9,
  rejected: 10,
} as const
export type StepType = CodeOf<typeof StepType>

/** `searchDeptEmpType`: whom the filter for department and employee means. */
export const StaffScope = { maintainer: 0, handler: 1, creator: 2 } as const

/** `userType`: who receives a delivery. */
export const ConsigneeType = { employee: 0, tenant: 1, other: 99 } as const
export const consigneeTypes = [
  { id: ConsigneeType.employee, name: '员工' },
  { id: ConsigneeType.tenant, name: '租客' },
  { id: ConsigneeType.other, name: '其他' },
]
export const genders = [
  { id: 0, name: '未知' },
  { id: 1, name: '男' },
  { id: 2, name: '女' },
]

/** `distributionChannel`: where delivered goods come from. */
export const GoodsChannel = { bought: '1', warehouse: '2' } as const
export type GoodsChannel = (typeof GoodsChannel)[keyof typeof GoodsChannel]

export const nameIn = (rows: readonly { id: unknown; name: string }[], id: unknown): string | undefined =>
  rows.find(row => row.id === id)?.name
