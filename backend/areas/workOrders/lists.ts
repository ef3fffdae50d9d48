/*
 * Serves the lists, counts and single views of work orders, with one set of handlers per kind. A
 * query runs through `select`, which narrows the company's orders by kind, by what the person may
 * see and by the criteria, then sorts them. Lists and counts both go through it, so their figures
 * agree for the same filters. Single orders come from `findOrder` instead, which makes its own
 * checks, and the rows of one house come from the room index.
 */
import { orderApi, type OrderCounts, type OrderCriteria } from '@/areas/workOrders/api/orders'
import { orderKinds, OrderStatus, StaffScope, type OrderKind } from '@/areas/workOrders/codes'
import { kinds, moduleMarkOf } from '@/areas/workOrders/rules/kinds'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { addressOf, anyRoom, fullNameOf, scopeOf } from '../houses/rooms'
import { settlementOf } from './fees'
import type { WorkOrder } from './model'
import { addressOfOrder, appraiseResultOf, findOrder, seenBy } from './state'
import { finisherOf, toOrderView, toWorkOrder } from './views'

/**
 * Null, undefined and the empty string count as not set; 0 counts as set.
 */
const isSet = (criterion: unknown) => (criterion ?? '') !== ''

/** What an order is looked for by, in the order of the search box's kinds from 1 on. */
function textsOf(store: Store, order: WorkOrder): (string | undefined)[] {
  const room = anyRoom(store, order.roomId)
  const project = store.houses.projects.get(room?.home.projectId)?.name
  const rooms = room && `${fullNameOf(room)} ${addressOf(store, room)}`
  // `mentions` picks from this list by position: kind 3 reads `texts[2]`, the room's number.
  // Moving or removing an entry changes what the later numbers search.
  return [
    order.applyName,
    order.applyPhone,
    room?.number,
    addressOfOrder(store, order),
    project,
    room?.home.doorplate,
    rooms,
  ]
}

/**
 * Without a keyword every order passes. Kind 0, or none, searches all the texts; a number past the
 * end of the list finds nothing, as do texts that the order lacks.
 */
function mentions(store: Store, order: WorkOrder, { fuzzyKeyword = '', fuzzyQueryType }: OrderCriteria): boolean {
  if (!fuzzyKeyword) return true
  const texts = textsOf(store, order)
  const field = Number(fuzzyQueryType ?? 0)
  return (field ? [texts[field - 1]] : texts).some(text => text?.includes(fuzzyKeyword))
}

/**
 * The keys are the names that `query.sort` may carry, so renaming one switches off that sorting.
 */
const times = {
  createTime: (order: WorkOrder) => order.createTime,
  completeDate: (order: WorkOrder) => order.completion?.completeDate,
  acceptDate: (order: WorkOrder) => order.acceptance?.time,
  practicalTime: (order: WorkOrder) => order.closedAt,
}

function matches(store: Store, order: WorkOrder, query: OrderCriteria): boolean {
  const { types, job } = kinds[order.kind]
  // Tests a person and a department together; the department wanted covers those below it. The
  // person's own department is compared unless `own` is given.
  const isOf = (empId: string | undefined, wanted?: string, deptId?: string, own?: string) =>
    is(wanted, empId) && isAmong(departmentsBelow(store, deptId), own ?? departmentOfEmployee(store, empId))
  // Takes the last approval that hasn't been set aside and has one of these scenes; without one
  // the status is undefined.
  const auditOf = (...scenes: unknown[]) =>
    store.approvals.by('record', order.id).findLast(({ scene, isSetAside }) => !isSetAside && scenes.includes(scene))
      ?.status
  const scope = Number(query.searchDeptEmpType || StaffScope.maintainer)
  // Only the maintainer's scope leaves this undefined, and the check below relies on that to use
  // the maintainer and the order's own department. An order not yet dispatched gives an empty
  // string, so a search by handler doesn't slip over to its maintainer.
  const staffId = { [StaffScope.handler]: order.dispatch?.handler ?? '', [StaffScope.creator]: order.createrId }[scope]
  // Compares whole hours: "14:30" and "14" both give 14. A missing hour gives NaN, which fails
  // either comparison, so such orders drop out once an hour is asked for.
  const hour = (value: unknown) => parseInt(String(value))

  return (
    is(query.id, () => order.id) &&
    isAmong(query.bizSceneIdList, order.bizSceneId) &&
    is(query.status, () => order.status) &&
    is(query.sourceType, () => order.sourceType) &&
    is(query.channelSourceId, () => order.channelSourceId) &&
    (!types || is(query[types.field], () => order[types.field])) &&
    is(query.promotAuditStatus, () => auditOf(job?.scene)) &&
    // Deliveries have one filter for both approvals.
    is(query.auditStatus, () => auditOf(job?.acceptanceScene, order.kind === 'distribution' && job?.scene)) &&
    is(query.isAppraisal, () => flag(order.appraisal)) &&
    is(query.appraiseResult, () => appraiseResultOf(order)) &&
    is(query.isLiable, () => order.acceptance?.acceptingIsLiable ?? order.completion?.completeIsLiable) &&
    is(query.settlementStatus, () => settlementOf(store, order)) &&
    isOf(
      staffId ?? order.maintainerId,
      query.searchEmpId,
      query.searchDeptId,
      staffId === undefined ? order.deptId : undefined,
    ) &&
    isOf(order.completion?.finisherId, query.finisherId, query.finisherDeptId) &&
    isOf(order.acceptance?.empId, query.acceptUserId, query.acceptDeptId) &&
    isWithinDays(order.dueDay, query.visitDateStart, query.visitDateEnd) &&
    isWithinDays(order.dueDay, query.expectCompleteDateStart, query.expectCompleteDateEnd) &&
    isWithinDays(order.createTime, query.submitTimeStart, query.submitTimeEnd) &&
    isWithinDays(times.completeDate(order), query.completeDateStart, query.completeDateEnd) &&
    isWithinDays(times.acceptDate(order), query.acceptDateStart, query.acceptDateEnd) &&
    isWithinDays(order.closedAt, query.practicalTimeStart, query.practicalTimeEnd) &&
    (!isSet(query.visitBeginTime) || hour(order.visitBeginTime) >= hour(query.visitBeginTime)) &&
    (!isSet(query.visitEndTime) || hour(order.visitEndTime) <= hour(query.visitEndTime)) &&
    (!query.goodsSubIdList?.length || order.goods.some(line => query.goodsSubIdList!.includes(line.goodsSubId!))) &&
    mentions(store, order, query)
  )
}

