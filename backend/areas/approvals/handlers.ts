/*
 * Connects the app's approval operations to the functions that carry them out. Each handler takes
 * the acting employee from the session and looks up the instance with findInstance, except for
 * withdrawing a comment, which starts from the comment's own id. Single and batch decisions share
 * decide. Rules about whose turn it is mostly live in the called functions; the batch and the
 * resubmission add checks of their own here.
 */
import {
  addApprovalComment,
  addAuditNode,
  batchAudit,
  operationAudit,
  operationRevoke,
  setWorkFlowResubmitted,
  urgeHander,
  withdrawApprovalComment,
  type AuditDecision,
  type Done,
} from '@/areas/approvals/api'
import { AuditResult } from '@/areas/approvals/codes'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { addComment, withdrawComment } from './comments'
import { addApprovers, agree, reject, urge, withdraw } from './decisions'
import { awaitedIds, findInstance, wasRefused } from './state'

function decide(context: Context, id: string, decision: AuditDecision): Done {
  const { store, me } = context
  const { empId } = me.employee
  const instance = findInstance(context, id)
  const opinion = { empId, reason: decision.auditReason, fileIds: decision.annexIdList }
  // Whatever is not a pass is treated as a rejection, and then a reason is required.
  if (decision.auditResult === AuditResult.pass) agree(store, instance, opinion)
  else reject(store, instance, { ...opinion, nodeId: decision.nodeId, repeatsFlow: decision.isRepeatAuditFlow === 1 })
  // Asked after the decision, because the same person may also be awaited in the node that
  // follows.
  return { successFlag: 1, isStillTaskPerson: flag(awaitedIds(instance).includes(empId)) }
}

export const operationHandlers = [
  answer(operationAudit, (decision, context) => decide(context, decision.auditInstanceId, decision)),

  /** One that can't be decided refuses the whole batch. */
  answer(batchAudit, ({ auditInstanceIdList, ...decision }, context) => {
    if (!auditInstanceIdList?.length) fail('至少选择一条记录')
    // An id sent twice would otherwise be decided twice, and the second time the person may no
    // longer be awaited or may already stand in the next node.
    const ids = [...new Set(auditInstanceIdList)]
    // All instances are looked up and checked before the first decision, so one that is no longer
    // the caller's turn stops the batch while nothing has been changed.
    const notMine = ids
      .map(id => findInstance(context, id))
      .find(instance => !awaitedIds(instance).includes(context.me.employee.empId))
    if (notMine) fail(`${notMine.title}已不由您审批，请刷新后重试`)
    for (const id of ids) decide(context, id, { ...decision, nodeId: '' })
    return { successFlag: 1 }
  }),

  answer(operationRevoke, ({ auditInstanceId }, context) => {
    withdraw(context.store, findInstance(context, auditInstanceId), context.me.employee.empId)
    return { successFlag: 1 }
  }),
  answer(urgeHander, ({ auditInstanceId, isSmsNotify }, context) => {
    urge(context.store, findInstance(context, auditInstanceId), context.me.employee.empId, isSmsNotify === 1)
    return { successFlag: 1 }
  }),
  answer(addAuditNode, ({ auditInstanceId, remark = '', instanceNodeAdd, traceId }, context) =>
    addApprovers(context.store, findInstance(context, auditInstanceId), {
      empId: context.me.employee.empId,
      approverIds: instanceNodeAdd.auditOperatorIdList,
      isBefore: instanceNodeAdd.isBefore === 1,
      remark,
      traceId,
    }),
  ),
  answer(setWorkFlowResubmitted, ({ id }, context) => {
    const instance = findInstance(context, id)
    // Only the submitter may mark it, and only after a refusal.
    if (instance.submitterId !== context.me.employee.empId || !wasRefused(instance)) fail('该审批不可重新提交')
    instance.isResubmitted = true
  }),

  answer(addApprovalComment, ({ auditInstanceId, content = '', relationPeopleIdList, fileIds }, context) => {
    // The author comes from the session and not from the request, so nobody can comment in
    // another's name.
    const comment = { empId: context.me.employee.empId, content, mentionedIds: relationPeopleIdList, fileIds }
    addComment(context.store, findInstance(context, auditInstanceId), comment)
  }),
  answer(withdrawApprovalComment, ({ id }, { store, me }) =>
    withdrawComment(store, store.approvalComments.get(id) ?? fail('评论不存在'), me.employee.empId),
  ),
]
