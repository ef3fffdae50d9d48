/*
 * Decides which operations an order offers, from its kind, its state and the marks held, and turns
 * them into menu items. allowedOperations first asks whether an approval is running, which shuts
 * out the order's own operations; otherwise ofComplaint or ofJob lists the offers for the status,
 * and those without a held mark drop out. The position in such a list becomes the position in the
 * menu, so the order within the arrays matters. orderOperations then adds names and icons.
 */
import {
  isApprover,
  isRefused,
  isSubmitter,
  isUnderApproval,
  type ApprovalOperation,
} from '@/areas/approvals/rules/audit'
import type { IconName } from '@/core/icons'
import type { HeldMarks, Mark } from '@/core/marks'
import type { OperationItem } from '@/core/menu'
import type { WorkOrder } from '../api/records'
import { AppraiseResult, DispatchType, OrderStatus, type JobKind, type OrderKind } from '../codes'
import { kinds } from './kinds'

export type OperableOrder = Pick<
  WorkOrder,
  | 'status'
  | 'houseId'
  | 'auditStatus'
  | 'auditRelationType'
  | 'bizScene'
  | 'appraiseDate'
  | 'showAppraisalButton'
  | 'appraiseResult'
  | 'isAcceptance'
>

/** Each with the last part of its mark. */
const own = {
  complete: { code: 'wc', name: '完成', icon: 'circle-check' },
  dispatch: { code: 'pd', name: '派单', icon: 'send' },
  handOn: { code: 'gp', name: '改派', icon: 'repeat' },
  urgeHandler: { code: 'cd', name: '催单', icon: 'bell-ring' },
  edit: { code: 'bjgd', name: '编辑', icon: 'pencil' },
  accept: { code: 'ysgd', name: '验收', icon: 'clipboard-check' },
  appraise: { code: 'pjgd', name: '评价', icon: 'star' },
  relate: { code: 'glfy', name: '关联房源', icon: 'link' },
  cancel: { code: 'qxgd', name: '取消工单', icon: 'ban' },
  delete: { code: 'scgd', name: '删除', icon: 'trash-2' },
} as const

export type OwnOperation = keyof typeof own
export type OrderOperation = OwnOperation | ApprovalOperation

/**
 * The Record type demands a look for each operation, so a new approval operation won't compile
 * until it has a name and an icon here.
 */
const looks: Record<OrderOperation, { name: string; icon: IconName }> = {
  ...own,
  passedOk: { name: '审批通过', icon: 'circle-check' },
  turnDown: { name: '审批驳回', icon: 'circle-x' },
  urge: { name: '催办', icon: 'bell-ring' },
  undo: { name: '撤销', icon: 'undo-2' },
}

export const markFor = (kind: OrderKind, operation: OwnOperation): Mark =>
  kind === 'complaint' && operation === 'edit'
    ? 'mk_workorder_complaint_bj'
    : `mk_workorder_${kind}_${own[operation].code}`

/**
 * `false` holds the place of an offer whose condition fails; allowedOperations filters it out
 * before it asks for marks.
 */
type Offer = OwnOperation | false

const appraisal = (order: OperableOrder): Offer => !order.appraiseDate && order.showAppraisalButton === 1 && 'appraise'
/**
 * An empty `houseId` counts as no house, just like a missing one.
 */
const relation = (order: OperableOrder): Offer => !order.houseId && 'relate'
const isUnsolved = (order: OperableOrder) => order.appraiseResult === AppraiseResult.unsolved

function ofComplaint(order: OperableOrder): Offer[] {
  const byStatus: Record<OrderStatus, Offer[]> = {
    [OrderStatus.waiting]: [!isUnsolved(order) && 'complete', 'dispatch', 'edit', 'cancel'],
    [OrderStatus.underWay]: ['complete', 'handOn', 'edit', 'cancel'],
    [OrderStatus.toAccept]: [order.isAcceptance === 1 && 'accept', appraisal(order), relation(order), 'cancel'],
    [OrderStatus.done]: [appraisal(order), 'delete', relation(order), 'cancel'],
    [OrderStatus.void]: ['delete'],
  }
  // Gives undefined at run time for a status outside the enum, whatever the type says;
  // allowedOperations checks for that.
  return byStatus[order.status]
}

