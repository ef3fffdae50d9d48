import { get, post, type ById } from '@/core/endpoint'
import type { Fen } from '@/core/money'

// Bills and flows as their approvals show them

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
export const billLabelList = post<void, { id: string; name: string }[]>('/app2b/bill/label_list')
