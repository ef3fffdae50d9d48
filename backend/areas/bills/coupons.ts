import type { BillHandling } from '@/areas/bills/api/settlement'
import { sumOf } from '@/areas/bills/rules/amounts'
import { fail } from '../../context'
import type { Store } from '../../store'
import { claimShares } from '../coupons/actions'
import { isSpent } from '../coupons/offer'
import type { Settling } from './bills'
import type { Bill } from './model'

/** The coupons pay a part of what is being settled; the payer pays the rest. */
export function withCoupons(
  store: Store,
  bill: Bill,
  settlings: Settling[],
  chosen: BillHandling['couponInfo'],
): Settling[] {
  if (!chosen?.couponReceiveIdList.length) return settlings
  const shares = claimShares(
    store,
    bill,
    chosen.couponReceiveIdList,
    line => settlings.find(({ lineId }) => lineId === line.id)?.money ?? 0,
  )
  if (sumOf([...shares.values()], share => share) !== chosen.deductionAmount) fail('优惠金额已变化，请重新选择优惠券')
  return settlings.map(settling => {
    const coupon = shares.get(settling.lineId) ?? 0
    return { ...settling, coupon, money: (settling.money ?? 0) - coupon }
  })
}

export function holdCoupons(store: Store, bill: Bill, ids: readonly string[] = []): void {
  for (const coupon of ids.map(id => store.heldCoupons.get(id)!)) {
    if (isSpent(store, coupon)) fail('优惠券已使用')
    coupon.billId = bill.id
  }
}
