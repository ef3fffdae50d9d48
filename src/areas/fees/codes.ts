import type { CodeOf } from '@/core/codes'

/** A fee's `type`: how its amount comes about. */
export const AmountRule = { fixed: 1, percentOfRent: 2, automatic: 3 } as const
export type AmountRule = CodeOf<typeof AmountRule>

/** The same in a framework contract, as `amountType`. */
export const FrameworkAmount = { fixed: 1, percent: 2, setOnSigning: 9 } as const
export type FrameworkAmount = CodeOf<typeof FrameworkAmount>

export const DiscountType = { amountOff: 1, tenths: 2 } as const
export type DiscountType = CodeOf<typeof DiscountType>

/** The values of a fee's `periodMonth` that are no number of months. */
export const PayCycle = { once: 99, withRent: 100, withFirstBill: 101 } as const
/** Whether a fee is charged period by period, and not once. */
export const isRecurring = ({ periodMonth = PayCycle.once }: { periodMonth?: number }): boolean =>
  periodMonth <= 12 || periodMonth === PayCycle.withRent

export const FeeBearer = { occupant: 1, tenant: 2, custom: 9 } as const
export type FeeBearer = CodeOf<typeof FeeBearer>

/** Stands in the remark of a quit's cleaning fee, by which the line is known when it comes back. */
export const CLEANING_FEE = '退租加收保洁费'

/** As `bearPercent`, which counts hundredths of a percent. */
export const WHOLE_SHARE = 10_000
