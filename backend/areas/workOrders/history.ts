/*
 * Writes the steps of an order into its follow-ups and sends messages about it. The two are
 * independent: `recordStep` tells nobody and `tell` records nothing, so an action that needs both
 * calls both. The step travels in the follow-up's extras, from where the handlers read it back and
 * label it through `stepNames`.
 */
import { StepType } from '@/areas/workOrders/codes'
import { kinds } from '@/areas/workOrders/rules/kinds'
import type { Store } from '../../store'
import { addFollowUp, type FollowUpExtras } from '../followUps/actions'
import { notify } from '../messages/messages'
import type { WorkOrder } from './model'
import { addressOfOrder, titleOf } from './state'

/**
 * The `Record` type demands an entry for each `StepType`, so a new step won't compile until it is
 * named here.
 */
export const stepNames: Record<StepType, string | undefined> = {
  [StepType.note]: undefined,
  [StepType.raised]: '创建工单',
  [StepType.dispatched]: '派单',
  [StepType.handedOn]: '改派',
  [StepType.dispatchedAgain]: '重新派单',
  [StepType.urged]: '催单',
  [StepType.completed]: '完成工单',
  [StepType.accepted]: '验收通过',
  [StepType.rejected]: '验收驳回',
  [StepType.appraised]: '评价',
  [StepType.cancelled]: '取消工单',
}

type Step = FollowUpExtras['step'] & { content?: string; fileIds?: string[] }

/** Every step stands in the order's follow-ups. */
export const recordStep = (
  store: Store,
  order: WorkOrder,
  empId: string,
  { content = '', fileIds = [], ...step }: Step,
) =>
  addFollowUp(store, {
    tenantId: order.tenantId,
    family: kinds[order.kind].followUps,
    bizId: order.id,
    empId,
    content,
    fileIds,
    extras: { step },
  })

interface News {
  /** Who did it; they aren't told. */
  by?: string
  /**
   * May hold gaps and repeats; `tell` sorts them out.
   */
  to: (string | undefined)[]
  title: string
  subType?: number
}

export function tell(
  store: Store,
  order: WorkOrder,
  { by, to, title, subType = kinds[order.kind].messageType }: News,
): void {
  // With `by` e1 and `to` e1, e2, undefined, e2, just e2 is told, and once.
  const empIds = [...new Set(to)].flatMap(empId => (empId && empId !== by ? empId : []))
  notify(store, empIds, {
    type: 'workorder',
    subType,
    title: titleOf(order) + title,
    content: [addressOfOrder(store, order), order.promotionDesc].filter(Boolean).join('：'),
    about: { id: order.id },
  })
}