function ofJob(kind: JobKind, order: OperableOrder): Offer[] {
  const relate = relation(order)
  const usual: Record<OrderStatus, Offer[]> = {
    [OrderStatus.waiting]: ['complete', 'dispatch', 'edit', 'cancel', relate],
    [OrderStatus.underWay]: ['complete', 'handOn', 'urgeHandler', 'edit', 'cancel', relate],
    [OrderStatus.toAccept]: ['accept', appraisal(order), 'cancel', relate],
    [OrderStatus.done]: [appraisal(order), 'delete', 'cancel', relate],
    [OrderStatus.void]: kind === 'clean' || kind === 'distribution' ? ['delete', relate] : [relate, 'delete'],
  }
  if (!isRefused(order)) return usual[order.status]
  // Work whose acceptance was refused is done again; an order that was refused itself must be mended first.
  const mayWork = order.bizScene === kinds[kind].job.acceptanceScene
  // Statuses left out here, such as underWay, fall back to the usual list below. 'delete' is
  // missing on purpose of the lists for done and void: allowedOperations adds it for the
  // submitter.
  const refused: Partial<typeof usual> = {
    [OrderStatus.waiting]: [mayWork && 'complete', mayWork && 'dispatch', 'cancel', 'edit', relate],
    [OrderStatus.done]: ['cancel', relate],
    [OrderStatus.void]: [relate],
  }
  return refused[order.status] ?? usual[order.status]
}

/** What may be done with an order now, the most important first. The back end holds to the same. */
export function allowedOperations(kind: OrderKind, order: OperableOrder, marks: HeldMarks): OrderOperation[] {
  if (isUnderApproval(order)) {
    const deciding: OrderOperation[] = isApprover(order) ? ['passedOk', 'turnDown'] : []
    return isSubmitter(order) ? [...deciding, 'urge', 'undo'] : deciding
  }
  const offers: Offer[] | undefined = kind === 'complaint' ? ofComplaint(order) : ofJob(kind, order)
  // Nothing is offered in a state that only a newer gateway knows.
  if (!offers) return []
  const held = offers.filter(offer => offer !== false).filter(offer => marks.has(markFor(kind, offer)))
  // Compares statuses by number, so the numbering of OrderStatus matters here. The 'delete' that
  // this adds needs no mark, since it is appended after the filter.
  const clearsOwn = isRefused(order) && isSubmitter(order) && order.status >= OrderStatus.done
  return clearsOwn ? [...held, 'delete'] : held
}

/** Editing sends the order back into the approval that refused it. */
export const isResubmission = (kind: OrderKind, order: OperableOrder): boolean =>
  isRefused(order) &&
  isSubmitter(order) &&
  order.status === OrderStatus.waiting &&
  order.bizScene === kinds[kind].job?.scene

/**
 * The status is asked first: an unsolved order that is under way is handed on, not dispatched
 * again.
 */
export function dispatchTypeOf(order: OperableOrder): DispatchType {
  if (order.status === OrderStatus.underWay) return DispatchType.handOn
  return isUnsolved(order) ? DispatchType.again : DispatchType.first
}

export function orderOperations(
  kind: OrderKind,
  order: OperableOrder,
  marks: HeldMarks,
): OperationItem<OrderOperation>[] {
  // A condition that fails leaves `false`, and `||` below then takes the usual name from `looks`.
  const names: Partial<Record<OrderOperation, string | false>> = {
    edit: isResubmission(kind, order) && '重新提交',
    dispatch: isUnsolved(order) && '重新派单',
  }
  return allowedOperations(kind, order, marks).map((type, sort) => ({
    type,
    sort,
    name: names[type] || looks[type].name,
    icon: looks[type].icon,
  }))
}
