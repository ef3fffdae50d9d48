import { post } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { CouponKind, CouponMethod, Stacking } from './codes'

interface Span {
  beginTime?: number
  endTime?: number
}

/** One or several conditions of a coupon. */
export interface CouponRule {
  houseDisable?: boolean
  /** 1: from the month in which it was received, else from the next. */
  useTime?: { type: number }
  stayOverDays?: { overDays?: number | '' }
  payOverAmount?: { amount?: Fen | '' }
  signTimeRange?: Span
  rentalFeeRange?: { amountMin?: Fen | ''; amountMax?: Fen }
  validPeriod?: Span
  validDays?: { effectiveDays: number; effectiveDate?: number }
  payPeriod?: { periodList: number[] }
  signType?: { typeList: number[] }
  togetherUse?: { isTogetherUse: number | boolean }
  signDays?: { days?: number | '' }
  dealChannel?: { name: string }[]
  /** Only among the failed ones: the bill has none of its fees. */
  discountType?: number
}

/** A coupon that a tenant holds. */
export interface Coupon extends Span {
  id: string
  name: string
  discountType: CouponKind
  discountMethod: CouponMethod
  discountValue: number
  overlayUseLimit: Stacking
  timeLimitType: number
  effectiveDays?: number
  ruleConfig: CouponRule[]
}

/** The same, held against one bill. */
export interface OfferedCoupon extends Coupon {
  /** What it is worth, and how much of that the bill can take. */
  discountedPrice: Fen
  actualDiscountedPrice: Fen
  /** The conditions that it fails. */
  hitRuleConfig?: CouponRule[]
  disableType?: number
}

export interface CouponOffer {
  unusedCouponList: OfferedCoupon[]
  unavailableCouponList: OfferedCoupon[]
  optimalIdList: string[]
  /** The most that can be taken off: in all, and by coupons for rent, energy and services. */
  discountAmountList: Fen[]
}

/** The contract whose bills coupons are wanted for. */
export interface CouponHolder extends Span {
  phone: string
  houseId?: string
  signTime?: string | number
  price?: Fen
  periodMonth?: number
  signType?: number
  transactionChannel?: string
}

export interface CouponQuery extends CouponHolder {
  detailList: { money: Fen; feeDirection: number; feeSubjectId: string }[]
  /** Of a bill that exists: it tells the holder. */
  billId?: string
  /** Those that lie on other bills. */
  usedIdList?: string[]
}

export const listBillCoupons = post<CouponQuery, CouponOffer>('/app2b/coupon_receive/list_bill_coupons', {
  always: { bizType: 2 },
  fresh: true,
})

/** `isOfflineReceiveAllocation` 1: the house's income is shared with its owner, and no coupon can be used. */
export const checkCouponAvailability = post<
  { userPhone: string; houseId?: string; deptId?: string },
  { hasValidCoupon: number; isOfflineReceiveAllocation?: number }
>('/app2b/coupon_receive/check_availability')
