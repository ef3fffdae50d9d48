import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { withLoading } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'
import type { CouponOffer } from '../api'
import type { CouponChoice } from '../rules/choice'

const SelectCoupon = lazy(() => import('../components/SelectCoupon.vue'))

/** Lets the user choose among the coupons that the lookup finds for a bill. Undefined: the choice stays as it was. */
export async function chooseCoupons(
  lookup: Promise<Envelope<CouponOffer>>,
  { couponIdList = [], isShared = false }: { couponIdList?: readonly string[]; isShared?: boolean } = {},
): Promise<CouponChoice | undefined> {
  const couponData = (await withLoading(okReply(lookup)))?.data
  return couponData && openPopup(SelectCoupon, { couponData, couponIdList, isShared })
}
