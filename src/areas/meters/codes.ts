import type { CodeOf } from '@/core/codes'

/** A water meter's `meterType`. */
export const WaterKind = { cold: 1, hot: 2, reclaimed: 3 } as const
export type WaterKind = CodeOf<typeof WaterKind>
