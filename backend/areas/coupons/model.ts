import type { Coupon } from '@/areas/coupons/api'

/** A coupon in somebody's hands. It is spent while it lies on a bill that isn't void. */
export interface HeldCoupon extends Coupon {
  tenantId: string
  phone: string
  receivedAt: number
  /** The only houses that it is good for. */
  houseIds?: string[]
  billId?: string
}
