/*
 * Carries out the moves of approvers and submitters on an approval: agreeing, rejecting, adding
 * approvers, handing over, withdrawing and urging. Approvers' moves get their node from taskOf,
 * while submitters' moves pass requireSubmitter. A move changes the nodes in place, and the code
 * then asks awaitedIds or currentNode again to learn whose turn it has become. Notices therefore
 * come after the change. When an approval ends, the scene's own hook runs before the outcome is
 * told.
 */
import { AuditResult, AuditStatus, NodeType } from '@/areas/approvals/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { staffOf } from '../houses/staff'
import { end, endAsWithdrawn, newNode, tellApprovers } from './actions'
import type { ApprovalInstance, ApprovalNode, TaskHandover, Verdict } from './model'
import { linkInto } from './links'
import { tell } from './notices'
import { sceneOf } from './scenes'
import { awaitedIds, currentNode, isRunning } from './state'

// What approvers and submitters do with a running approval.

/** The node in which the employee has to decide now. */
function taskOf(instance: ApprovalInstance, empId: string): ApprovalNode {
  // The ended check stands first so that somebody who comes too late reads that it is over, not
  // that it isn't their turn.
  if (!isRunning(instance)) fail('该审批已结束')
  if (!awaitedIds(instance).includes(empId)) fail('您不是当前审批人，无法操作')
  return currentNode(instance)!
}

function requireSubmitter(instance: ApprovalInstance, empId: string): void {
  if (!isRunning(instance)) fail('该审批已结束')
  if (instance.submitterId !== empId) fail('只有发起人可以操作')
}

function requireColleagues(store: Store, { tenantId }: ApprovalInstance, empIds: string[]): void {
  // Locked colleagues don't count, so a single locked or unknown id refuses the whole list.
  const active = colleagues(store, tenantId).filter(({ isLocked }) => !isLocked)
  if (!empIds.every(id => active.some(({ empId }) => empId === id))) fail('所选人员不存在或已停用')
}

function refuse(store: Store, instance: ApprovalInstance, how: 'rejected' | 'withdrawn'): void {
  const scene = sceneOf(instance)
  // Both ways of refusal pass here, so a scene with forgetsRefusal is set aside after a withdrawal
  // as well as after a rejection.
  instance.isSetAside = !!scene.forgetsRefusal
  scene.refused?.(store, instance, how)
}

export interface Opinion {
  empId: string
  reason?: string
  fileIds?: string[]
}

function toVerdict(store: Store, result: AuditResult, { empId, reason = '', fileIds = [] }: Opinion): Verdict {
  return { empId, result, time: store.now(), reason, fileIds }
}

export function agree(store: Store, instance: ApprovalInstance, opinion: Opinion): void {
  const node = taskOf(instance, opinion.empId)
  // The verdict has to be in the node before awaitedIds is asked below, or the person who just
  // agreed would still be counted as awaited.
  node.verdicts.push(toVerdict(store, AuditResult.pass, opinion))
  // In an everyOne node with three approvers, the first two agreements leave it open and the third
  // completes it. In other types one agreement is enough.
  node.isCompleted = node.type !== NodeType.everyOne || awaitedIds(instance).length === 0
  const { title, submitterId } = instance
  // A current node means that the flow goes on, either in this node or in the next. Approvers are
  // told only when the turn has moved on, so those still awaited in an everyOne node aren't told
  // twice.
  if (currentNode(instance)) {
    if (node.isCompleted) tellApprovers(store, instance)
    tell(
      store,
      instance,
      'progress',
      [submitterId],
      ['审批进展', `${staffOf(store, opinion.empId).name}已同意${title}`],
    )
    return
  }
  end(store, instance, AuditStatus.passed)
  // Not every scene has a passed hook. If it fails, the outcome notice below is not sent.
  sceneOf(instance).passed?.(store, instance)
  tell(store, instance, 'outcome', [submitterId], ['审批通过', `${title}已通过`])
}

export interface Rejection extends Opinion {
  /** An earlier node that is to decide again; without it the approval ends and goes back to its submitter. */
  nodeId?: string
  /** Everybody in between decides again too. Without it the approval comes straight back to whoever rejected it. */
  repeatsFlow?: boolean
}

export function reject(store: Store, instance: ApprovalInstance, { nodeId, repeatsFlow, ...opinion }: Rejection): void {
  const node = taskOf(instance, opinion.empId)
  if (!opinion.reason?.trim()) fail('请输入驳回原因')
  const verdict = toVerdict(store, AuditResult.reject, opinion)
  // Only a completed node can be the target. The search runs before the rejecting node is
  // completed below, so nobody can send an approval back to their own present node.
  const target = nodeId ? instance.nodes.find(({ id, isCompleted }) => id === nodeId && isCompleted) : undefined
  if (nodeId && !target) fail('驳回节点不存在')
  node.verdicts.push(verdict)
  node.isCompleted = true
  const text = `${instance.title}被${staffOf(store, opinion.empId).name}驳回：${verdict.reason}`
  if (target) {
    // The new nodes must be in place before awaitedIds is read, so that the notice reaches the
    // target's approvers and not those of the rejected turn.
    sendBack(store, instance, [target, node], verdict, !!repeatsFlow)
    tell(store, instance, 'task', awaitedIds(instance), ['驳回重审', text])
    tell(store, instance, 'progress', [instance.submitterId], ['驳回重审', text])
    return
  }
  // A rejection at step 2 lets a resubmission begin at step 2 again, or at step 0 when the flow is
  // to be repeated.
  instance.resumesAt = repeatsFlow ? 0 : node.stepIndex
  end(store, instance, AuditStatus.rejected)
  refuse(store, instance, 'rejected')
  tell(store, instance, 'outcome', [instance.submitterId], ['审批驳回', text])
}

