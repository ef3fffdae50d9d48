import type { CodeOf } from '@/core/codes'
import type { FieldSetting } from '@/core/fieldConfig'

/** `payPattern`: the rule for the day on which a period's rent is due. `payPatternValue` holds its number. */
export const PayPattern = {
  daysBefore: 1,
  dayOfMonth: 2,
  dayOfMonthBefore: 3,
  monthBefore: 4,
  dayOfMonthAfter: 5,
  daysAfter: 6,
} as const
export type PayPattern = CodeOf<typeof PayPattern>

/** As `periodMonth`: the whole rent is paid at once. */
export const PAID_AT_ONCE = 99

/** As `depositMonth`: the deposit is an amount of its own, not a number of rents. */
export const AMOUNT_OF_ITS_OWN = 90

/** `zeroRentPeriod`: where a part of a month is billed by itself. */
export const Scattered = { before: 1, after: 2, both: 3, none: 4 } as const
export type Scattered = CodeOf<typeof Scattered>

/** `freePeriodPosition`: the rent-free time lies within the term, or lengthens it. */
export const FreePosition = { inside: 1, after: 2 } as const
export type FreePosition = CodeOf<typeof FreePosition>
/** Where a department puts it. */
export const usualFreePosition = (setting: FieldSetting<number> | undefined): FreePosition =>
  Number(setting?.default) === FreePosition.after ? FreePosition.after : FreePosition.inside

/** `downPaymentBillDate`: when the first bills are due. */
export const FirstBillDay = { onBegin: 1, onSigning: 2, byPattern: 3 } as const
export type FirstBillDay = CodeOf<typeof FirstBillDay>

/** Groups of a plan that aren't named after a fee. */
export const GroupName = { deposit: '押金', rent: '租金', refund: '退款' } as const