function select(context: Context, kind: OrderKind, query: OrderCriteria): WorkOrder[] {
  const { store, me } = context
  const found = newestFirst(store.workOrders.by('tenant', me.enterprise.tenantId))
    .filter(order => order.kind === kind)
    .filter(seenBy(context))
    .filter(order => matches(store, order, query))
  // An unknown or missing sort name leaves the orders newest first.
  const timeOf = Object.entries(times).find(([name]) => name === query.sort)?.[1]
  if (!timeOf) return found
  // Those that haven't come that far stand last, either way.
  const rank = (order: WorkOrder) =>
    (timeOf(order) ?? NaN) * (query.order === 'asc' ? 1 : -1) || Number.MAX_SAFE_INTEGER
  // Descending order negates the times, so 200 comes before 100 as -200 < -100. A missing time
  // makes NaN, which is falsy and becomes the largest safe integer in both directions. Equal ranks
  // stay newest first, as the sort is stable; `found` is a fresh array from `filter`, so the
  // store's order is untouched.
  return found.sort((one, other) => rank(one) - rank(other))
}

function count(orders: WorkOrder[]): OrderCounts {
  const of = (status: OrderStatus) => orders.filter(order => order.status === status).length
  return {
    total: orders.length,
    pending: of(OrderStatus.waiting),
    processing: of(OrderStatus.underWay),
    acceptance: of(OrderStatus.toAccept),
    completed: of(OrderStatus.done),
    cancel: of(OrderStatus.void),
  }
}

function handlersOf(kind: OrderKind) {
  const api = orderApi[kind]
  const lists = withRight(
    [moduleMarkOf(kind), `mk_workorder_${kind}_ck`],
    [
      answer(api.list, (query, context) => {
        // Pages first, so that the costly full views are built for the rows of one page only.
        const found = page(select(context, kind, query), query)
        return { ...found, records: found.records.map(order => toOrderView(context, order)) }
      }),
      answer(api.counts, ({ deptId, maintainerId, goodsIdList, ...query }, context) => {
        // The counts request has other names for these filters; they are turned into those that
        // `matches` reads.
        const people = { searchDeptId: deptId, searchEmpId: maintainerId }
        return count(select(context, kind, { ...query, ...people, goodsSubIdList: goodsIdList }))
      }),
    ],
  )
  // Stands outside `withRight` because `findOrder` lets people who take part in the order's
  // approval through before it asks for a right.
  const view = answer(api.view, ({ id }, context) => toOrderView(context, findOrder(context, kind, id)))
  if (kind === 'complaint') return [...lists, view]

  const { get, auditView, listForHouse } = orderApi[kind]
  return [
    ...lists,
    view,
    answer(get, ({ id }, context) => finisherOf(context, findOrder(context, kind, id))),
    answer(auditView, ({ id }, context) => toOrderView(context, findOrder(context, kind, id, true))),
    ...withRight(`mk_workorder_${kind}_ck`, [
      answer(listForHouse, (query, context) => {
        const found = scopeOf(context, query).flatMap(id => context.store.workOrders.by('room', id))
        // The orders arrive room by room, so they are sorted again across all rooms before paging.
        const rows = newestFirst(found.filter(order => order.kind === kind))
        return page(
          rows.map(order => toWorkOrder(context, order)),
          query,
        )
      }),
    ]),
  ]
}

export const orderListHandlers = orderKinds.flatMap(handlersOf)
