/*
 * Ties each kind of device to the noun that a refused binding is explained with and to its number
 * in `deviceType`.
 */
import type { CodeOf } from '@/core/codes'
export type DeviceKind = 'lock' | 'electric' | 'water'

export const deviceNouns: Record<DeviceKind, string> = { lock: '门锁', electric: '电表', water: '水表' }

/** `deviceType`: what a house lacks. */
export const DeviceType = { lock: 1, electric: 2, water: 3 } as const
export type DeviceType = CodeOf<typeof DeviceType>

export const MOST_SUB_METERS = 6
