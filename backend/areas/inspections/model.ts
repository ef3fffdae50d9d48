import type {
  ChecklistItem,
  HouseInspectionConfig,
  InspectionTaskItem,
  PhotoFlags,
  RoomMark,
} from '@/areas/inspections/api'
import type { Finding } from '@/areas/inspections/codes'
import { Table } from '../../table'

export const roomMarks: RoomMark[] = [
  { id: 'mark-1', name: '重点关注', tag: 'emphasis' },
  { id: 'mark-2', name: '高风险', tag: 'high_risk' },
  { id: 'mark-3', name: '到期复查', tag: 'due_review' },
  { id: 'mark-4', name: '待复查', tag: 'for_review' },
  { id: 'mark-5', name: '长期外出' },
]

export interface CheckedItem extends ChecklistItem {
  status: Finding
  fileIds: string[]
}

/** Its items and photo flags are those of the day: later changes of the checklist leave it alone. */
export interface Inspection extends PhotoFlags {
  id: string
  tenantId: string
  roomId: string
  inspectionTime: number
  inspectorId: string
  comment: string
  items: CheckedItem[]
  createTime: number
  isInvalid?: true
  /** The residents know the result as it stands. */
  isSent?: boolean
}

/** An inspector, with the number that was given for the job where it is not their own. */
export interface Assignee {
  empId: string
  phone?: string
}

export interface FoundGroup {
  name: string
  list: (Omit<InspectionTaskItem, 'picList'> & { fileIds?: string[] })[]
}

/** What was found in one room. */
export interface Round {
  roomId: string
  groups: FoundGroup[]
  propose: string
  remark: string
  finishTime: number
}

export interface Task {
  id: string
  tenantId: string
  homeId: string
  inspectors: Assignee[]
  /** The first and the last day on which it is to be done. */
  begin: number
  end: number
  rounds: Round[]
  finishTime?: number
  cancelReason?: string
}

export const createInspectionData = () => ({
  /** By building. */
  checklists: new Map<string, HouseInspectionConfig>(),
  /** By room: the id of its mark. */
  marks: new Map<string, string>(),
  records: new Table<Inspection, 'tenant'>({ tenant: record => record.tenantId }),
  tasks: new Table<Task, 'tenant' | 'home'>({ tenant: task => task.tenantId, home: task => task.homeId }),
})

export type InspectionData = ReturnType<typeof createInspectionData>
