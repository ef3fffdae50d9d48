import type { CodeOf } from '@/core/codes'

/** `discountType`: the fees that a coupon is for. */
export const CouponKind = { all: 1, rent: 2, energy: 3, service: 4, parking: 5 } as const
export type CouponKind = CodeOf<typeof CouponKind>

/** `discountMethod`; `discountValue` holds a hundred times the yuan, the tenths or the hours. */
export const CouponMethod = { amount: 1, rate: 2, hours: 3 } as const
export type CouponMethod = CodeOf<typeof CouponMethod>

/** `overlayUseLimit` */
export const Stacking = { alone: 1, withOthers: 9 } as const
export type Stacking = CodeOf<typeof Stacking>

/** `timeLimitType` */
export const Validity = { fixedPeriod: 1, afterReceipt: 2 } as const

/** As `disableType`: it lies on another bill of the same plan. */
export const ON_ANOTHER_BILL = 2
