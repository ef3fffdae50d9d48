import type { AuditResult, AuditScene, AuditStatus, NodeType } from '@/areas/approvals/codes'
import type { RoleId } from '../accounts/roles'

/** One step of a company's rule. */
export interface Step {
  type: NodeType
  approverIds: string[]
}

/** Whose work a company wants approved, and by whom. The first rule that fits holds; without one, work counts at once. */
export interface ApprovalRule {
  id: string
  tenantId: string
  roleIds: RoleId[]
  /** Every scene, when left out. */
  scenes?: AuditScene[]
  steps: Step[]
  /** Who gets a copy. */
  copyToIds: string[]
}

export interface Verdict {
  empId: string
  result: AuditResult
  time: number
  reason: string
  fileIds: string[]
}

export interface TaskHandover {
  fromId: string
  toId: string
  /** Who moved the task: the approver, or a third person. */
  byId: string
  time: number
  remark: string
}

export interface ApprovalNode extends Step {
  id: string
  /** Its place in the rule; an added node has the place of the node that it was added to. */
  stepIndex: number
  /** The node that it repeats after a rejection, else its own id. */
  originId: string
  verdicts: Verdict[]
  handovers: TaskHandover[]
  isCompleted: boolean
  added?: { time: number; remark: string; traceId: string }
  /** The rejection that sent the approval back here. */
  sentBackBy?: Verdict
  withdrawnAt?: number
}

/** What an area asks to have approved, and gets back with the outcome. */
export interface ApprovalRequest<Data = unknown> {
  bizId: string
  submitterId: string
  /** Plain data that the outcome needs: a reason, new values. */
  data: Data
}

export interface ApprovalInstance extends ApprovalRequest {
  id: string
  tenantId: string
  scene: AuditScene
  /** Further records that stand under this approval. */
  alsoAbout: string[]
  title: string
  lines: string[]
  status: AuditStatus
  submitterDeptId: string
  createTime: number
  endTime?: number
  /** In the order of their turns. A rejection to an earlier node appends the nodes that decide again. */
  nodes: ApprovalNode[]
  copies: { empId: string; isViewed: boolean }[]
  isResubmitted: boolean
  /** It was refused, but no longer says how its record stands. */
  isSetAside: boolean
  /** The step of the rule at which a resubmission begins. */
  resumesAt: number
}

export interface Comment {
  id: string
  instanceId: string
  /** The node whose turn it was. */
  nodeId: string
  empId: string
  content: string
  mentionedIds: string[]
  fileIds: string[]
  createTime: number
  withdrawnAt?: number
}
