import { post, type ById } from '@/core/endpoint'

/** A coupon as its approval shows it. */
export const couponAuditView = post<ById, object>('/app2b/coupon/audit_view')
