import { post, type ById } from '@/core/endpoint'

// Payment applications and receipts as their approvals show them

export const auditViewPaymentApply = post<ById, object>('/app2b/bill/audit_view_payment_apply')
export const receiptauditview = post<ById, object>('/app2b/receipt/audit_view')
export const receiptview = post<ById, object>('/app2b/receipt/view')
export const receiptdetaillist_by_receipt_id = post<ById, object[]>('/app2b/receipt/detail/list_by_receipt_id')
