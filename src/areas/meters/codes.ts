import type { CodeOf } from '@/core/codes'

/** A water meter's `meterType`. */
export const WaterKind = { cold: 1, hot: 2, reclaimed: 3 } as const
export type WaterKind = CodeOf<typeof WaterKind>

export const waterKindNames: Record<WaterKind, string> = {
  [WaterKind.cold]: '冷水表',
  [WaterKind.hot]: '热水表',
  [WaterKind.reclaimed]: '中水表',
}

export const PaymentMode = { prepaid: 1, postpaid: 2, free: 3 } as const
export type PaymentMode = CodeOf<typeof PaymentMode>

export const paymentModeNames: Record<PaymentMode, string> = {
  [PaymentMode.prepaid]: '预付费',
  [PaymentMode.postpaid]: '后付费',
  [PaymentMode.free]: '不计费',
}

export type MeterKind = 'electric' | 'water'

/** An electric meter's `meterType`. */
export const MeterRole = { main: 1, sub: 2, outdoorUnit: 3 } as const
export type MeterRole = CodeOf<typeof MeterRole>

/** A Lumio meter's `type`. */
export const MeterModel = { bluetooth: 201, wifi: 202, wired: 206, collector: 299, water: 301 } as const

/** `priceMode`: one price, or one for each time of day. */
export const PriceMode = { flat: 0, multiRate: 1 } as const

/** `billingMethod`: what is read off a meter. */
export const BillingMethod = { balance: 1, counter: 2, money: 3 } as const

/** `pubAllocationMode`: how the rooms share what their public area uses. */
export const AllocationMode = { none: 0, byMainMeter: 2, separately: 3 } as const

export const allocationModeNames: Record<number, string> = {
  [AllocationMode.separately]: '独立分摊',
  [AllocationMode.byMainMeter]: '总表分摊',
  [AllocationMode.none]: '不分摊',
}
