import { change, post, type ById, type Day, type IdName, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { FileRecord } from '@/core/api/files'
import type {
  ApprovalList,
  AuditPlatform,
  AuditRelation,
  AuditResult,
  AuditScene,
  AuditStatus,
  NodeType,
  OutsideStep,
} from './codes'

type Flag = 0 | 1

/** How a record stands with its approval, seen by the person who asks. */
export interface Audit {
  auditStatus: AuditStatus
  auditInstanceId?: string
  auditBizScene?: AuditScene
  auditRelationType: AuditRelation
  /** Who has to decide now. */
  auditEmpNameList: string[]
  auditPlatform?: AuditPlatform
}

/** 1 once a refused approval has been submitted anew. Replies spell it both ways: read it with `isResubmitted`. */
export interface Resubmitted {
  isReSubmit?: number
  isResubmit?: number
}

// An approval and its nodes

export interface Decision {
  personName?: string
  auditResult: AuditResult
  occurTime?: Stamp
  auditReason?: string
  annexList?: FileRecord[]
}

export interface ApprovalCommentView {
  id: string
  /** Plain text; a mention is "@" and the person's name. */
  content: string
  createName: string
  createrId: string
  createTime: Stamp
  /** 0 while it stands. */
  isRevoke: 0 | 1
  revokeTime?: Stamp
  relationPeopleList: { name: string }[]
  fileDTOList: FileRecord[]
}

/** A task went from one approver to another. */
export interface Handover {
  transferOutOperator: IdName
  transferInOperator: IdName
  /** Who moved it, where that was a third person. */
  operator?: { name: string }
  occurTime: Stamp
  remark?: string
}

/** Why a later approver sent the approval back to this node. */
export interface RejectInfo {
  rejectOperatorName?: string
  rejectTime?: Stamp
  rejectReason?: string
  rejectAnnexList?: FileRecord[]
}

export interface AuditNode {
  /** The submitter's node has none. */
  id?: string
  type: NodeType
  isCompleted: Flag
  /** 1: its approvers may edit the record. */
  isEditable?: Flag
  auditEmpIdNameList?: { name: string }[]
  submitNode?: { submitter: string; occurTime: Stamp }
  auditOneOfPassNode?: { completedTask?: Decision }
  auditAllPassNode?: { completedTaskList: Decision[] }
  revokeNode?: { occurTime: Stamp }
  /** An approver added this node. */
  addNode?: { occurTime: Stamp; remark?: string }
  rejectInfo?: RejectInfo
  commentsList?: ApprovalCommentView[]
  /** Forwarded by the approver. */
  turnNodeList?: Handover[]
  /** Moved by a third person. */
  transferNodeList?: Handover[]
}

export interface InstanceQuery {
  auditInstanceId: string
  /** 1 when opened from the copies sent to the user, which marks the copy as read. */
  isCcInstanceView?: Flag
}

/** The head of an approval. */
export interface AuditInstanceView extends Resubmitted {
  title: string
  contentPartList: string[]
  auditEmpNameList: string[]
  /** The running step. */
  auditProcess?: string
  bizStatus: AuditStatus
  bizScene: AuditScene
  auditRelationType: AuditRelation
}

/** An approval with its whole course. */
export interface AuditInstance extends Resubmitted {
  auditInstanceId: string
  bizScene?: AuditScene
  auditBizScene?: AuditScene
  auditStatus: AuditStatus
  auditRelationType: AuditRelation
  auditEmpNameList?: string[]
  /** Of a room change: the contracts before and after it. */
  originalBizId?: string
  newBizId?: string
  nodeList: AuditNode[]
}

export interface BizAuditInstances {
  pendingAuditInstanceList: AuditInstance[]
  historyAuditInstanceList: AuditInstance[]
}

export interface ThirdAuditHistoryRow {
  auditType: OutsideStep
  auditResult?: AuditResult
  operatorName: string
  operationTime?: Stamp
  auditReason?: string
}

// Others decide at any moment, so no view of an approval is answered from a kept reply.
const view = { fresh: true, always: { isCcInstanceView: 0 } }

export const auditInstanceAppView = post<InstanceQuery, AuditInstanceView>(
  '/app2b/wf/operation/audit_instance_app_view',
  view,
)
export const getAuditInstanceView = post<InstanceQuery, AuditInstance>('/app2b/wf/operation/audit_instance_view', {
  ...view,
  silent: true,
})
export const listActionNode = post<InstanceQuery, AuditNode[]>('/app2b/wf/operation/list_action_node', {
  ...view,
  silent: true,
  // Some gateways send the list itself, others a record around it.
  read: sent => (Array.isArray(sent) ? sent : (sent as { nodeList?: AuditNode[] }).nodeList) ?? [],
})
/** All approvals of a business record. */
export const listBizAuditInstance = post<ById, BizAuditInstances>('/app2b/wf/operation/list_biz_audit_instance', {
  fresh: true,
})
/** The history of an approval that runs on an outside platform. */
export const listThirdAuditHistory = post<ById & { bizId: string; tenantId: string }, ThirdAuditHistoryRow[]>(
  '/app2b/isc/operation/list_third_audit_history',
)

// What is done with an approval

export interface AuditDecision {
  auditResult: AuditResult
  auditReason: string
  annexIdList: string[]
  /** Where a rejection sends the approval; empty: to the submitter. */
  nodeId?: string
  /** 1: the nodes after that one decide anew as well. */
  isRepeatAuditFlow?: Flag
}

export interface Done {
  /** 1 done, 0 refused. Where a decision's reply leaves it out, the code alone tells. */
  successFlag?: Flag
  /** 0 when nothing more waits for the user here. */
  isStillTaskPerson?: Flag
}

export interface AddSignRequest {
  auditInstanceId: string
  remark: string
  instanceNodeAdd: {
    auditInstanceId: string
    auditOperatorIdList: string[]
    /** 1: the new approvers decide before the present ones. */
    isBefore: Flag
    /** Who adds them. */
    auditOperatorIds: string
  }
  /** New for each submission. */
  traceId: string
}

export interface ApprovalComment {
  auditInstanceId: string
  content: string
  relationPeopleIdList: string[]
  fileIds?: string[]
}

export const operationAudit = change<AuditDecision & { auditInstanceId: string }, Done>('/app2b/wf/operation/audit', {
  silent: true,
  always: { taskId: '' },
})
export const batchAudit = change<AuditDecision & { auditInstanceIdList: string[] }, Done>(
  '/app2b/wf/operation/batch_audit',
  { silent: true, always: { nodeId: '', isRepeatAuditFlow: 0, taskId: '' } },
)
export const operationRevoke = change<{ auditInstanceId: string }, Done>('/app2b/wf/operation/revoke')
export const urgeHander = change<{ auditInstanceId: string; isSmsNotify: Flag }, Done>(
  '/app2b/wf/operation/urge_hander',
  { always: { urge: '' } },
)
export const addAuditNode = change<AddSignRequest>('/app2b/wf/audit_instance_node/add')
export const addApprovalComment = change<ApprovalComment>('/app2b/flow_node_comments/add')
export const withdrawApprovalComment = change<ById>('/app2b/flow_node_comments/obsolete')
/** A rejected or withdrawn approval has been submitted anew. */
export const setWorkFlowResubmitted = change<ById>('/workflow/operation/mark_resubmitted', {
  silent: 'wholly',
  repeatable: true,
})

// The approval centre

/** What a row tells of its business record, for deciding whether and where it can be submitted anew. */
export interface RecordFacts {
  /** The record's own status, in the codes of its area. */
  status?: number
  bookStatus?: number
  /** Of check-ins; 0 when it can't be resubmitted from this record. */
  isSameAudit?: number | string
  signType?: number
  contractId?: string
  contratBreakId?: string
  houseScopeType?: number
  checkInId?: string
  deptId?: string
}

export interface ApprovalRow extends AuditInstanceView, RecordFacts {
  auditInstanceId: string
  bizId: string
  /** The scene of the approval that the record stands under now. */
  auditBizScene?: AuditScene
  auditStatus?: AuditStatus
  submitterDeptId?: string
  /** Of a copy. */
  isViewed?: Flag
}

/** Empty values narrow nothing. */
export interface ApprovalListQuery extends PageQuery {
  listType?: typeof ApprovalList.toDecide | typeof ApprovalList.decided
  /** Only this approval, if it still matches. */
  id?: string
  taskId?: string
  fuzzyKeyword?: string
  fuzzyQueryType?: number | string
  bizScene?: AuditScene | '' | null
  status?: number | '' | null
  isViewed?: Flag | '' | null
  submitterDeptId?: string
  submitterId?: string
  createTimeBegin?: Day
  createTimeEnd?: Day
  /** 1 sent back by a later approver, 0 on its first way. */
  isAuditReject?: Flag | '' | null
  /** The opposite of `isAuditReject`. */
  isProcessingNode?: Flag
}

const noKeyword = { fuzzyKeyword: '', fuzzyQueryType: 0 }
const list = (path: string, empty = {}) =>
  post<ApprovalListQuery, Page<ApprovalRow>>(path, { fresh: true, always: { ...noKeyword, ...empty } })

export const listMyTask = list('/app2b/wf/operation/list_my_task', {
  status: '',
  tenantId: '',
  createTime: '',
  updateTime: '',
})
export const listMySubmitInstance = list('/app2b/wf/operation/list_my_submit_instance')
export const listCcMeInstance = list('/app2b/wf/operation/list_cc_me_instance')
export const getCcmeDataStat = post<ApprovalListQuery, { notViewTotal: number }>(
  '/app2b/wf/operation/cc_me_data_stat',
  { fresh: true, always: noKeyword },
)
/** Marks every copy that matches as read. */
export const instanceKeyRead = change<ApprovalListQuery>('/app2b/wf/operation/cc_me_instance_one_key_read', {
  repeatable: true,
  always: noKeyword,
})

export interface ApprovalLink {
  token: string
  fromType: string
  bizScene: AuditScene
  bizId: string
  auditInstanceId: string
}

/** Who a link into an approval signs in, and what it opens. */
export const partnerViewVerify = post<{ str: string }, ApprovalLink>('/app2b/isc/wf/operation/partner_view_verify', {
  fresh: true,
})
