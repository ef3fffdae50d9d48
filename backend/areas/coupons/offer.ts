import { BillStatus, FeeDirection } from '@/areas/bills/codes'
import type { CouponOffer, CouponQuery, CouponRule, OfferedCoupon } from '@/areas/coupons/api'
import { CouponKind, CouponMethod, CouponStatus, ON_ANOTHER_BILL, ReceiptStatus, Validity } from '@/areas/coupons/codes'
import { canJoin } from '@/areas/coupons/rules/choice'
import { subjectsOf } from '@/areas/fees/rules/subjects'
import { daysBetween, formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { addDays, today } from '../../clock'
import { dictionaryEntries, feeSubjectGroups } from '../../core/dictionaries'
import { isWithinDays } from '../../queries'
import type { Store } from '../../store'
import { approvalOf, wasRefused } from '../approvals/state'
import { awaitsContract } from '../bills/guards'
import { stateOf } from '../bills/state'
import type { HeldCoupon } from './model'

const subjects = subjectsOf(feeSubjectGroups)
const groupsOf: Record<CouponKind, string[]> = {
  [CouponKind.all]: ['RENT', 'ENERGY', 'SERVICE', 'OTHER'],
  [CouponKind.rent]: ['RENT'],
  [CouponKind.energy]: ['ENERGY'],
  [CouponKind.service]: ['SERVICE'],
  [CouponKind.parking]: [],
}
/** `periodList` counts these payment periods from 1. */
const PERIODS = [1, 2, 3, 6, 12, 99]

/** No coupon is good for a deposit. */
export function covers(kind: CouponKind, subjectId: string): boolean {
  const subject = subjects.find(({ id }) => id === subjectId)
  if (kind === CouponKind.parking) return subject?.name === '停车费'
  return groupsOf[kind].some(group => subject?.parentLable === `FEESUBJECT@${group}`)
}

const lastDay = ({ timeLimitType, endTime, receivedAt, effectiveDays = 0 }: HeldCoupon) =>
  timeLimitType === Validity.fixedPeriod ? endTime! : addDays(receivedAt, effectiveDays)

/** It lies on a bill that holds: neither void, nor made by terms that were refused. */
export function isSpent(store: Store, { billId }: HeldCoupon): boolean {
  const bill = store.bills.get(billId)
  if (!bill) return Boolean(billId)
  const { id, sourceId, closed } = bill
  const terms = store.tenantContracts.get(sourceId) ?? store.checkIns.get(sourceId)
  const isRefused = awaitsContract(store, bill) && wasRefused(approvalOf(store, sourceId))
  return closed !== 'void' && !(isRefused && terms?.plannedBillIds.includes(id))
}

export function receiptStatus(store: Store, coupon: HeldCoupon): ReceiptStatus {
  if (isSpent(store, coupon)) return ReceiptStatus.used
  const reopened = store.bills.get(coupon.returnedFrom)
  if (reopened && stateOf(store, reopened).status === BillStatus.unsettled) return ReceiptStatus.unused
  if (store.couponIssues.get(coupon.couponId)?.status === CouponStatus.invalid) return ReceiptStatus.invalid
  return lastDay(coupon) < today(store) ? ReceiptStatus.expired : ReceiptStatus.unused
}

/** Those that can still be used. */
export const heldCoupons = (store: Store, tenantId: string, phone: string): HeldCoupon[] =>
  store.heldCoupons
    .by('phone', phone)
    .filter(coupon => coupon.tenantId === tenantId && receiptStatus(store, coupon) === ReceiptStatus.unused)

const sumOf = (lines: CouponQuery['detailList']): Fen =>
  Math.max(
    lines.reduce((sum, { money, feeDirection }) => sum + (feeDirection === FeeDirection.receive ? money : -money), 0),
    0,
  )

/** A condition about something that the query doesn't tell counts as met. */
function fails(rule: CouponRule, coupon: HeldCoupon, query: CouponQuery, now: number): boolean {
  const { price, periodMonth, signType, signTime, beginTime, endTime, transactionChannel } = query
  const { rentalFeeRange: rents, signTimeRange: signed, validPeriod: valid } = rule
  const channel = dictionaryEntries('transactionChannel').find(({ id }) => id === transactionChannel)?.name
  return [
    rule.useTime &&
      rule.useTime.type !== 1 &&
      formatDate(now).slice(0, 7) === formatDate(coupon.receivedAt).slice(0, 7),
    rule.payOverAmount && sumOf(query.detailList) < Number(rule.payOverAmount.amount),
    rule.stayOverDays && beginTime && daysBetween(beginTime, now) < Number(rule.stayOverDays.overDays),
    rule.signDays && beginTime && endTime && daysBetween(beginTime, endTime) + 1 < Number(rule.signDays.days),
    rule.payPeriod && periodMonth && !rule.payPeriod.periodList.includes(PERIODS.indexOf(periodMonth) + 1),
    rule.signType && signType && !rule.signType.typeList.includes(signType),
    rule.dealChannel && channel && !rule.dealChannel.some(({ name }) => name === channel),
    rents && price !== undefined && (price < Number(rents.amountMin) || price > (rents.amountMax ?? Infinity)),
    signed && signTime && !isWithinDays(signTime, signed.beginTime, signed.endTime),
    valid && !isWithinDays(now, valid.beginTime, valid.endTime),
  ].some(Boolean)
}

export function offerCoupons(store: Store, tenantId: string, query: CouponQuery): CouponOffer {
  const most = (kind: CouponKind) => sumOf(query.detailList.filter(line => covers(kind, line.feeSubjectId)))
  const coupons = heldCoupons(store, tenantId, query.phone).map((held): OfferedCoupon => {
    const { tenantId: _tenantId, phone: _phone, houseIds, ...coupon } = held
    const { discountType, discountMethod, discountValue } = coupon
    const base = most(discountType)
    const worth = {
      [CouponMethod.amount]: discountValue,
      [CouponMethod.rate]: Math.round(base * (1 - discountValue / 1000)),
      [CouponMethod.hours]: 0,
    }[discountMethod]
    return {
      ...coupon,
      discountedPrice: worth,
      actualDiscountedPrice: Math.min(worth, base),
      disableType: query.usedIdList?.includes(coupon.id) ? ON_ANOTHER_BILL : undefined,
      hitRuleConfig: [
        ...(houseIds && !houseIds.includes(query.houseId ?? '') ? [{ houseDisable: true }] : []),
        ...coupon.ruleConfig.filter(rule => fails(rule, held, query, store.now())),
        ...(base ? [] : [{ discountType }]),
      ],
    }
  })
  const usable = coupons.filter(coupon => !coupon.disableType && !coupon.hitRuleConfig!.length)
  return {
    unusedCouponList: usable,
    unavailableCouponList: coupons.filter(coupon => !usable.includes(coupon)),
    optimalIdList: bestOf(usable).map(({ id }) => id),
    discountAmountList: [CouponKind.all, CouponKind.rent, CouponKind.energy, CouponKind.service].map(most),
  }
}

/** Each coupon is tried as the first, with the most valuable ones that go with it. */
function bestOf(usable: OfferedCoupon[]): OfferedCoupon[] {
  const worth = (coupons: OfferedCoupon[]) => coupons.reduce((sum, coupon) => sum + coupon.actualDiscountedPrice, 0)
  const ranked = usable.toSorted((one, other) => other.actualDiscountedPrice - one.actualDiscountedPrice)
  const sets = ranked.map(first => ranked.reduce((set, next) => (canJoin(next, set) ? [...set, next] : set), [first]))
  return sets.toSorted((one, other) => worth(other) - worth(one))[0] ?? []
}
