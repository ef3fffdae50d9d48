import { change, get, post, type ById, type Page, type PageQuery } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/files'
import type { AuditRelation, AuditStatus } from './codes'

// Approvals

/** How a record stands with its approval, seen by the person who asks. */
export interface Audit {
  auditStatus: AuditStatus
  auditInstanceId?: string
  auditBizScene?: number
  auditRelationType: AuditRelation
  auditEmpNameList: string[]
}

export interface ApprovalRow {
  auditInstanceId: string
  bizId: string
  bizScene: number
  auditStatus: AuditStatus
  auditRelationType: AuditRelation
  title: string
  auditEmpNameList?: string[]
  isReSubmit?: number
}

export interface ApprovalQuery extends PageQuery {
  /** 1 waits for the user, 2 decided by the user. */
  listType?: 1 | 2
  fuzzyKeyword?: string
  fuzzyQueryType?: number
  /** Of the copies: 0 unread, 1 read. */
  isViewed?: 0 | 1
}

export interface InstanceQuery {
  auditInstanceId: string
  /** 1 when opened from the copies sent to the user. */
  isCcInstanceView?: 0 | 1
}

export interface AuditInstanceView {
  title: string
  contentPartList: string[]
  auditEmpNameList: string[]
  /** The running step. */
  auditProcess?: string
  bizStatus: AuditStatus
  bizScene: number
  auditRelationType: AuditRelation
  isReSubmit?: number
}

interface Decision {
  personName: string
  /** 1 passed, 2 rejected. */
  auditResult: 1 | 2
  occurTime: number
  auditReason?: string
  annexList?: FileRecord[]
}

export interface AuditNode {
  /** The submitter's node has none. */
  id?: string
  /** 2: everybody must agree. */
  type: number
  isCompleted: number
  isEditable?: number
  auditEmpIdNameList: { name: string }[]
  submitNode?: { submitter: string; occurTime: number }
  auditOneOfPassNode?: { completedTask: Decision }
  auditAllPassNode?: { completedTaskList: Decision[] }
  revokeNode?: { occurTime: number }
}

export interface AuditDecision {
  auditResult: 1 | 2
  auditReason?: string
  annexIdList?: string[]
  /** Where a rejection sends the instance; empty: to the submitter. */
  nodeId?: string
  isRepeatAuditFlow?: 0 | 1
}

interface Done {
  /** 1 done. */
  successFlag: number
  /** 0 when nothing more waits for the user here. */
  isStillTaskPerson?: number
}

export const listMyTask = post<ApprovalQuery, Page<ApprovalRow>>('/app2b/wf/operation/list_my_task')
export const listMySubmitInstance = post<ApprovalQuery, Page<ApprovalRow>>(
  '/app2b/wf/operation/list_my_submit_instance',
)
export const listCcMeInstance = post<ApprovalQuery, Page<ApprovalRow>>('/app2b/wf/operation/list_cc_me_instance')
export const getCcmeDataStat = post<ApprovalQuery, { notViewTotal: number }>('/app2b/wf/operation/cc_me_data_stat')
/** Marks every copy that matches as read. */
export const instanceKeyRead = change<ApprovalQuery>('/app2b/wf/operation/cc_me_instance_one_key_read')

export const operationAudit = change<AuditDecision & { auditInstanceId: string }, Done>('/app2b/wf/operation/audit', {
  silent: true,
})
export const batchAudit = change<AuditDecision & { auditInstanceIdList: string[] }, Done>(
  '/app2b/wf/operation/batch_audit',
)
export const operationRevoke = change<{ auditInstanceId: string }, Done>('/app2b/wf/operation/revoke')
export const urgeHander = change<{ auditInstanceId: string; urge: string; isSmsNotify: 0 | 1 }, Done>(
  '/app2b/wf/operation/urge_hander',
)
/** A rejected or withdrawn instance has been submitted anew. */
export const setWorkFlowResubmitted = change<ById>('/workflow/operation/mark_resubmitted', {
  repeatable: true,
  silent: true,
})

export const auditInstanceAppView = post<InstanceQuery, AuditInstanceView>(
  '/app2b/wf/operation/audit_instance_app_view',
)
export const getAuditInstanceView = post<InstanceQuery, AuditInstanceView & { nodeList: AuditNode[] }>(
  '/app2b/wf/operation/audit_instance_view',
  {
    silent: true,
  },
)
export const listActionNode = post<InstanceQuery, AuditNode[]>('/app2b/wf/operation/list_action_node', { silent: true })

export interface ApprovalLink {
  token: string
  fromType: string
  bizScene: number
  bizId: string
  auditInstanceId: string
}

/** Who a link into an approval signs in, and what it opens. */
export const partnerViewVerify = post<{ str: string }, ApprovalLink>('/app2b/isc/wf/operation/partner_view_verify', {
  fresh: true,
})

// What an approval is about

export interface ContractAudit {
  renterContractViewDTO?: object
  ownerContractViewDTO?: object
  contractSigner: object
  houseData: object
}

export const renterContrActauditView = get<ById, ContractAudit>('/app2b/renter_contract/audit_view?id')
export const auditBreakView = get<ById, ContractAudit>('/app2b/renter_contract/audit_break_view?id')
export const auditChangeRoomView = get<{ instanceId: string }, { newContractId: string; originalContractId: string }>(
  '/app2b/renter_contract/audit_change_room_view?instanceId',
)
export const ownerContrActauditView = get<ById, ContractAudit>('/app2b/owner_contract/audit_view?id')
export const auditOwnerBreakView = get<ById, ContractAudit>('/app2b/owner_contract/audit_break_view?id')

/** A batch of price adjustments; code 404 when it is gone. */
export const auditView = post<ById, object>('/app2b/house_price_adjust_batch/audit_view')
export const listItem = post<PageQuery & { housePriceAdjustBatchId: string; fuzzyKeyword?: string }, Page<object>>(
  '/app2b/house_price_adjust_batch/list_item',
)

export interface Bill {
  id: string
  billNumber: string
  billStatus: number
  totalMoney: Fen
}

export const simpleView = get<ById, object>('/app2b/bill_flow/audit_view?id')
export const getBillDetail = post<ById, Bill>('/app2b/bill/biz_view')
/** The bill as one of its flows saw it. */
export const billAuditView = post<{ id: string; fromFlowId?: string }, Bill>('/app2b/bill/audit_view')
export const auditViewPaymentApply = post<ById, object>('/app2b/bill/audit_view_payment_apply')
export const billLabelList = post<void, { id: string; name: string }[]>('/app2b/bill/label_list')
export const couponAuditView = post<ById, object>('/app2b/coupon/audit_view')
export const receiptauditview = post<ById, object>('/app2b/receipt/audit_view')
export const receiptview = post<ById, object>('/app2b/receipt/view')
export const receiptdetaillist_by_receipt_id = post<ById, object[]>('/app2b/receipt/detail/list_by_receipt_id')
