/*
 * Turns a room's record into the short texts and icon tones that a vacancy list shows. One
 * function flattens a group into its rooms; the others each take a few fields of a room and work
 * independently, without shared state or an order of calls. Nearly all fields are optional, so
 * each function has its own fallback for a missing value. The icons start from the tones of
 * `deviceIcons`, which are then narrowed.
 */
import type { HouseRow } from '@/areas/houses/api/board'
import { GenderRequirement, HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'
import { deviceIcons, type DeviceIcon, type DeviceTone } from '@/areas/houses/rules/roomCell'
import { OnlineStatus } from '@/areas/devices/codes'
import type { StateLook } from '@/core/codes'
import { formatDay } from '@/core/date'
import type { VacancyGroup } from '../api'

// What cards and rows say about a room that can be let now or soon.

type Room<Field extends keyof HouseRow> = Partial<Pick<HouseRow, Field>>

/**
 * A unit's own rooms come before those of its floors, and a missing list counts as empty.
 */
export const roomsOf = ({ typeGroupList }: VacancyGroup): HouseRow[] =>
  typeGroupList.flatMap(unit => [unit, ...(unit.floorGroupList ?? [])]).flatMap(part => part.houseRoomList ?? [])

export function vacantRoomName(
  room: Room<'houseType' | 'rentalMode' | 'roomName' | 'doorplate' | 'fullRoomName' | 'roomTypeName' | 'roomLevelName'>,
): string {
  const { houseType, rentalMode, roomName = '', fullRoomName = '', roomTypeName, roomLevelName } = room
  if (houseType !== HouseType.centralized)
    return houseType === HouseType.shared && roomLevelName ? `${fullRoomName}(${roomLevelName})` : fullRoomName
  // With doorplate "301", room name "A" and type "Std", letting by room gives "301 • A-Std"; an
  // empty part takes its dot with it.
  const name = rentalMode === RentalMode.byRoom ? [room.doorplate, roomName].filter(Boolean).join(' • ') : roomName
  return roomTypeName ? `${name}-${roomTypeName}` : name
}

type Standing = Room<'status' | 'isContractBeExpired' | 'vacantDays' | 'renterRemainingDays' | 'isBook'>

export function vacancyState({ status, isContractBeExpired, vacantDays }: Standing): StateLook {
  // A let room that isn't expired is taken to be nearing its end, whatever days remain.
  if (status === RoomStatus.let)
    return isContractBeExpired ? { text: '已到期', tone: 'overdue' } : { text: '预到期', tone: 'due' }
  if (status === RoomStatus.configuring) return { text: '配置中', tone: 'due' }
  // Zero or unknown days show no number; -2 is shown as 0.
  return { text: vacantDays ? `空置${Math.max(vacantDays, 0)}天` : '空置', tone: 'free' }
}

/** What stands in the way of letting the room today. */
export function vacancyTip({
  status,
  isContractBeExpired,
  renterRemainingDays,
  isBook,
}: Standing): StateLook | undefined {
  // A booking comes first, so it hides even an expired lease.
  if (isBook) return { text: '有预定', tone: 'due' }
  if (status !== RoomStatus.let) return undefined
  if (isContractBeExpired) return { text: '租约已到期', tone: 'overdue' }
  return renterRemainingDays ? { text: `${renterRemainingDays}天内到期`, tone: 'due' } : undefined
}

/**
 * A requirement without an entry here gives undefined, which `roomFacts` filters out.
 */
const genderLimits: Record<number, string> = { [GenderRequirement.men]: '限男', [GenderRequirement.women]: '限女' }

/** "3室1厅", "南-14㎡" and "限女". */
export function roomFacts(room: Room<'room' | 'livingRoom' | 'orientationName' | 'houseArea' | 'genderRequire'>) {
  const { livingRoom, orientationName, genderRequire = GenderRequirement.none } = room
  return [
    `${room.room ?? 0}室${livingRoom ? `${livingRoom}厅` : ''}`,
    `${orientationName ? `${orientationName}-` : ''}${room.houseArea ?? 0}㎡`,
    genderLimits[genderRequire],
  ].filter(Boolean)
}

/** Until when the company has the house, or else whose it is. */
export function ownerLine(room: Room<'hbizOwnerEndTime' | 'apartmentName'>, maySeeOwnerEnd: boolean): string {
  // The permission masks only the date; without one, the company's name is shown to everybody.
  if (!room.hbizOwnerEndTime) return `所在公司：${room.apartmentName || '-'}`
  return `${maySeeOwnerEnd ? formatDay(room.hbizOwnerEndTime) || '-' : '****'}(业主到期)`
}

function lockTone({ doorLock }: Pick<HouseRow, 'doorLock'>, lowBattery: number): DeviceTone {
  // An unknown charge doesn't count as low. With a limit of 20, an online lock at 15 is red and
  // one at 20 green.
  const isLow = doorLock?.power !== undefined && doorLock.power < lowBattery
  if (doorLock?.onlineStatus === OnlineStatus.online) return isLow ? 'red' : 'green'
  return doorLock?.onlineStatus === OnlineStatus.offline ? 'red' : 'grey'
}

/** The icons of the boards, but only in green and red: before a viewing it counts whether a device works. */
export function readinessIcons(room: Parameters<typeof deviceIcons>[0], lowBattery: number): DeviceIcon[] {
  return deviceIcons(room, lowBattery).map(({ name, tone }) => {
    if (tone === 'none') return { name, tone }
    if (name === 'lock') return { name, tone: lockTone(room, lowBattery) }
    // Grey turns red here, and any other tone but red turns green.
    if (name === 'zap' || name === 'droplet') return { name, tone: tone === 'grey' || tone === 'red' ? 'red' : 'green' }
    return { name, tone }
  })
}
