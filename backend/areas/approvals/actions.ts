import { approvalSceneList, AuditStatus, type AuditScene } from '@/areas/approvals/codes'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import type { ApprovalInstance, ApprovalNode, ApprovalRule, Step } from './model'
import { tell } from './notices'
import type { Scene } from './scenes'
import { approvalOf, awaitedIds, currentNode, isRunning, refuseUnderApproval, wasRefused } from './state'

// What the other areas do with approvals.

export type Submission<Data> = {
  by: Employee
  bizId: string
  /** Further records that stand under the same approval. */
  alsoAbout?: string[]
  /** What the approver reads first: "房源：…", "金额：…". */
  lines: string[]
} & (undefined extends Data ? { data?: Data } : { data: Data })

const ruleFor = (store: Store, { tenantId, roleId }: Employee, scene: AuditScene): ApprovalRule | undefined =>
  store.approvalRules
    .by('tenant', tenantId)
    .find(rule => rule.roleIds.includes(roleId) && (rule.scenes?.includes(scene) ?? true))

/** Whether the company wants this work of this employee approved. */
export const needsApproval = (store: Store, by: Employee, scene: { id: AuditScene }): boolean =>
  !!ruleFor(store, by, scene.id)

export function newNode(store: Store, { type, approverIds }: Step, stepIndex: number): ApprovalNode {
  const id = store.newId()
  return {
    id,
    originId: id,
    stepIndex,
    type,
    approverIds: [...approverIds],
    verdicts: [],
    handovers: [],
    isCompleted: false,
  }
}

export const tellApprovers = (store: Store, instance: ApprovalInstance) =>
  tell(store, instance, 'task', awaitedIds(instance), ['待审批', `${instance.title}，请及时审批`])

/**
 * Starts an approval where the company's rules ask for one, and otherwise lets the scene's `passed` happen at once.
 * Either way it takes the place of a refused one. `auditFlag` is 1 while the outcome waits.
 */
export function submitForApproval<Data>(
  store: Store,
  scene: Scene<Data>,
  submission: Submission<NoInfer<Data>>,
): { auditFlag: 0 | 1 } {
  const { by, bizId, alsoAbout = [], lines } = submission
  for (const id of [bizId, ...alsoAbout]) refuseUnderApproval(store, id, '已有进行中的审批，请等待审批结束')
  const request = { bizId, submitterId: by.empId, data: submission.data as Data }
  const refused = store.approvals
    .by('record', bizId)
    .findLast(earlier => earlier.scene === scene.id && wasRefused(earlier) && !earlier.isResubmitted)
  if (refused) Object.assign(refused, { isResubmitted: true, isSetAside: true })

  const rule = ruleFor(store, by, scene.id)
  if (!rule) {
    scene.passed?.(store, request)
    return { auditFlag: 0 }
  }
  const firstStep = refused?.submitterId === by.empId ? Math.min(refused.resumesAt, rule.steps.length - 1) : 0
  const instance = store.approvals.add({
    ...request,
    id: store.newId(),
    tenantId: by.tenantId,
    scene: scene.id,
    alsoAbout,
    title: `${by.name}提交的${approvalSceneList.find(({ id }) => id === scene.id)!.name}`,
    lines,
    status: AuditStatus.running,
    submitterDeptId: by.deptId,
    createTime: store.now(),
    nodes: rule.steps.map((step, index) => newNode(store, step, index)).slice(firstStep),
    copies: rule.copyToIds.filter(empId => empId !== by.empId).map(empId => ({ empId, isViewed: false })),
    isResubmitted: false,
    isSetAside: false,
    resumesAt: 0,
  })
  tellApprovers(store, instance)
  tell(
    store,
    instance,
    'copy',
    instance.copies.map(({ empId }) => empId),
    ['审批抄送', `${instance.title}已抄送给您`],
  )
  return { auditFlag: 1 }
}

/** Ends a running approval as withdrawn, and tells those who were to decide. */
export function endAsWithdrawn(store: Store, instance: ApprovalInstance): void {
  tell(store, instance, 'task', awaitedIds(instance), ['审批已撤销', `${instance.title}已撤销，无需处理`])
  Object.assign(currentNode(instance)!, { isCompleted: true, withdrawnAt: store.now() })
  end(store, instance, AuditStatus.withdrawn)
}

/** Nodes whose turn never came are no part of the history. */
export function end(store: Store, instance: ApprovalInstance, status: AuditStatus): void {
  const turns = instance.nodes.filter(node => node.isCompleted)
  // A node that was overtaken by added approvers may have comments already.
  for (const comment of store.approvalComments.by('instance', instance.id))
    if (!turns.some(({ id }) => id === comment.nodeId)) comment.nodeId = turns.at(-1)!.id
  instance.nodes = turns
  instance.status = status
  instance.endTime = store.now()
}

/** For a record that is voided or deleted while its approval runs. The scene's `refused` doesn't happen. */
export function cancelApproval(store: Store, bizId: string): void {
  const instance = approvalOf(store, bizId)
  if (instance && isRunning(instance)) endAsWithdrawn(store, instance)
}
