import { openResubmission } from '@/areas/approvals/flows/resubmission'
import { lazy } from '@/components/common/lazy'
import { ask, confirm, openPopup } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { session } from '@/core/session'
import { orderApi } from '../api/orders'
import type { WorkOrder } from '../api/records'
import type { OrderKind } from '../codes'
import { routeOf } from '../rules/kinds'
import { dispatchTypeOf, isResubmission, type OwnOperation } from '../rules/operations'

const UrgeOrderPopup = lazy(() => import('../components/UrgeOrderPopup.vue'))

/** What an operation has done on the spot; nothing where it led to another screen, or was given up. */
type Effect = 'changed' | 'deleted' | undefined

async function cancel(kind: OrderKind, { id, expenseBillList }: WorkOrder): Promise<Effect> {
  const reason = await ask({
    title: '确定取消该工单吗？',
    tips: expenseBillList?.length ? '工单已产生费用，取消后请核对相关账单' : undefined,
    cancelText: '暂不取消',
    danger: '取消工单',
    recordId: id,
    input: { type: 'textarea', placeholder: '请输入取消原因', maxlength: 500 },
    submit: async reason => !!(await okReply(orderApi[kind].cancel({ id, reason }))),
  })
  if (reason === undefined) return
  toast('取消成功')
  return 'changed'
}

async function remove(kind: OrderKind, { id }: WorkOrder): Promise<Effect> {
  const submit = async () => !!(await okReply(orderApi[kind].remove({ id })))
  if (!(await confirm({ title: '确定删除该工单吗？', tips: '删除后将不可恢复', danger: '删除', submit }))) return
  toast('已删除')
  return 'deleted'
}

function edit(kind: OrderKind, order: WorkOrder) {
  const { id, deptId, auditInstanceId } = order
  if (!isResubmission(kind, order)) return open(routeOf(kind, 'add'), { id, deptId })
  return openResubmission(auditInstanceId, () =>
    open(routeOf(kind, 'add'), {
      id,
      deptId,
      ...(kind === 'distribution' ? { addType: 'again' } : { isResubmit: true }),
    }),
  )
}

/** Carries an operation out, for the list and the detail alike. It ends when the user is back. */
export async function operate(kind: OrderKind, order: WorkOrder, operation: OwnOperation): Promise<Effect> {
  const { id, deptId, fullAddress, isExpedited } = order
  const juceId = deptId || session.employee.value?.deptId
  const dispatch = () =>
    open(routeOf(kind, 'assignment'), { type: dispatchTypeOf(order), id, deptId }, { fullAddress, isExpedited })
  const screens = {
    dispatch,
    handOn: dispatch,
    edit: () => edit(kind, order),
    complete: () => open(routeOf(kind, 'completeClean'), { id, juceId }),
    accept: () => open(routeOf(kind, 'acceptance'), { id, juceId }),
    appraise: () => open(routeOf(kind, 'evaluationIng'), { id }),
    relate: () => open(routeOf(kind, 'associated'), { id, fullAddress }),
  }
  if (operation === 'cancel') return cancel(kind, order)
  if (operation === 'delete') return remove(kind, order)
  if (operation !== 'urgeHandler') return void (await screens[operation]())
  return kind !== 'complaint' && (await openPopup(UrgeOrderPopup, { kind, order })) ? 'changed' : undefined
}
