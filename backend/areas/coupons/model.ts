import type { Coupon } from '@/areas/coupons/api'
import type { CouponStatus } from '@/areas/coupons/codes'
import type { Fen } from '@/core/money'

/** A coupon in somebody's hands. It is spent while it lies on a bill that holds. */
export interface HeldCoupon extends Coupon {
  tenantId: string
  phone: string
  receivedAt: number
  /** The only houses that it is good for. */
  houseIds?: string[]
  billId?: string
  /** The bill whose collection with it is void. Until that is settled anew it stays good, whatever has lapsed since. */
  returnedFrom?: string
  /** When it was laid on that bill, and what it took off. */
  use?: { time: number; money: Fen }
  /** The issue that it came from. */
  couponId?: string
}

/** A coupon that the company gives out; each tenant who claims it holds a copy. */
export interface CouponIssue extends Coupon {
  tenantId: string
  status: CouponStatus
  couponType: number
  couponChannelType: number
  houseIds?: string[]
  createrId: string
  createTime: number
  isDeleted?: boolean
}
