import type { Fen } from '@/core/money'
import type { CouponOffer, OfferedCoupon } from '../api'
import { CouponKind, Stacking } from '../codes'

/** The coupons on one bill. */
export interface CouponChoice {
  couponIdList: string[]
  couponDiscountType: CouponKind[]
  /** What they take off together. */
  couponAmount: Fen
  /** What they are worth, by the first four kinds. */
  couponAmountList: Fen[]
}

const SUMMED = [CouponKind.all, CouponKind.rent, CouponKind.energy, CouponKind.service]
/** A coupon that isn't given in money may have no amount. */
const sum = (amounts: (Fen | undefined)[]) => amounts.reduce<Fen>((total, amount = 0) => total + amount, 0)

/** One of each kind; a coupon that goes only alone bears no other. */
export const canJoin = (coupon: OfferedCoupon, chosen: readonly OfferedCoupon[]): boolean =>
  chosen.every(
    other =>
      other.discountType !== coupon.discountType &&
      other.overlayUseLimit !== Stacking.alone &&
      coupon.overlayUseLimit !== Stacking.alone,
  )

export const couponsByIds = ({ unusedCouponList }: CouponOffer, ids: readonly string[]): OfferedCoupon[] =>
  ids.flatMap(id => unusedCouponList.find(coupon => coupon.id === id) ?? [])

export const choiceOf = (
  chosen: readonly OfferedCoupon[],
  { discountAmountList: [most = 0] }: CouponOffer,
): CouponChoice => ({
  couponIdList: chosen.map(({ id }) => id),
  couponDiscountType: chosen.map(({ discountType }) => discountType),
  couponAmount: Math.min(sum(chosen.map(coupon => coupon.actualDiscountedPrice)), most),
  couponAmountList: SUMMED.map(kind =>
    sum(chosen.filter(coupon => coupon.discountType === kind).map(coupon => coupon.discountedPrice)),
  ),
})

/** The coupons are worth more than the bill can take, and the rest would be lost. */
export const exceedsBill = ({ couponAmountList }: CouponChoice, { discountAmountList }: CouponOffer): boolean =>
  [sum(couponAmountList), ...couponAmountList.slice(1)].some(
    (amount, index) => amount > (discountAmountList[index] ?? 0),
  )
