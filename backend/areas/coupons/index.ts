import { checkCouponAvailability, listBillCoupons } from '@/areas/coupons/api'
import { CouponKind, CouponMethod, Stacking, Validity } from '@/areas/coupons/codes'
import type { Area } from '../../area'
import { answer, ownRecord } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { Table } from '../../table'
import { findRoom } from '../houses/rooms'
import { addCustomer } from '../people/customers'
import { grantCoupon, holderOf, isIncomeShared } from './actions'
import type { HeldCoupon } from './model'
import { heldCoupons, offerCoupons } from './offer'

declare module '../../store' {
  interface Records {
    heldCoupons: Table<HeldCoupon, 'phone'>
  }
}

/** A former tenant who is thinking of coming back. */
function seedCoupons(store: Store): void {
  const { tenantId } = store.houses.rooms.get('h1')!.home
  const { phone } = addCustomer(store, {
    tenantId,
    name: '顾清和',
    phone: '13655550001',
    gender: 2,
    certificateNo: '330106199203071225',
  })
  const usual = {
    tenantId,
    phone,
    discountMethod: CouponMethod.amount,
    overlayUseLimit: Stacking.withOthers,
    timeLimitType: Validity.afterReceipt,
    effectiveDays: 90,
    ruleConfig: [],
  }
  grantCoupon(store, { ...usual, name: '老客回归租金券', discountType: CouponKind.rent, discountValue: 20_000 })
  grantCoupon(store, { ...usual, name: '乔迁通用券', discountType: CouponKind.all, discountValue: 5050 })
  grantCoupon(store, { ...usual, name: '服务费抵扣券', discountType: CouponKind.service, discountValue: 10_000 })
  grantCoupon(store, {
    ...usual,
    name: '年付折扣券',
    discountType: CouponKind.rent,
    discountMethod: CouponMethod.rate,
    discountValue: 950,
    overlayUseLimit: Stacking.alone,
    ruleConfig: [{ payPeriod: { periodList: [5, 6] } }],
  })
}

const couponHandlers = [
  answer(listBillCoupons, (query, context) => {
    const { store, me } = context
    const holder = query.billId && holderOf(store, ownRecord(context, store.bills.get(query.billId), '账单不存在'))
    return offerCoupons(store, me.enterprise.tenantId, { ...query, ...holder })
  }),
  answer(checkCouponAvailability, ({ userPhone, houseId }, context) => {
    const { store, me } = context
    return {
      hasValidCoupon: flag(heldCoupons(store, me.enterprise.tenantId, userPhone).length),
      isOfflineReceiveAllocation: flag(houseId && isIncomeShared(store, findRoom(context, houseId).id)),
    }
  }),
]

export const coupons: Area = {
  records: () => ({ heldCoupons: new Table({ phone: coupon => coupon.phone }) }),
  seed: seedCoupons,
  seedAfter: ['houses'],
  handlers: [couponHandlers],
}
