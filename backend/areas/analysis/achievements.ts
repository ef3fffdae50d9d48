/*
 * Works out what staff earned with work orders that ended in a month. `ordersOf` picks the orders
 * the reader may see, and all three endpoints start from it, so their counts and sums agree.
 * `earnedBy` adds up a fixed commission for each kind, and `toEarnedOrder` describes a single
 * order for the detailed list.
 */
import {
  getPersonalAchievement,
  listMonthAchievement,
  pageEarnedOrders,
  type AchievementQuery,
  type Earned,
  type EarnedOrder,
} from '@/areas/analysis/api/rankings'
import { sumOf } from '@/areas/bills/rules/amounts'
import { orderKinds, OrderStatus, type OrderKind } from '@/areas/workOrders/codes'
import { kinds, moduleMarkOf } from '@/areas/workOrders/rules/kinds'
import type { Fen } from '@/core/money'
import { maskNumber } from '@/core/text'
import { holds, withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { entriesBelow } from '../../core/dictionaries'
import { page } from '../../queries'
import { colleagues } from '../accounts/departments'
import { roles } from '../accounts/roles'
import { staffOf } from '../houses/staff'
import type { WorkOrder } from '../workOrders/model'
import { addressOfOrder } from '../workOrders/state'
import { within } from './scope'
import { isIn, monthAsked } from './spans'

/** What the sample companies pay for an order that has ended. */
const commissions: Record<OrderKind, Fen> = {
  repair: 3000,
  clean: 2000,
  distribution: 1500,
  universal: 1000,
  complaint: 0,
}

/**
 * Whoever finished the order earns it, even if it was dispatched to somebody else. With neither
 * known the result is empty and matches no worker.
 */
const workerOf = ({ completion, dispatch }: WorkOrder) => completion?.finisherId || dispatch?.handler || ''

/** The orders that ended in the month. Who isn't in charge of the whole company sees only what they earned themselves. */
function ordersOf({ store, me }: Context, { beginTime, maintainerId, deptId }: AchievementQuery): WorkOrder[] {
  const { tenantId, empId, roleId } = me.employee
  const month = monthAsked(beginTime)
  const isWithin = within(store, { deptId, empId: maintainerId })
  // Without `seesAll` the list holds at most the reader. Asking for a colleague then leaves
  // nobody, and the answer is empty rather than an error.
  const workers = colleagues(store, tenantId)
    .filter(one => isWithin(one.deptId, one.empId) && (roles[roleId].seesAll || one.empId === empId))
    .map(one => one.empId)
  // Kinds with a commission of 0 drop out here, so complaints count neither in the quantity nor in
  // the sum. `closedAt` is read only after the status has been found to be done.
  return store.workOrders
    .by('tenant', tenantId)
    .filter(order => order.status === OrderStatus.done && !order.isDeleted && commissions[order.kind])
    .filter(order => isIn(month, order.closedAt!) && workers.includes(workerOf(order)))
}

/**
 * Two repairs and one cleaning give a quantity of 3 and a commission of 8000 fen.
 */
const earnedBy = (orders: readonly WorkOrder[]): Earned => ({
  totalOrderQuantity: orders.length,
  totalCommission: sumOf(orders, ({ kind }) => commissions[kind]),
})

/**
 * The phone is masked if its kind has a mark for it that the reader doesn't hold. Kinds with types
 * take their name from the dictionary; the others join the names of their goods.
 */
function toEarnedOrder(context: Context, order: WorkOrder): EarnedOrder {
  const { id, kind, sourceType, applyName, applyPhone } = order
  const { title, types, phoneMark } = kinds[kind]
  return {
    ...{ id, sourceType, applyName },
    applyPhone: !phoneMark || holds(context, phoneMark) ? applyPhone : maskNumber(applyPhone),
    afterrentType: kind,
    afterrentTypeName: title,
    typeName: types
      ? entriesBelow(types.pid).find(entry => entry.id === order[types.field])?.name
      : order.goods.map(({ goodsSubName }) => goodsSubName).join('、'),
    commissionPrice: commissions[kind],
    practicalTime: order.closedAt!,
    fullAddress: addressOfOrder(context.store, order),
  }
}

export const achievementHandlers = withRight(orderKinds.map(moduleMarkOf), [
  answer(listMonthAchievement, (query, context) => {
    const orders = ordersOf(context, query)
    // The set names each worker once, so only those with at least one paid order appear.
    const dataContent = [...new Set(orders.map(workerOf))].map(employeeId => ({
      employeeId,
      employee: staffOf(context.store, employeeId).name,
    }))
    return { dataContent, ...earnedBy(orders) }
  }),

  answer(getPersonalAchievement, ({ beginTime }, context) =>
    earnedBy(ordersOf(context, { beginTime, maintainerId: context.me.employee.empId })),
  ),

  answer(pageEarnedOrders, ({ employeeId, beginTime, ...query }, context) => {
    // `ordersOf` returns a fresh array, so sorting it in place below doesn't disturb the table.
    // The latest closed comes first, and only the page that is sent gets described.
    const orders = ordersOf(context, { beginTime, maintainerId: employeeId })
    const found = page(
      orders.sort((one, other) => other.closedAt! - one.closedAt!),
      query,
    )
    return { ...found, records: found.records.map(order => toEarnedOrder(context, order)) }
  }),
])
