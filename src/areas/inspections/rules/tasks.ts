/*
 * Holds the rules for inspection tasks: whether one is open, what a round's result is, what still
 * blocks its completion, and which statuses a filter choice asks for. The item rules flatten the
 * groups first, so one abnormal item makes the whole result abnormal.
 */
import { isOneOf } from '@/core/menu'
import type { Inspector, ItemGroup } from '../api'
import { Finding, PhotoNeed, TaskStatus } from '../codes'
import type { PhotoRule } from './decisions'

export const isOpen = ({ status }: { status: TaskStatus }) => isOneOf(status, TaskStatus.pending, TaskStatus.overdue)

export const abnormalItems = (groups: readonly ItemGroup[]) =>
  groups.flatMap(({ list }) => list).filter(({ normalType }) => normalType === Finding.abnormal)

export const resultOf = (groups: readonly ItemGroup[]) =>
  abnormalItems(groups).length ? Finding.abnormal : Finding.normal

/**
 * Why a room's round can't be completed yet, and the first item that lacks something. A text that names items stays
 * until it has been read.
 */
export function roundProblem(groups: readonly ItemGroup[], { configType }: PhotoRule) {
  const items = groups.flatMap(({ list }) => list)
  // Unseen items are looked for before the photo rule, so they block under any setting.
  const unseen = items.find(({ normalType }) => !normalType)
  if (unseen) {
    // The text names the groups with gaps, while `item` is the first unseen item itself.
    const open = groups.filter(({ list }) => list.some(({ normalType }) => !normalType))
    return { text: `${open.map(({ name }) => name).join('、')}尚未巡房，无法完成巡房~`, stays: true, item: unseen }
  }
  if (configType === PhotoNeed.none) return undefined
  const needsAll = configType === PhotoNeed.everyItem
  // Under `abnormalItems` a normal item without photos passes.
  const unproven = (needsAll ? items : abnormalItems(groups)).find(({ picList }) => !picList.length)
  if (!unproven) return undefined
  return needsAll
    ? { text: '所有巡房必需上传照片', stays: false, item: unproven }
    : { text: `巡房项：${unproven.name}异常，需要上传图片哦~`, stays: true, item: unproven }
}

export const namesOf = (inspectors: readonly Inspector[]) =>
  inspectors.flatMap(({ inspectorName }) => inspectorName || []).join('、')

/**
 * Accepts eleven digits starting with 13 to 19, or the same with one leading 0.
 */
export const isInspectorPhone = (phone: string) => /^0?1[3-9]\d{9}$/.test(phone)

/** The states that the filter offers; where there are two, each can be asked for alone. */
export const statusChoices: readonly { name: string; caption: string; states: [TaskStatus, string?][] }[] = [
  { name: '全部', caption: '', states: [] },
  {
    name: '待巡房',
    caption: '待巡检',
    states: [
      [TaskStatus.pending, '时效内'],
      [TaskStatus.overdue, '超时'],
    ],
  },
  {
    name: '已巡房',
    caption: '已巡检',
    states: [
      [TaskStatus.done, '按时'],
      [TaskStatus.doneLate, '超时'],
    ],
  },
  { name: '取消巡房', caption: '取消巡检', states: [[TaskStatus.cancelled]] },
]

export interface StatusChoice {
  index: number
  ticked: readonly TaskStatus[]
}

export function statusCriteria({ index, ticked }: StatusChoice) {
  const { caption, states } = statusChoices[index]!
  // Ticks that don't belong to the chosen entry are ignored. If none remain, all its states are
  // asked for: index 2 with 3 ticked gives 3, with nothing ticked 3 and 4.
  const narrowed = states.filter(([status]) => ticked.includes(status))
  return {
    statusList: (narrowed.length ? narrowed : states).map(([status]) => status).sort(),
    caption: narrowed.length ? `${caption}(${narrowed.map(([, name]) => name).join('、')})` : caption,
  }
}
