import { FeeDirection } from '@/areas/bills/codes'
import type { CouponHolder, OfferedCoupon } from '@/areas/coupons/api'
import { canJoin } from '@/areas/coupons/rules/choice'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import type { Fen } from '@/core/money'
import { fail } from '../../context'
import type { Store } from '../../store'
import { stateOf } from '../bills/state'
import type { Bill, BillLine } from '../bills/model'
import { anyRoom } from '../houses/rooms'
import { latestOwnerContract } from '../ownerContracts/state'
import { contactOf, customerOf } from '../people/customers'
import type { HeldCoupon } from './model'
import { covers, offerCoupons } from './offer'

export const grantCoupon = (store: Store, coupon: Omit<HeldCoupon, 'id' | 'receivedAt'>): HeldCoupon =>
  store.heldCoupons.add({ ...coupon, id: store.newId(), receivedAt: store.now() })

export function holderOf(store: Store, bill: Bill): CouponHolder {
  const holder = { phone: contactOf(customerOf(store, bill)).phone, houseId: bill.roomIds[0] }
  const contract = store.tenantContracts.get(bill.sourceId)
  if (!contract) return holder
  const { price, periodMonth, begin, end, details } = contract
  const { signTime, signType, transactionChannel } = details
  return { ...holder, price, periodMonth, beginTime: begin, endTime: end, signTime, signType, transactionChannel }
}

/** The house's income is shared with its owner, so no coupon can be used there. */
export function isIncomeShared(store: Store, roomId: string | undefined): boolean {
  const room = anyRoom(store, roomId)
  const owner = room && latestOwnerContract(store, room.home.id)
  return !!owner && owner.mode !== OwnerMode.fixedRent
}

/** What the customer's coupons take off each line of the bill, by the line's id: no more than is due now. It spends nothing. */
function couponShares(store: Store, bill: Bill, ids: readonly string[], dueOf: (line: BillLine) => Fen) {
  const detailList = bill.lines.map(line => ({
    money: line.money,
    feeDirection: line.direction,
    feeSubjectId: line.subjectId,
  }))
  const offer = offerCoupons(store, bill.tenantId, { ...holderOf(store, bill), detailList })
  let [most = 0] = offer.discountAmountList
  const shares = new Map<string, Fen>()
  const spent: OfferedCoupon[] = []
  for (const id of ids) {
    const coupon = offer.unusedCouponList.find(one => one.id === id) ?? fail('优惠券已使用或不满足使用条件')
    if (!canJoin(coupon, spent)) fail('所选优惠券不可同时使用')
    let left = Math.min(coupon.actualDiscountedPrice, most)
    for (const line of bill.lines) {
      if (line.direction !== FeeDirection.receive || !covers(coupon.discountType, line.subjectId)) continue
      const taken = shares.get(line.id) ?? 0
      const share = Math.min(left, dueOf(line) - taken)
      shares.set(line.id, taken + share)
      most -= share
      left -= share
    }
    spent.push(coupon)
  }
  return shares
}

/** The same for coupons that are about to be spent: each keeps what it takes off, for the list of receipts. */
export function claimShares(store: Store, bill: Bill, ids: readonly string[], dueOf: (line: BillLine) => Fen) {
  let shares = new Map<string, Fen>()
  const total = () => [...shares.values()].reduce((sum, share) => sum + share, 0)
  ids.forEach((id, index) => {
    const before = total()
    shares = couponShares(store, bill, ids.slice(0, index + 1), dueOf)
    store.heldCoupons.get(id)!.use = { time: store.now(), money: total() - before }
  })
  return shares
}

/** Spends the customer's coupons on a new bill, and answers what they took off. */
export function redeemCoupons(store: Store, bill: Bill, ids: readonly string[]): Fen {
  // A refund that was carried over may have paid a part of it.
  const left = { ...bill, lines: stateOf(store, bill).lines.map(({ line, open }) => ({ ...line, money: open })) }
  const shares = claimShares(store, left, ids, ({ money }) => money)
  for (const line of bill.lines) line.coupon += shares.get(line.id) ?? 0
  for (const id of ids) store.heldCoupons.get(id)!.billId = bill.id
  return [...shares.values()].reduce((sum, share) => sum + share, 0)
}
