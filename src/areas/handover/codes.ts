import type { CodeOf } from '@/core/codes'

export const HandoverScene = { moveIn: 1, moveOut: 2 } as const
export type HandoverScene = CodeOf<typeof HandoverScene>

/** `valueType`: what a line's value is. */
export const ValueType = { balance: 1, reading: 2, amount: 3, count: 4 } as const
export type ValueType = CodeOf<typeof ValueType>

export const DamageLevel = { repair: 1, compensation: 2 } as const
export type DamageLevel = CodeOf<typeof DamageLevel>

/** A meter line's `name` is its kind. */
export const MeterName = {
  electric: '电表',
  water: '水表',
  gas: '燃气表',
  reclaimedWater: '中水表',
  hotWater: '热水表',
} as const
export type MeterName = (typeof MeterName)[keyof typeof MeterName]

/** The `brand` of a meter that somebody has to go and read. */
export const NOT_SMART = 0

/** The `subBizType` of the signed sheet, which stands apart from a handover's photos. */
export const SIGNED_SHEET = 6

/** `billType`: where the lines of a settled handover go. */
export const Billing = { ownBill: 1, merged: 2 } as const
export type Billing = CodeOf<typeof Billing>
