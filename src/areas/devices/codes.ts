import type { CodeOf, StateLooks } from '@/core/codes'

/** Of locks, meters and every other device. */
export const OnlineStatus = { online: 1, offline: 2 } as const
export type OnlineStatus = CodeOf<typeof OnlineStatus>
export const onlineStates: StateLooks<OnlineStatus> = {
  [OnlineStatus.online]: { text: '在线', tone: 'let' },
  [OnlineStatus.offline]: { text: '离线', tone: 'off' },
}

/** Whether a meter lets power or water through. */
export const ValveStatus = { notReported: -1, normal: 0, open: 1, cutOff: 2 } as const
export type ValveStatus = CodeOf<typeof ValveStatus>

/** `runtimeMode`: whether a vendor's devices keep their own accounts, or the platform does it for them. */
export const RuntimeMode = { device: 0, platform: 9 } as const

/** The `mode` of a Yimaxinnuo account. The standard edition has no list of devices: their codes are typed. */
export const Edition = { customised: 1, standard: 3 } as const

/** What the guidance on a vendor's account explains. */
export const GuidanceType = { credentials: 1, runtimeMode: 2 } as const

/** `syncStatus` of a key or a pass: whether its last change has reached the device. */
export const SyncStatus = { behind: 0, synced: 1 } as const
