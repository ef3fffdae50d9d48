import type { CodeOf, StateLooks } from '@/core/codes'

/** What was found of one item, or of a whole round. */
export const Finding = { normal: 1, abnormal: 2 } as const
export type Finding = CodeOf<typeof Finding>
export const findings = [
  { id: Finding.normal, name: '正常' },
  { id: Finding.abnormal, name: '异常' },
] as const
export const findingLooks: StateLooks<Finding> = {
  [Finding.normal]: { text: '正常', tone: 'let' },
  [Finding.abnormal]: { text: '异常', tone: 'overdue' },
}

export const RecordStatus = { valid: 1, invalid: 2 } as const
export type RecordStatus = CodeOf<typeof RecordStatus>
export const recordStates: StateLooks<RecordStatus> = {
  [RecordStatus.valid]: { text: '正常', tone: 'info' },
  [RecordStatus.invalid]: { text: '无效', tone: 'off' },
}

export const TaskStatus = { pending: 1, overdue: 2, doneLate: 3, done: 4, cancelled: 5 } as const
export type TaskStatus = CodeOf<typeof TaskStatus>

/** The inspections' own screens say "巡房" where a house's records say "巡检". */
export const taskStates = (verb: '巡房' | '巡检' = '巡房'): StateLooks<TaskStatus> => ({
  [TaskStatus.pending]: { text: `待${verb}`, tone: 'due' },
  [TaskStatus.overdue]: { text: `超时未${verb}`, tone: 'overdue' },
  [TaskStatus.doneLate]: { text: `超时${verb}`, tone: 'info' },
  [TaskStatus.done]: { text: `按时${verb}`, tone: 'let' },
  [TaskStatus.cancelled]: { text: `取消${verb}`, tone: 'off' },
})

/** Which items of a task need a photo, and where it may come from. */
export const PhotoNeed = { everyItem: 1, abnormalItems: 2, none: 3 } as const
export const PhotoSource = { any: 1, camera: 2 } as const

/** What `bizType` says to the screens of a task's items, of an item's photos, and of the inspectors. */
export const ItemsMode = { show: 1, perform: 2 } as const
export const PhotosMode = { upload: 1, show: 2 } as const
export const InspectorOf = { house: 1, task: 2 } as const
