import type { Audit } from '@/areas/approvals/api'
import type { AuditStatus } from '@/areas/approvals/codes'
import type { FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import { change, get, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { BillParty, Composition, FeeDirection, FlowStatus } from '../codes'

/** Money that was received or paid for a bill. */
export interface BillFlow {
  id: string
  /** It may serve several bills; the first is its own. */
  billIdList: string[]
  feeDirection: FeeDirection
  auditStatus: AuditStatus
  payerName: string
  payerPhone: string
  status: FlowStatus
  statusName: string
  paymentMethod: string
  paymentMethodName: string
  /** Negative for money paid out. */
  totalMoney: Fen
  exemptMoney: Fen
  practicalTime: Stamp
  createTime: Stamp
  fullAddress: string
  /** Within a bill, some gateways tell these in place of the sums. */
  flowItemList?: FlowItem[]
}

export interface FlowItem {
  id: string
  feeSubjectName: string
  feeDirection: FeeDirection
  amount: Fen
  exemptAmount: Fen
  couponAmount: Fen
  beginTime: Stamp
  endTime: Stamp
}

export interface FlowRecord extends BillFlow, Audit {
  billName: string
  bizId: string
  constituteType: Composition
  deptId: string
  reimbursementId?: string
  isDelete: 0 | 1
  createrName: string
  txSerialNo?: string
  paymentNote?: string
  payVoucherList: FileRecord[]
  invalidReason?: string
  flowItemList: FlowItem[]
  settleTime?: Stamp
  settleDeptId?: string
  settleDeptName?: string
  settleRemark?: string
}

export const getBillFlowDetail = post<ById, FlowRecord>('/app2b/bill_flow/view')
/** For those who take part in its approval. */
export const simpleView = get<ById, FlowRecord>('/app2b/bill_flow/audit_view?id')

export interface BillFlowQuery extends PageQuery {
  id?: string
  fuzzyQueryType?: number | string
  houseId?: string
  housePid?: string
  status?: FlowStatus | null
  fuzzyKeyword?: string
  selectBizTypeList?: BillParty[]
  feeDirection?: FeeDirection | null
  auditStatus?: AuditStatus | null
  paymentMethodList?: string[]
  deptId?: string
  maintainerId?: string
  /** Who entered it, or their department. */
  affirmEmpId?: string
  affirmEmpDeptId?: string
  practicalTimeBegin?: Stamp | DateValue
  practicalTimeEnd?: Stamp | DateValue
  /** When its approval passed. */
  auditPassDateStart?: string
  auditPassDateEnd?: string
  totalMoneyRangeStart?: Fen | ''
  totalMoneyRangeEnd?: Fen | ''
}

const always = { isSearchCount: 1, sort: 'fbf_create_time', order: 'desc' }
export const billFlowList = post<BillFlowQuery, Page<BillFlow>>('/app2b/bill_flow/list', { always })
export const billFlowStat = post<
  BillFlowQuery,
  { incomeAmountTotal: Fen; expendAmountTotal: Fen; amountDiffTotal: Fen }
>('/app2b/bill_flow/stat', { always })

export interface FlowEntry {
  settleTime: DateValue
  settleDeptId: string
  settleDeptName: string
  settleRemark: string
}

/** Changes the channel, or enters the flow into the books. */
export const editBillFlow = change<ById & ({ paymentMethod: string; updateType: 1 } | FlowEntry)>(
  '/app2b/bill_flow/edit',
)
export const editBillFlowPracticalTime = change<{ id: string; practicalTime: Stamp }>(
  '/app2b/bill_flow/edit_practical_time',
)
/** Whether a signing has used the reservation's deposit that the flow paid. `isUsedEarnest` stands beside the code. */
export const getBillFlowEarnestUse = post<ById>('/app2b/bill_flow/earnest_use', { fresh: true })
export const voidBillFlow = change<{ id: string; invalidReason: string }, { auditFlag: 0 | 1 }>(
  '/app2b/bill_flow/invalid',
)
export const deleteBillFlow = change<ById>('/app2b/bill_flow/remove')
