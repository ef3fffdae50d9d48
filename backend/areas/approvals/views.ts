import {
  auditInstanceAppView,
  getAuditInstanceView,
  listActionNode,
  listBizAuditInstance,
  listThirdAuditHistory,
  type ApprovalCommentView,
  type AuditInstance,
  type AuditInstanceView,
  type AuditNode,
  type Decision,
  type Handover,
  type InstanceQuery,
  type ThirdAuditHistoryRow,
} from '@/areas/approvals/api'
import { NodeType, OutsideStep } from '@/areas/approvals/codes'
import { answer, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { staffOf } from '../houses/staff'
import type { ApprovalInstance, ApprovalNode, Comment, TaskHandover, Verdict } from './model'
import { sceneOf } from './scenes'
import { approvalOf, awaitedIds, findInstance, namesOf, relationOf } from './state'

const personOf = (store: Store, id: string) => ({ id, name: staffOf(store, id).name })

const toDecision = (store: Store, { empId, result, time, reason, fileIds }: Verdict): Decision => ({
  personName: staffOf(store, empId).name,
  auditResult: result,
  occurTime: time,
  auditReason: reason,
  annexList: filesByIds(store, fileIds),
})

const toHandover = (store: Store, { fromId, toId, byId, time, remark }: TaskHandover): Handover => ({
  transferOutOperator: personOf(store, fromId),
  transferInOperator: personOf(store, toId),
  operator: personOf(store, byId),
  occurTime: time,
  remark,
})

/** A withdrawn comment no longer tells what it said. */
const toComment = (store: Store, { id, empId, createTime, withdrawnAt, ...said }: Comment): ApprovalCommentView => ({
  id,
  createrId: empId,
  createName: staffOf(store, empId).name,
  createTime,
  isRevoke: flag(withdrawnAt),
  revokeTime: withdrawnAt,
  content: withdrawnAt ? '' : said.content,
  relationPeopleList: withdrawnAt ? [] : said.mentionedIds.map(mentioned => personOf(store, mentioned)),
  fileDTOList: withdrawnAt ? [] : filesByIds(store, said.fileIds),
})

function toNode(store: Store, instance: ApprovalInstance, node: ApprovalNode): AuditNode {
  const { id, type, added, sentBackBy, withdrawnAt } = node
  const decisions = node.verdicts.map(verdict => toDecision(store, verdict))
  const handovers = (byApprover: boolean) =>
    node.handovers.filter(({ byId, fromId }) => (byId === fromId) === byApprover).map(one => toHandover(store, one))
  return {
    id,
    type,
    isCompleted: flag(node.isCompleted),
    isEditable: flag(sceneOf(instance).isEditable),
    auditEmpIdNameList: node.approverIds.map(empId => personOf(store, empId)),
    ...(type === NodeType.everyOne
      ? { auditAllPassNode: { completedTaskList: decisions } }
      : decisions[0] && { auditOneOfPassNode: { completedTask: decisions[0] } }),
    revokeNode: withdrawnAt ? { occurTime: withdrawnAt } : undefined,
    addNode: added && { occurTime: added.time, remark: added.remark },
    rejectInfo: sentBackBy && {
      rejectOperatorName: staffOf(store, sentBackBy.empId).name,
      rejectTime: sentBackBy.time,
      rejectReason: sentBackBy.reason,
      rejectAnnexList: filesByIds(store, sentBackBy.fileIds),
    },
    commentsList: store.approvalComments
      .by('instance', instance.id)
      .filter(({ nodeId }) => nodeId === id)
      .map(comment => toComment(store, comment)),
    turnNodeList: handovers(true),
    transferNodeList: handovers(false),
  }
}

function nodesOf(store: Store, instance: ApprovalInstance): AuditNode[] {
  const submitNode = { submitter: staffOf(store, instance.submitterId).name, occurTime: instance.createTime }
  return [
    { type: NodeType.anyOne, isCompleted: 1, submitNode },
    ...instance.nodes.map(node => toNode(store, instance, node)),
  ]
}

export function toHead({ store, me }: Context, instance: ApprovalInstance): AuditInstanceView {
  const names = namesOf(store, awaitedIds(instance))
  return {
    title: instance.title,
    contentPartList: instance.lines,
    auditEmpNameList: names,
    auditProcess: names.length ? `等待${names.join('、')}审批` : undefined,
    bizStatus: instance.status,
    bizScene: instance.scene,
    auditRelationType: relationOf(instance, me.employee.empId),
    isReSubmit: flag(instance.isResubmitted),
  }
}

function toInstance(context: Context, instance: ApprovalInstance): AuditInstance {
  const { bizScene, bizStatus, auditRelationType, auditEmpNameList, isReSubmit } = toHead(context, instance)
  return {
    auditInstanceId: instance.id,
    bizScene,
    auditStatus: bizStatus,
    auditRelationType,
    auditEmpNameList,
    isReSubmit,
    ...sceneOf(instance).contracts?.(instance),
    nodeList: nodesOf(context.store, instance),
  }
}

/** Looking at a copy marks it as read. */
function lookAt(context: Context, { auditInstanceId, isCcInstanceView }: InstanceQuery): ApprovalInstance {
  const instance = findInstance(context, auditInstanceId)
  const copy = instance.copies.find(({ empId }) => empId === context.me.employee.empId)
  if (copy && isCcInstanceView) copy.isViewed = true
  return instance
}

/** No outside platform is connected here, so an approval is told in its form. */
function asOutsideHistory(
  store: Store,
  { submitterId, createTime, nodes, endTime }: ApprovalInstance,
): ThirdAuditHistoryRow[] {
  return [
    { auditType: OutsideStep.applied, operatorName: staffOf(store, submitterId).name, operationTime: createTime },
    ...nodes
      .flatMap(node => node.verdicts)
      .map(({ empId, result, time, reason }) => ({
        auditType: OutsideStep.decided,
        auditResult: result,
        operatorName: staffOf(store, empId).name,
        operationTime: time,
        auditReason: reason,
      })),
    ...(endTime ? [{ auditType: OutsideStep.ended, operatorName: '', operationTime: endTime }] : []),
  ]
}

export const viewHandlers = [
  answer(auditInstanceAppView, (query, context) => toHead(context, lookAt(context, query))),
  answer(getAuditInstanceView, (query, context) => toInstance(context, lookAt(context, query))),
  answer(listActionNode, (query, context) => nodesOf(context.store, lookAt(context, query))),

  /** Current is the approval by which the record stands, also once it has ended. */
  answer(listBizAuditInstance, ({ id }, context) => {
    const { store, me } = context
    const current = approvalOf(store, id)
    const own = store.approvals.by('record', id).filter(({ tenantId }) => tenantId === me.enterprise.tenantId)
    const show = (instances: ApprovalInstance[]) => instances.map(instance => toInstance(context, instance))
    return {
      pendingAuditInstanceList: show(own.filter(instance => instance === current)),
      historyAuditInstanceList: show(own.filter(instance => instance !== current).reverse()),
    }
  }),
  answer(listThirdAuditHistory, ({ id }, context) => asOutsideHistory(context.store, findInstance(context, id))),
]
