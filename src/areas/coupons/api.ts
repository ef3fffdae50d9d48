import type { FeeDirection } from '@/areas/bills/codes'
import {
  change,
  eachRecord,
  post,
  type ById,
  type IdName,
  type Page,
  type PageQuery,
  type Stamp,
} from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Audit } from '@/areas/approvals/api'
import type { CouponKind, CouponMethod, CouponStatus, ReceiptStatus, Stacking } from './codes'

interface Span {
  beginTime?: Stamp
  endTime?: Stamp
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
  validDays?: { effectiveDays: number; effectiveDate?: Stamp }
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
  detailList: { money: Fen; feeDirection: FeeDirection; feeSubjectId: string }[]
  /** Of a bill that exists: it tells the holder. */
  billId?: string
  bizId?: string
  bizType?: number
  isOneKeyOptimal?: 0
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

/** A coupon as the company gives it out. */
export interface IssuedCoupon extends Coupon, Audit {
  status: CouponStatus
  couponType: number
  couponChannelType: number
  /** The kinds of houses that it is good for. */
  sceneList: number[]
  cityList: IdName[]
  createrName: string
  createrPhone: string
  createTime: Stamp
  isDelete: 0 | 1
}

/** One that a tenant has received; `bizId` is the bill that it was used on. */
export interface CouponReceipt extends Coupon {
  status: ReceiptStatus
  userPhone: string
  createTime: Stamp
  bizId?: string
}

type Ranges = `${'createTime' | 'couponCreateTime' | 'usageTime'}${'Begin' | 'End'}`
type Codes = 'status' | 'couponType' | 'couponChannelType' | 'discountType' | 'discountMethod'
export type CouponListQuery = Partial<
  PageQuery & Record<Ranges | 'id' | 'fuzzyKeyword' | 'deptScopeId' | 'couponId', string> & Record<Codes, number | ''>
>

/** A house or a project. */
export type CouponPlace = IdName & { roomTypeNameList?: string[] }
type ScopeQuery = PageQuery & { couponId: string; houseType: number }

export const listCoupons = post<CouponListQuery, Page<IssuedCoupon>>('/app2b/coupon/list')
export const countCoupons = post<CouponListQuery, Record<`${'beActivated' | 'activated' | 'invalid'}Quantity`, number>>(
  '/app2b/coupon/stat',
)
export const viewCoupon = post<ById, IssuedCoupon>('/app2b/coupon/view')
export const couponAuditView = post<ById, IssuedCoupon>('/app2b/coupon/audit_view')
export const enableCoupon = change<ById>('/app2b/coupon/enable')
export const voidCoupon = change<ById>('/app2b/coupon/invalid')
export const removeCoupon = change<ById>('/app2b/coupon/remove')
/** Hands a refused or withdrawn coupon in for approval again, as it is. */
export const resubmitCoupon = change<ById>('/app2b/coupon/again_submit_audit')
export const getCouponShareLink = change<ById, string>('/app2b/coupon/get_coupon_share_link', { repeatable: true })
export const listCouponHouses = post<ScopeQuery, Page<CouponPlace>>('/app2b/coupon_house/page_coupon_house', {
  read: eachRecord<CouponPlace, { fullAddress: string }>(sent => ({ ...sent, name: sent.name ?? sent.fullAddress })),
})
export const listCouponProjects = post<ScopeQuery, CouponPlace[]>('/app2b/coupon_house/list_coupon_project')
/** Those that are good for a house. */
export const listHouseCoupon = post<{ houseId: string; houseType: number }, Coupon[]>(
  '/app2b/house/list_house_coupon',
  {
    silent: true,
  },
)
export const listReceipts = post<CouponListQuery, Page<CouponReceipt>>('/app2b/coupon_receive/list')
export const countReceipts = post<
  CouponListQuery,
  Record<`${'nonUsed' | 'used' | 'expired' | 'invalid'}Quantity`, number> & { incurredMarketingMoney: Fen }
>('/app2b/coupon_receive/stat')
