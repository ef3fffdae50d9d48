import type { Audit } from '@/areas/approvals/api'
import { AuditPlatform, AuditRelation, AuditStatus } from '@/areas/approvals/codes'
import { isFree } from '@/areas/approvals/rules/audit'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import type { Person } from '../accounts/model'
import { staffOf } from '../houses/staff'
import type { ApprovalInstance, ApprovalNode } from './model'

// How an approval stands, and with it its record. Nothing here changes anything.

export const findInstance = (context: Context, id: string): ApprovalInstance =>
  ownRecord(context, context.store.approvals.get(id), '审批不存在')

export const isRunning = ({ status }: ApprovalInstance) => status === AuditStatus.running
export const wasRefused = (instance: ApprovalInstance | undefined): instance is ApprovalInstance =>
  instance?.status === AuditStatus.rejected || instance?.status === AuditStatus.withdrawn

/** The node whose turn it is; none once the approval has ended. */
export const currentNode = ({ nodes }: ApprovalInstance): ApprovalNode | undefined =>
  nodes.find(node => !node.isCompleted)

/** Who has to decide now. */
export function awaitedIds(instance: ApprovalInstance): string[] {
  const node = currentNode(instance)
  return node?.approverIds.filter(id => !node.verdicts.some(({ empId }) => empId === id)) ?? []
}

export const namesOf = (store: Store, empIds: readonly string[]): string[] => empIds.map(id => staffOf(store, id).name)

export function relationOf(instance: ApprovalInstance, empId: string): AuditRelation {
  const approves = awaitedIds(instance).includes(empId)
  if (instance.submitterId === empId) return approves ? AuditRelation.both : AuditRelation.submitter
  return approves ? AuditRelation.approver : AuditRelation.none
}

/** The approval that a record waits for, or went through last. */
export const approvalOf = (store: Store, bizId: string): ApprovalInstance | undefined =>
  store.approvals.by('record', bizId).findLast(({ isSetAside }) => !isSetAside)

export const auditStatusOf = (store: Store, bizId: string): AuditStatus =>
  approvalOf(store, bizId)?.status ?? AuditStatus.none

/** It waits for no approval, and none was refused. */
export const isApproved = (store: Store, bizId: string): boolean => isFree({ auditStatus: auditStatusOf(store, bizId) })

/** The fields by which every record tells of its approval, seen by the person who asks. */
export function auditOf(store: Store, { employee }: Person, bizId: string): Audit {
  const instance = approvalOf(store, bizId)
  if (!instance) return { auditStatus: AuditStatus.none, auditRelationType: AuditRelation.none, auditEmpNameList: [] }
  return {
    auditStatus: instance.status,
    auditInstanceId: instance.id,
    auditBizScene: instance.scene,
    auditRelationType: relationOf(instance, employee.empId),
    auditEmpNameList: namesOf(store, awaitedIds(instance)),
    auditPlatform: AuditPlatform.own,
  }
}

export function refuseUnderApproval(store: Store, bizId: string, message = '正在审批中，不可操作'): void {
  if (auditStatusOf(store, bizId) === AuditStatus.running) fail(message)
}

/** Whoever submitted, decides, got a copy or was mentioned may see the record, whatever their rights. */
export function takesPart({ store, me }: Context, bizId: string): boolean {
  return store.approvals
    .by('record', bizId)
    .some(({ id, submitterId, nodes, copies }) =>
      [
        submitterId,
        ...nodes.flatMap(node => [...node.approverIds, ...node.handovers.map(({ fromId }) => fromId)]),
        ...copies.map(({ empId }) => empId),
        ...store.approvalComments.by('instance', id).flatMap(({ mentionedIds }) => mentionedIds),
      ].includes(me.employee.empId),
    )
}
