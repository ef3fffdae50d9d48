/*
 * Decides what can be done with an entrance guard and with a pass, and works out the end and the
 * length of a pass. Both menus are plain tables that `buildMenu` narrows by the marks held and,
 * for passes, by the pass's state. The date functions are pure and take moments in milliseconds.
 */
import { addMonthsWithinMonth, DAY, daysBetween } from '@/core/date'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import type { Pass } from '../api'
import { PassStatus } from '../codes'

export type GuardOperation = 'open' | 'grant' | 'sync' | 'maintainer' | 'remark' | 'unbind'

/**
 * `sync` and `remark` name no marks, so they don't depend on a right.
 */
const guardMenu: readonly MenuEntry<object, GuardOperation>[] = [
  { type: 'open', name: '远程开门', icon: 'door-open', sort: 1, marks: ['mk_smartDevices_entranceGuard_yckm'] },
  { type: 'grant', name: '添加授权', icon: 'user-plus', sort: 2, marks: ['mk_smartDevices_entranceGuard_mjsq'] },
  { type: 'sync', name: '同步', icon: 'refresh-cw', sort: 3 },
  {
    type: 'maintainer',
    name: '修改维护人',
    icon: 'user-cog',
    sort: 4,
    marks: ['mk_smartDevices_entranceGuard_xgmjwhr'],
  },
  { type: 'remark', name: '备注', icon: 'pencil', sort: 5 },
  { type: 'unbind', name: '解绑', icon: 'unlink', sort: 6, marks: ['mk_smartDevices_entranceGuard_jb'] },
]

/**
 * No entry has a `when`, so an empty object serves as the state.
 */
export const guardOperations = (marks: HeldMarks) => buildMenu(guardMenu, {}, marks)

export type PassOperation = 'invite' | 'upload' | 'freeze' | 'unfreeze' | 'enterAgain' | 'delete'

type State = Pick<Pass, 'authStatus'>
/**
 * Makes a condition for `when`: it takes the states first and the pass later, so the table can
 * list states in place.
 */
const isIn =
  (...states: PassStatus[]) =>
  ({ authStatus }: State) =>
    isOneOf(authStatus, ...states)

/**
 * Inviting and uploading wait for a face, entering again needs an active pass, and freezing and
 * unfreezing exclude each other. `delete` has no condition and is all that an expired pass offers.
 */
const passMenu: readonly MenuEntry<State, PassOperation>[] = [
  {
    type: 'invite',
    name: '提醒录入人脸',
    icon: 'bell',
    sort: 1,
    marks: ['mk_smartDevices_entranceGuard_txlrrl'],
    when: isIn(PassStatus.awaitsFace),
  },
  {
    type: 'upload',
    name: '上传人脸照片',
    icon: 'upload',
    sort: 2,
    marks: ['mk_smartDevices_entranceGuard_scrlzp'],
    when: isIn(PassStatus.awaitsFace),
  },
  {
    type: 'freeze',
    name: '冻结',
    icon: 'snowflake',
    sort: 3,
    marks: ['mk_smartDevices_entranceGuard_dj'],
    when: isIn(PassStatus.upcoming, PassStatus.active),
  },
  {
    type: 'unfreeze',
    name: '解冻',
    icon: 'sun',
    sort: 4,
    marks: ['mk_smartDevices_entranceGuard_jd'],
    when: isIn(PassStatus.frozen),
  },
  {
    type: 'enterAgain',
    name: '重新录入人脸',
    icon: 'scan-face',
    sort: 5,
    marks: ['mk_smartDevices_entranceGuard_cxlrrl'],
    when: isIn(PassStatus.active),
  },
  { type: 'delete', name: '删除', icon: 'trash-2', sort: 6, marks: ['mk_smartDevices_entranceGuard_scrlsq'] },
]

/**
 * Needs only `authStatus`, so a whole `Pass` or a bare state will do.
 */
export const passOperations = (pass: State, marks: HeldMarks) => buildMenu(passMenu, pass, marks)

/** The same time of day so many months later, less a day; a day that the month lacks becomes its last. */
export const passEnd = (start: number, months: number): number =>
  start + (daysBetween(start, addMonthsWithinMonth(start, months)) - 1) * DAY

/** "3天2小时"; empty unless the end lies after the start. */
export function lengthOfPass(start: number | undefined, end: number | undefined): string {
  // A start or end of 0 counts as not given.
  if (!start || !end || end <= start) return ''
  // 360,000 ms are a tenth of an hour, so this rounds to one decimal: 90 minutes give 1.5.
  const hours = Math.round((end - start) / 360_000) / 10
  // Up to and including two days the length stays in hours and keeps its decimal.
  if (hours <= 48) return `${hours}小时`
  // Beyond that only whole hours are told: 74.5 hours leave 2.5 over three days, shown as 3天2小时.
  // Exactly 72 leave 0, and the hours are omitted: 3天.
  const rest = Math.floor(hours % 24)
  return `${Math.floor(hours / 24)}天${rest ? `${rest}小时` : ''}`
}
