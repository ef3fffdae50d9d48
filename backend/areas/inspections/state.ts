// How a task stands follows from its rounds and the calendar.
import type { Inspector, ItemGroup } from '@/areas/inspections/api'
import { Finding, TaskStatus } from '@/areas/inspections/codes'
import { daysBetween } from '@/core/date'
import { addDays, today } from '../../clock'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import type { Home, Room } from '../houses/model'
import { isHome, isLettable } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import type { Assignee, FoundGroup, Round, Task } from './model'

/**
 * Items are parted by spaces, so an item's name cannot contain one: `上下水 卫生状况` becomes two items.
 */
const toGroups = (groups: Record<string, string>): FoundGroup[] =>
  Object.entries(groups).map(([name, items]) => ({ name, list: items.split(' ').map(item => ({ name: item })) }))

const inRoom = toGroups({ 用电安全: '插座与线路 违规电器', 房屋状况: '门窗与门锁 墙面与地面 家具家电' })
const inSharedPart = toGroups({ 消防与燃气: '灭火器与烟感 燃气管线 疏散通道', 厨卫: '上下水 卫生状况' })
/**
 * The lists are built once and shared by all rooms, so findings have to go into copies.
 */
const inWholeHouse = [...inSharedPart, ...inRoom]

/** What an inspector looks at; in the company's console it would be set there. */
export const itemsOf = (room: Room): FoundGroup[] =>
  !isLettable(room) ? inSharedPart : isHome(room) ? inWholeHouse : inRoom

export const withPhotos = (store: Store, groups: readonly FoundGroup[]): ItemGroup[] =>
  groups.map(({ name, list }) => ({
    name,
    list: list.map(({ fileIds, ...item }) => ({ ...item, picList: filesByIds(store, fileIds) })),
  }))

/**
 * The number given for the job goes before the employee's own.
 */
export function toInspector(store: Store, { empId, phone }: Assignee): Inspector {
  const staff = staffOf(store, empId)
  return { inspectorId: empId, inspectorName: staff.name, inspectorPhone: phone ?? staff.phone }
}

/**
 * A house without a regular inspector holds an empty id, which gives an empty list here.
 */
export const regularInspectors = ({ inspectorId, inspectorPhone }: Home): Assignee[] =>
  inspectorId ? [{ empId: inspectorId, phone: inspectorPhone }] : []

export const roomsOf = (store: Store, task: Task) => store.houses.rooms.by('home', task.homeId)
export const roundOf = (task: Task, roomId: string) => task.rounds.find(round => round.roomId === roomId)

/** Rooms come and go while a task is open: it is done when those that there are have been gone through. */
export function finishTimeOf(store: Store, task: Task): number | undefined {
  // `every` is true for an empty list, so without the length check a house with no rooms left
  // would count as inspected. If one of two rooms is done and the other is deleted, the task is
  // done as of the first one's round. A stored `finishTime` wins, so a room added later does not
  // reopen the task.
  const isThrough = task.rounds.length > 0 && roomsOf(store, task).every(({ id }) => roundOf(task, id))
  return task.finishTime ?? (isThrough ? task.rounds.at(-1)!.finishTime : undefined)
}

/**
 * A task that was finished keeps its standing when its house is deleted; an unfinished one counts
 * as cancelled.
 */
export const cancelReasonOf = (store: Store, task: Task) =>
  task.cancelReason ?? (task.finishTime || roomsOf(store, task).length ? undefined : '房源已删除')

/** Of the task, or with a room's `finishTime` of that room. */
export function statusOf(store: Store, task: Task, finishTime = finishTimeOf(store, task)): TaskStatus {
  // The last day belongs to the task in full, so lateness starts at the following midnight.
  // Finished work is measured by its finish, open work by the present.
  const isLate = (finishTime ?? store.now()) >= addDays(task.end, 1)
  if (finishTime) return isLate ? TaskStatus.doneLate : TaskStatus.done
  if (cancelReasonOf(store, task)) return TaskStatus.cancelled
  return isLate ? TaskStatus.overdue : TaskStatus.pending
}

/**
 * Overdue tasks are open too; only finishing or cancelling closes one.
 */
export const openTaskOf = (store: Store, homeId: string) =>
  store.inspections.tasks.by('home', homeId).find(task => !finishTimeOf(store, task) && !cancelReasonOf(store, task))

/**
 * An end two days back gives -2 and reads `已超时2天`; today gives 0.
 */
export function timeOutTipOf(store: Store, { end }: Task): string {
  const days = daysBetween(today(store), end)
  return days < 0 ? `已超时${-days}天` : days === 0 ? '今天到期' : `剩余${days}天`
}

/**
 * One abnormal item in one room is enough; without rounds the result is normal.
 */
export const resultOfRounds = (rounds: readonly Round[]): Finding =>
  rounds.some(({ groups }) => groups.some(({ list }) => list.some(item => item.normalType === Finding.abnormal)))
    ? Finding.abnormal
    : Finding.normal
