import type { AuditNode, Decision, Handover, ThirdAuditHistoryRow } from '../api'
import { AuditResult, AuditStatus, NodeType, OutsideStep } from '../codes'

/** The node whose turn it is. */
export const currentNodeOf = (nodes: readonly AuditNode[]): AuditNode | undefined =>
  nodes.find(node => node.isCompleted !== 1)

export const nodeTypeName = ({ type }: AuditNode): string => (type === NodeType.everyOne ? '会签' : '或签')

export const approversOf = (node: AuditNode): string[] => (node.auditEmpIdNameList ?? []).map(({ name }) => name)

export function decisionsOf({ auditOneOfPassNode, auditAllPassNode }: AuditNode): Decision[] {
  const task = auditOneOfPassNode?.completedTask
  return task ? [task] : (auditAllPassNode?.completedTaskList ?? [])
}

/** current: its turn · later: not yet · ended: the approval ended before it could decide. */
export type NodeState = 'passed' | 'rejected' | 'current' | 'later' | 'ended'

/** `status` is that of the approval. Once that has ended, nobody's turn comes any more. */
export function nodeStateOf(node: AuditNode, nodes: readonly AuditNode[], status?: number): NodeState {
  const rejects = (one: AuditNode) => decisionsOf(one).some(({ auditResult }) => auditResult === AuditResult.reject)
  if (rejects(node)) return 'rejected'
  if (node.revokeNode) return node.id && !decisionsOf(node).length ? 'ended' : 'passed'
  if (node.isCompleted === 1) return 'passed'
  if (status && status !== AuditStatus.running) return 'ended'
  return node === currentNodeOf(nodes) ? 'current' : 'later'
}

export interface RejectTarget {
  /** Empty for the submitter. */
  id: string
  name: string
}

const NAMES_SHOWN = 3

/** Where a rejection can send an approval: to every finished node. */
export function rejectTargets(nodes: readonly AuditNode[]): RejectTarget[] {
  return nodes
    .filter(node => node.isCompleted === 1)
    .map(node => {
      if (!node.id) return { id: '', name: `发起人： ${node.submitNode?.submitter ?? ''}` }
      const names = approversOf(node)
      const count = `${names.length > NAMES_SHOWN ? '等' : ''}${names.length}人`
      return { id: node.id, name: `审批人：${names.slice(0, NAMES_SHOWN).join('、')}（${count}${nodeTypeName(node)}）` }
    })
}

/** A task that changed hands, as the timeline tells it. */
export interface HandoverText {
  /** "转办" by the approver, "移交" by a third person. */
  word: string
  title: string
  people: [name: string, role: string][]
  remark?: string
  time: number
}

export function handoversOf({ turnNodeList = [], transferNodeList = [] }: AuditNode): HandoverText[] {
  const tell = (handover: Handover, word: string, title: string, [out, into]: [string, string]): HandoverText => ({
    word,
    title,
    people: [
      [handover.transferOutOperator.name, out],
      [handover.transferInOperator.name, into],
    ],
    remark: handover.remark,
    time: handover.occurTime,
  })
  return [
    ...turnNodeList.map(turn =>
      tell(turn, '转办', `${turn.transferOutOperator.name}转办给${turn.transferInOperator.name}`, ['转出', '转入']),
    ),
    ...transferNodeList.map(move => tell(move, '移交', `移交操作人：${move.operator?.name ?? ''}`, ['移出', '移入'])),
  ].sort((one, other) => one.time - other.time)
}

/** Names who holds a task that a third person moved; empty where none was. */
export function transformNodeInOutOperator({ transferNodeList: [first] = [] }: AuditNode): string {
  if (!first) return ''
  const [giver, receiver] = [first.transferOutOperator.name, first.transferInOperator?.name]
  return receiver ? `${receiver}  【${giver}】将审批交接给【${receiver}】` : '-'
}

export function outsideStepTitle({ auditType, auditResult }: ThirdAuditHistoryRow): string {
  if (auditType === OutsideStep.applied) return '发起申请'
  if (auditType === OutsideStep.ended) return '审批流结束'
  return auditResult === AuditResult.reject ? '审批驳回' : '审批通过'
}
