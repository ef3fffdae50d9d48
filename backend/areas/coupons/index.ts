import { checkCouponAvailability, listBillCoupons } from '@/areas/coupons/api'
import { CouponKind, CouponMethod, CouponStatus, PUBLIC_COUPON, Stacking, Validity } from '@/areas/coupons/codes'
import type { Area } from '../../area'
import { addDays } from '../../clock'
import { answer, ownRecord } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { Table } from '../../table'
import { sampleEmployee, sampleStaff } from '../approvals/seed'
import { findRoom } from '../houses/rooms'
import { addCustomer } from '../people/customers'
import { holderOf, isIncomeShared } from './actions'
import { issueHandlers } from './handlers'
import { handOut, submitCoupon } from './issuing'
import type { CouponIssue, HeldCoupon } from './model'
import { heldCoupons, offerCoupons } from './offer'

declare module '../../store' {
  interface Records {
    heldCoupons: Table<HeldCoupon, 'phone'>
    couponIssues: Table<CouponIssue, 'tenant'>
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
    status: CouponStatus.enabled,
    couponType: 2,
    couponChannelType: 2,
    createrId: sampleStaff.administrator,
    createTime: addDays(store.now(), -10),
    discountMethod: CouponMethod.amount,
    overlayUseLimit: Stacking.withOthers,
    timeLimitType: Validity.afterReceipt,
    effectiveDays: 90,
    ruleConfig: [],
  }
  function issue(terms: Pick<CouponIssue, 'name' | 'discountType' | 'discountValue'> & Partial<CouponIssue>) {
    const issued = store.couponIssues.add({ ...usual, ...terms, id: store.newId() })
    if (issued.status !== CouponStatus.waiting) handOut(store, issued, phone)
    return issued
  }
  issue({ name: '老客回归租金券', discountType: CouponKind.rent, discountValue: 20_000 })
  issue({ name: '乔迁通用券', discountType: CouponKind.all, discountValue: 5050 })
  issue({ name: '服务费抵扣券', discountType: CouponKind.service, discountValue: 10_000 })
  issue({
    name: '年付折扣券',
    discountType: CouponKind.rent,
    discountMethod: CouponMethod.rate,
    discountValue: 950,
    overlayUseLimit: Stacking.alone,
    ruleConfig: [{ payPeriod: { periodList: [5, 6] } }],
  })
  issue({ name: '毕业季租金券', discountType: CouponKind.rent, discountValue: 30_000, status: CouponStatus.invalid })
  const planned = { status: CouponStatus.waiting, couponType: PUBLIC_COUPON, couponChannelType: 1 }
  issue({ ...planned, name: '新客水电券', discountType: CouponKind.energy, discountValue: 3000 })
  const by = sampleEmployee(store, 'agent')
  const waiting = issue({
    ...planned,
    name: '首月立减券',
    discountType: CouponKind.rent,
    discountValue: 50_000,
    createrId: by.empId,
  })
  submitCoupon(store, waiting, by)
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
  records: () => ({
    heldCoupons: new Table({ phone: coupon => coupon.phone }),
    couponIssues: new Table({ tenant: issue => issue.tenantId }),
  }),
  seed: seedCoupons,
  seedAfter: ['houses', 'approvals'],
  handlers: [couponHandlers, issueHandlers],
}
