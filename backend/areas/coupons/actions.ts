import { FeeDirection } from '@/areas/bills/codes'
import type { CouponHolder, OfferedCoupon } from '@/areas/coupons/api'
import { canJoin } from '@/areas/coupons/rules/choice'
import type { Fen } from '@/core/money'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import { contactOf, customerOf } from '../people/customers'
import type { HeldCoupon } from './model'
import { covers, offerCoupons } from './offer'

export const grantCoupon = (store: Store, coupon: Omit<HeldCoupon, 'id' | 'receivedAt'>): HeldCoupon =>
  store.heldCoupons.add({ ...coupon, id: store.newId(), receivedAt: store.now() })

function holderOf(store: Store, bill: Bill): CouponHolder {
  const holder = { phone: contactOf(customerOf(store, bill)).phone, houseId: bill.roomIds[0] }
  const contract = store.tenantContracts.get(bill.sourceId)
  if (!contract) return holder
  const { price, periodMonth, begin, end, details } = contract
  const { signTime, signType, transactionChannel } = details
  return { ...holder, price, periodMonth, beginTime: begin, endTime: end, signTime, signType, transactionChannel }
}

/** Spends the customer's coupons on the bill, and answers what they took off. What they are worth is worked out here. */
export function redeemCoupons(store: Store, bill: Bill, ids: readonly string[]): Fen {
  const open = (line: Bill['lines'][number]) => line.money - line.exempt - line.coupon
  const spent: OfferedCoupon[] = []
  const detailList = () =>
    bill.lines.map(line => ({ money: open(line), feeDirection: line.direction, feeSubjectId: line.subjectId }))
  const offer = offerCoupons(store, bill.tenantId, { ...holderOf(store, bill), detailList: detailList() })
  const [most = 0] = offer.discountAmountList
  let taken = 0
  for (const id of ids) {
    const coupon = offer.unusedCouponList.find(one => one.id === id) ?? fail('优惠券已使用或不满足使用条件')
    if (!canJoin(coupon, spent)) fail('所选优惠券不可同时使用')
    let left = Math.min(coupon.actualDiscountedPrice, most - taken)
    for (const line of bill.lines) {
      if (line.direction !== FeeDirection.receive || !covers(coupon.discountType, line.subjectId)) continue
      const share = Math.min(left, open(line))
      line.coupon += share
      taken += share
      left -= share
    }
    store.heldCoupons.get(id)!.billId = bill.id
    spent.push(coupon)
  }
  return taken
}
