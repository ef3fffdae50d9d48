/*
 * Reduces a room's record to what a board cell draws: one of four states with its name, the corner
 * badges, and a row of device and work order icons. The states and badges are read from the room
 * alone, while the icons also need the battery mark. Icons carry tone names, which the colour
 * table maps to hex values. The types tie each icon name to the tones listed for it, so a new
 * combination has to be entered in that list first.
 */
import { RoomStatus } from '../codes'
import type { RoomCell, RoomDoorLock, RoomMeter } from '../api/board'
import { OnlineStatus, ValveStatus } from '@/areas/devices/codes'

/** How a room stands, in the words and colours of every board. */
export type RoomState = 'free' | 'let' | 'due' | 'off'

const names: Record<RoomState, string> = { free: '空置', let: '已租', due: '配置', off: '关闭' }

type Standing = Pick<RoomCell, 'status'> & { checkInInfo?: { houseCheckInId?: string } }

/**
 * Statuses are tested one by one, and one that matches none of them ends as 'off'.
 */
export function roomState({ status, checkInInfo }: Standing): RoomState {
  if (status === RoomStatus.vacant) return 'free'
  // Living there counts as let only with a check-in id; without one the room still shows as free.
  if (status === RoomStatus.livedIn) return checkInInfo?.houseCheckInId ? 'let' : 'free'
  if (status === RoomStatus.let) return 'let'
  return status === RoomStatus.configuring ? 'due' : 'off'
}

export const roomStateName = (room: Standing): string => names[roomState(room)]

/**
 * The order here is the order on the cell, since filtering keeps it. A room with both
 * isBillOverdue and isBook at 1 shows 欠, then 订.
 */
const badges = [
  { flag: 'isBillOverdue', text: '欠', tone: 'overdue' },
  { flag: 'isLocked', text: '锁', tone: 'off' },
  { flag: 'isBook', text: '订', tone: 'due' },
] as const

/** What a cell says in its corner, the most pressing first. */
export const roomBadges = (room: Pick<RoomCell, 'isBillOverdue' | 'isLocked' | 'isBook'>) =>
  badges.filter(({ flag }) => room[flag] === 1).map(({ text, tone }) => ({ text, tone }))

export const deviceColours = {
  blue: '#3377ff',
  green: '#03c683',
  orange: '#ffa036',
  red: '#fb4246',
  grey: '#777777',
  none: '#bbbbbb',
}
export type DeviceTone = keyof typeof deviceColours

export interface DeviceIcon {
  name: 'lock' | 'zap' | 'droplet' | 'wrench' | 'brush-cleaning' | 'package'
  tone: DeviceTone
}

/** What a cell can show of its room: the icons, and the colours that each may have. */
export const cellIcons = {
  lock: ['none', 'grey', 'blue', 'red'],
  zap: ['none', 'grey', 'orange', 'red'],
  droplet: ['none', 'grey', 'green', 'red'],
  wrench: ['blue'],
  'brush-cleaning': ['green'],
  package: ['orange'],
} as const satisfies Record<DeviceIcon['name'], readonly DeviceTone[]>
type CellIcons = typeof cellIcons
/**
 * A union with one member per icon name, so a wrench in red doesn't compile although both words
 * are valid by themselves.
 */
export type CellIcon = {
  [Name in keyof CellIcons]: { name: Name; tone: CellIcons[Name][number] }
}[keyof CellIcons]

function lockIcon(lock: RoomDoorLock | undefined, lowBattery: number): CellIcon[] {
  if (!lock?.id) return [{ name: 'lock', tone: 'none' }]
  if (lock.onlineStatus !== OnlineStatus.online) return [{ name: 'lock', tone: 'grey' }]
  // The mark itself is included: at 20, power 20 is red and 21 is blue. Unknown power stays blue.
  const isLow = lock.power !== undefined && lock.power <= lowBattery
  return [{ name: 'lock', tone: isLow ? 'red' : 'blue' }]
}

/**
 * The type parameter keeps the literal tone passed in, such as 'orange', so that the result still
 * fits the icon it is used for. A status that is missing or not named here gives red.
 */
function meterTone<Supplied>(meter: RoomMeter | undefined, supplied: Supplied): Supplied | 'none' | 'grey' | 'red' {
  if (!meter) return 'none'
  if (meter.valveStatus === ValveStatus.cutOff) return 'grey'
  return meter.valveStatus === ValveStatus.normal || meter.valveStatus === ValveStatus.open ? supplied : 'red'
}

type Equipped = Pick<
  RoomCell,
  'doorLock' | 'electricMeter' | 'waterMeter' | 'isRepairUndone' | 'isCleanUndone' | 'isDistributionUndone'
>

/** Lock and meters, always in the same places, then the work orders that are open. A lock at `lowBattery` percent or below is low. */
export function deviceIcons(room: Equipped, lowBattery: number): CellIcon[] {
  // The number is 1 while the order is open, and such orders alone add their icon.
  const orders: [done: number, icon: CellIcon][] = [
    [room.isRepairUndone, { name: 'wrench', tone: 'blue' }],
    [room.isCleanUndone, { name: 'brush-cleaning', tone: 'green' }],
    [room.isDistributionUndone, { name: 'package', tone: 'orange' }],
  ]
  // The first three entries are there even without a device, in tone 'none', so a row has three to
  // six icons.
  return [
    ...lockIcon(room.doorLock, lowBattery),
    { name: 'zap', tone: meterTone(room.electricMeter, 'orange') },
    { name: 'droplet', tone: meterTone(room.waterMeter, 'green') },
    ...orders.filter(([isOpen]) => isOpen === 1).map(([, icon]) => icon),
  ]
}
