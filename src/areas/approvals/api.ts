import { apiChange, apiGet, apiPost, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/common'
import type { AuditRelation, AuditStatus } from './codes'

const part = encodeURIComponent

// Approvals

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

export const listMyTask = (query: ApprovalQuery) =>
  apiPost<Page<ApprovalRow>>('/app2b/wf/operation/list_my_task', query)
export const listMySubmitInstance = (query: ApprovalQuery) =>
  apiPost<Page<ApprovalRow>>('/app2b/wf/operation/list_my_submit_instance', query)
export const listCcMeInstance = (query: ApprovalQuery) =>
  apiPost<Page<ApprovalRow>>('/app2b/wf/operation/list_cc_me_instance', query)
export const getCcmeDataStat = (query: ApprovalQuery) =>
  apiPost<{ notViewTotal: number }>('/app2b/wf/operation/cc_me_data_stat', query)
/** Marks every copy that matches as read. */
export const instanceKeyRead = (query: ApprovalQuery) =>
  apiChange('/app2b/wf/operation/cc_me_instance_one_key_read', query)

export const operationAudit = (decision: AuditDecision & { auditInstanceId: string }) =>
  apiChange<Done>('/app2b/wf/operation/audit', decision, { silent: true })
export const batchAudit = (decision: AuditDecision & { auditInstanceIdList: string[] }) =>
  apiChange<Done>('/app2b/wf/operation/batch_audit', decision)
export const operationRevoke = (auditInstanceId: string) =>
  apiChange<Done>('/app2b/wf/operation/revoke', { auditInstanceId })
export const urgeHander = (body: { auditInstanceId: string; urge: string; isSmsNotify: 0 | 1 }) =>
  apiChange<Done>('/app2b/wf/operation/urge_hander', body)
/** A rejected or withdrawn instance has been submitted anew. */
export const setWorkFlowResubmitted = (id: string) =>
  apiChange('/workflow/operation/mark_resubmitted', { id }, { silent: true })

export const auditInstanceAppView = (query: InstanceQuery) =>
  apiPost<AuditInstanceView>('/app2b/wf/operation/audit_instance_app_view', query)
export const getAuditInstanceView = (query: InstanceQuery) =>
  apiPost<AuditInstanceView & { nodeList: AuditNode[] }>('/app2b/wf/operation/audit_instance_view', query, {
    silent: true,
  })
export const listActionNode = (query: InstanceQuery) =>
  apiPost<AuditNode[]>('/app2b/wf/operation/list_action_node', query, { silent: true })

export interface ApprovalLink {
  token: string
  fromType: string
  bizScene: number
  bizId: string
  auditInstanceId: string
}

/** Who a link into an approval signs in, and what it opens. */
export const partnerViewVerify = (str: string) =>
  apiPost<ApprovalLink>('/app2b/isc/wf/operation/partner_view_verify', { str }, { fresh: true })

// What an approval is about

export interface ContractAudit {
  renterContractViewDTO?: object
  ownerContractViewDTO?: object
  contractSigner: object
  houseData: object
}

export const renterContrActauditView = (id: string) =>
  apiGet<ContractAudit>(`/app2b/renter_contract/audit_view?id=${part(id)}`)
export const auditBreakView = (id: string) =>
  apiGet<ContractAudit>(`/app2b/renter_contract/audit_break_view?id=${part(id)}`)
export const auditChangeRoomView = (instanceId: string) =>
  apiGet<{ newContractId: string; originalContractId: string }>(
    `/app2b/renter_contract/audit_change_room_view?instanceId=${part(instanceId)}`,
  )
export const ownerContrActauditView = (id: string) =>
  apiGet<ContractAudit>(`/app2b/owner_contract/audit_view?id=${part(id)}`)
export const auditOwnerBreakView = (id: string) =>
  apiGet<ContractAudit>(`/app2b/owner_contract/audit_break_view?id=${part(id)}`)

/** A batch of price adjustments; code 404 when it is gone. */
export const auditView = (id: string) => apiPost<object>('/app2b/house_price_adjust_batch/audit_view', { id })
export const listItem = (query: PageQuery & { housePriceAdjustBatchId: string; fuzzyKeyword?: string }) =>
  apiPost<Page<object>>('/app2b/house_price_adjust_batch/list_item', query)

export interface Bill {
  id: string
  billNumber: string
  billStatus: number
  totalMoney: Fen
}

export const simpleView = (flowId: string) => apiGet<object>(`/app2b/bill_flow/audit_view?id=${part(flowId)}`)
export const getBillDetail = (id: string) => apiPost<Bill>('/app2b/bill/biz_view', { id })
/** The bill as one of its flows saw it. */
export const billAuditView = (query: { id: string; fromFlowId?: string }) =>
  apiPost<Bill>('/app2b/bill/audit_view', query)
export const auditViewPaymentApply = (query: { id: string }) =>
  apiPost<object>('/app2b/bill/audit_view_payment_apply', query)
export const billLabelList = () => apiPost<{ id: string; name: string }[]>('/app2b/bill/label_list')
export const couponAuditView = (id: string) => apiPost<object>('/app2b/coupon/audit_view', { id })
export const receiptauditview = (id: string) => apiPost<object>('/app2b/receipt/audit_view', { id })
export const receiptview = (id: string) => apiPost<object>('/app2b/receipt/view', { id })
export const receiptdetaillist_by_receipt_id = (id: string) =>
  apiPost<object[]>('/app2b/receipt/detail/list_by_receipt_id', { id })
