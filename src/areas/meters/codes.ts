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