/** The finished nodes stay as history; those that decide again follow them as new ones. */
function sendBack(
  store: Store,
  { nodes }: ApprovalInstance,
  [target, from]: [ApprovalNode, ApprovalNode],
  verdict: Verdict,
  repeatsFlow: boolean,
): void {
  // With nodes A, B, C, D, where C rejects to A, the list becomes A, B, C, A', C', D. With
  // repeatsFlow it becomes A, B, C, A', B', C', D.
  const position = nodes.indexOf(from)
  const way = repeatsFlow ? nodes.slice(nodes.indexOf(target), position + 1) : [target, from]
  // Say B' then rejects to A with repeatsFlow. C' is still due, so only A and B are made anew, and
  // the list reads A, B, C, A', B', A'', B'', C', D. Nodes are matched by originId because each
  // repetition has its own id.
  const stillToCome = nodes.slice(position + 1)
  // After earlier rejections a node stands in the history more than once, or is already due again.
  const again = way
    .filter((node, index) => way.findIndex(({ originId }) => originId === node.originId) === index)
    .filter(node => node === target || !stillToCome.some(({ originId }) => originId === node.originId))
    .map(node => ({
      ...newNode(store, node, node.stepIndex),
      originId: node.originId,
      added: node.added,
      sentBackBy: node === target ? verdict : undefined,
    }))
  // The splice changes the instance's own array. The new nodes must stand directly behind the
  // rejecting one to get their turn before those still to come.
  nodes.splice(position + 1, 0, ...again)
}

export interface Addition {
  empId: string
  approverIds: string[]
  isBefore: boolean
  remark: string
  traceId: string
}

/** All of the added approvers must agree, before or after the present node. */
export function addApprovers(
  store: Store,
  instance: ApprovalInstance,
  { empId, isBefore, remark, traceId, ...addition }: Addition,
): void {
  // A repeated request with the same traceId ends quietly. This comes before taskOf because, after
  // an addition in front, the caller no longer has the turn and would get an error.
  if (traceId && instance.nodes.some(({ added }) => added?.traceId === traceId)) return
  const node = taskOf(instance, empId)
  // Duplicates go first, since the count below picks the type: the same person named twice is one
  // approver and makes an anyOne node.
  const approverIds = [...new Set(addition.approverIds)]
  if (node.added) fail('加签节点不能再次加签')
  requireColleagues(store, instance, approverIds)
  const type = approverIds.length > 1 ? NodeType.everyOne : NodeType.anyOne
  const added = {
    ...newNode(store, { type, approverIds }, node.stepIndex),
    added: { time: store.now(), remark, traceId },
  }
  // For a node at index 1, adding before puts the new node at 1 and moves the present one to 2;
  // adding after puts it at 2. Only the first case changes whose turn it is, hence the notice
  // below.
  instance.nodes.splice(instance.nodes.indexOf(node) + (isBefore ? 0 : 1), 0, added)
  if (isBefore) tellApprovers(store, instance)
  const text = `${staffOf(store, empId).name}为${instance.title}增加了审批人：${remark}`
  tell(store, instance, 'progress', [instance.submitterId], ['审批加签', text])
}

/** Gives an approver's task to somebody else. That is done on the web console; the app shows it. */
export function handOver(store: Store, instance: ApprovalInstance, handover: Omit<TaskHandover, 'time'>): void {
  const { fromId, toId } = handover
  const node = taskOf(instance, fromId)
  requireColleagues(store, instance, [toId])
  // The new person takes the same place in the list. If they were already in it, the Set merges
  // the two: [a, b] with a handed to b becomes [b].
  node.approverIds = [...new Set(node.approverIds.map(id => (id === fromId ? toId : id)))]
  node.handovers.push({ ...handover, time: store.now() })
  tell(store, instance, 'task', [toId], ['待审批', `${instance.title}已转交给您，请及时审批`])
}

export function withdraw(store: Store, instance: ApprovalInstance, empId: string): void {
  requireSubmitter(instance, empId)
  endAsWithdrawn(store, instance)
  // The hook is told withdrawn, so a scene can treat this differently from a rejection.
  refuse(store, instance, 'withdrawn')
}

export function urge(store: Store, instance: ApprovalInstance, empId: string, bySms: boolean): void {
  requireSubmitter(instance, empId)
  const text = `${instance.title}仍在等待您的审批，请尽快处理`
  tell(store, instance, 'task', awaitedIds(instance), ['审批催办', text])
  // The text messages go out one by one because each approver needs a link of their own.
  if (bySms)
    for (const id of awaitedIds(instance))
      store.send({ to: staffOf(store, id).phone, text: `${text}：${linkInto(store, instance, id)}` })
}
