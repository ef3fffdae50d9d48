import type { CodeOf } from '@/core/codes'

/** Of locks, meters and every other device. */
export const OnlineStatus = { online: 1, offline: 2 } as const
export type OnlineStatus = CodeOf<typeof OnlineStatus>

/** Whether a meter lets power or water through. */
export const ValveStatus = { notReported: -1, normal: 0, open: 1, cutOff: 2 } as const
export type ValveStatus = CodeOf<typeof ValveStatus>

/** `locationType`: what an entrance guard stands in front of. */
export const GuardPlace = { community: 1, building: 2, unit: 3 } as const
export type GuardPlace = CodeOf<typeof GuardPlace>
