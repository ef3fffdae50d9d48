import { AppraiseResult, OrderSource, OrderStatus, type OrderKind } from '@/areas/workOrders/codes'
import { acceptanceRule } from '@/areas/workOrders/rules/decisions'
import { configMarkOf, kinds } from '@/areas/workOrders/rules/kinds'
import { allowedOperations, markFor, type OperableOrder, type OwnOperation } from '@/areas/workOrders/rules/operations'
import type { VisitSlot } from '@/areas/workOrders/rules/visits'
import { requireRight } from '../../checks'
import { fail, ownRecord, type Context } from '../../context'
import { decided, fieldsOf } from '../../core/companySettings'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { departmentsBelow } from '../accounts/departments'
import { roles } from '../accounts/roles'
import { auditOf, refuseUnderApproval, takesPart } from '../approvals/state'
import { anyRoom, visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import type { WorkOrder } from './model'

// How an order stands, and who may see and change it. Nothing here changes anything.

export const addressOfOrder = (store: Store, order: WorkOrder) =>
  placeOf(store, order.roomId).fullAddress || order.fullAddress

/** The department whose settings count is the house's. */
export const settingsDeptOf = (store: Store, { roomId, deptId }: Pick<WorkOrder, 'roomId' | 'deptId'>) =>
  anyRoom(store, roomId)?.home.deptId ?? deptId

/** What tenants complain of is accepted; the company's own complaints just end. */
export const needsAcceptance = (store: Store, order: WorkOrder): boolean =>
  order.kind === 'complaint'
    ? order.sourceType === OrderSource.tenant
    : decided(store, acceptanceRule(order.kind), order.deptId).isOn

export function appraiseResultOf({ appraisal }: WorkOrder): number {
  if (!appraisal) return AppraiseResult.none
  return appraisal.appraiseIsSolve ? AppraiseResult.solved : AppraiseResult.unsolved
}

export function standingOf({ store, me }: Context, order: WorkOrder) {
  const audit = auditOf(store, me, order.id)
  return {
    ...audit,
    bizScene: audit.auditBizScene,
    status: order.status,
    houseId: order.roomId,
    appraiseDate: order.appraisal?.time,
    showAppraisalButton: flag(order.status === OrderStatus.toAccept || order.status === OrderStatus.done),
    ...(order.kind === 'complaint' && {
      isAcceptance: flag(needsAcceptance(store, order)),
      appraiseResult: appraiseResultOf(order),
    }),
  } satisfies OperableOrder
}

/** People see the orders of their houses and departments, and those that they have a part in. */
export function seenBy({ store, me }: Context): (order: WorkOrder) => boolean {
  const { empId, deptId, roleId } = me.employee
  const seesRoom = visibleTo(store, me)
  const departments = departmentsBelow(store, deptId)
  return order => {
    if (order.tenantId !== me.enterprise.tenantId) return false
    if (roles[roleId].seesAll || departments.includes(order.deptId ?? '')) return true
    const room = anyRoom(store, order.roomId)
    const people = [order.createrId, order.maintainerId, order.dispatch?.handler, order.completion?.finisherId]
    return people.includes(empId) || (!!room && seesRoom(room))
  }
}

const GONE = '工单不存在或已删除'

/** `forApproval`: also a deleted one, and for whoever takes part in its approval. */
export function findOrder(context: Context, kind: OrderKind, id: string | undefined, forApproval = false): WorkOrder {
  const order = ownRecord(context, context.store.workOrders.get(id), GONE)
  if (order.kind !== kind || (order.isDeleted && !forApproval)) fail(GONE, 404)
  if (takesPart(context, order.id)) return order
  requireRight(context, [`mk_workorder_${kind}`, `mk_workorder_${kind}_ck`])
  return seenBy(context)(order) ? order : fail('您无权查看该工单')
}

/** The order, once the person may do this with it now: by the rule that draws its buttons. */
export function findFor(context: Context, kind: OrderKind, id: string | undefined, operation: OwnOperation): WorkOrder {
  const order = findOrder(context, kind, id)
  if (allowedOperations(kind, standingOf(context, order), context.me.marks).includes(operation)) return order
  requireRight(context, markFor(kind, operation))
  refuseUnderApproval(context.store, order.id, '工单正在审批中，不可操作')
  return fail('工单当前状态不可进行此操作，请刷新后重试')
}

type Visit = Pick<WorkOrder, 'id' | 'tenantId' | 'kind' | 'roomId' | 'deptId' | 'dueDay' | 'visitBeginTime'>

/** A limit counts the visits of one department on one day. */
export function isSlotFull(store: Store, visit: Visit): boolean {
  const deptId = settingsDeptOf(store, visit)
  const { visitTimeNew } = fieldsOf(store, configMarkOf(visit.kind), deptId) as {
    visitTimeNew?: { list?: VisitSlot[] }
  }
  const beginsThen = (hour: unknown) => hour !== '' && Number(hour) === Number(visit.visitBeginTime)
  const slot = visitTimeNew?.list?.find(({ minValue }) => beginsThen(minValue))
  if (!visit.dueDay || !slot?.restriction || slot.upperLimit === undefined) return false
  const booked = store.workOrders
    .by('tenant', visit.tenantId)
    .filter(order => order.id !== visit.id && order.kind === visit.kind && order.status !== OrderStatus.void)
    .filter(order => order.dueDay === visit.dueDay && beginsThen(order.visitBeginTime))
    .filter(order => settingsDeptOf(store, order) === deptId)
  return booked.length >= slot.upperLimit
}

export const titleOf = ({ kind }: WorkOrder) => kinds[kind].title

/** Those of the sample staff who work for a supplier. */
export const suppliers: Record<string, { id: string; name: string; settlementType: number; settlementMethod: number }> =
  {
    e138011: { id: 'supplier-1', name: '杭州安居家政维修服务部', settlementType: 1, settlementMethod: 1 },
  }
