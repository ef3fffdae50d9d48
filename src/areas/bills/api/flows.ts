import { post, type Page, type PageQuery } from '@/core/endpoint'
import type { Fen } from '@/core/money'

/** Money that was received or paid for a bill. */
export interface BillFlow {
  id: string
  billId: string
  auditStatus: number
  payerName: string
  payerPhone: string
  /** 0 waits to be entered, 1 entered, 2 void. */
  status: number
  statusName: string
  paymentMethodId: string
  paymentMethodName: string
  /** Negative for money paid out. */
  totalMoney: Fen
  practicalTime: number
  createTime: number
  fullAddress: string
}

export interface BillFlowQuery extends PageQuery {
  houseId?: string
  housePid?: string
  status?: number | null
  fuzzyKeyword?: string
  /** Kinds of bills: 1 house, 2 tenant, 3 owner … */
  selectBizTypeList?: number[]
  /** 1 income, 2 expense. */
  feeDirection?: number | null
  auditStatus?: number | null
  paymentMethodList?: string[]
  deptId?: string
  maintainerId?: string
  /** Who entered it, or their department. */
  affirmEmpId?: string
  affirmEmpDeptId?: string
  practicalTimeBegin?: number | string | null
  practicalTimeEnd?: number | string | null
  /** When its approval passed. */
  auditPassDateStart?: string
  auditPassDateEnd?: string
  totalMoneyRangeStart?: Fen | ''
  totalMoneyRangeEnd?: Fen | ''
}

export const billFlowList = post<BillFlowQuery, Page<BillFlow>>('/app2b/bill_flow/list')
export const billFlowStat = post<
  BillFlowQuery,
  { incomeAmountTotal: Fen; expendAmountTotal: Fen; amountDiffTotal: Fen }
>('/app2b/bill_flow/stat')
