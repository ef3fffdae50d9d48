/*
 * Describes the requests and data shapes of three inspection flows: a board that marks centralized
 * rooms with an inspection type, building checklists with the records made against them, and task
 * rounds through houses. Endpoints are built with `get`, `post` or `change` from the core, typed
 * by what is sent and what comes back. Replies to `listTasks` pass through `readTask`, which gives
 * a task its `roomList`. `viewTask` goes through `listTasks` as well, so a single task has the
 * same shape as one from the list.
 */
import type { Building } from '@/areas/houses/api/projects'
import type { OpenLockDoorTarget } from '@/areas/locks/rules/errands'
import type { FileRecord } from '@/core/api/files'
import type { DateValue } from '@/core/date'
import {
  change,
  eachRecord,
  get,
  listWith,
  post,
  type ById,
  type Day,
  type Envelope,
  type IdName,
  type Page,
  type PageQuery,
  type Sent,
  type Stamp,
} from '@/core/endpoint'
import type { Finding, RecordStatus, TaskStatus } from './codes'

type Flag = 0 | 1

export interface Inspector {
  inspectorId: string
  inspectorName: string
  inspectorPhone: string
}

interface InBuildings extends PageQuery {
  fuzzyKeyword?: string
  buildingProjectId?: string
  buildingInfoId?: string
}

// The board of centralized rooms

export interface RoomMark extends IdName {
  tag?: string
}

export interface BoardRoom {
  houseId: string
  roomName: string
  fullAddress: string
  inspectionTypeName?: string
  inspectionTypeTag?: string
}

export interface BoardBuilding extends Building {
  roomNum: number
  floorList: { floor: number; roomList: BoardRoom[] }[]
}

export interface InspectionDiagramProject {
  buildingProjectId: string
  buildingProjectName: string
  cityName: string
  areaName: string
  townName?: string
  buildingList: BoardBuilding[]
}

export interface DiagramQuery extends InBuildings {
  inspectionTypeIdList?: string[]
}

/**
 * The entries of a page are projects, not rooms: a project holds buildings, a building holds
 * floors, and the rooms hang below those.
 */
export const inspectionDiagram = post<DiagramQuery, Page<InspectionDiagramProject>>(
  '/app2b/house_centralized/inspection_diagram',
  { always: { inspectionTypeId: '', inspectionTypeIdList: [] } },
)
export const listInspectionType = post<void, RoomMark[]>('/app2b/house_pub/list_inspection_type')
/** An empty `inspectionTypeId` takes the mark away. */
export const editRoomInspectionType = change<{ id: string; inspectionTypeId: string }>(
  '/app2b/house_pub/edit_room_inspection_type',
)

// The checklists of buildings

export interface ChecklistItem {
  inspectionItem: string
  /** What the residents are told when the item is found abnormal. */
  abnormalFeedback: string
}

/** 1 where a finding needs a photo or a video. */
export interface PhotoFlags {
  abnormalMustTransmit: Flag
  normalMustTransmit: Flag
}

/**
 * The photo flags belong to the whole list, not to single items, so one pair of flags governs all
 * items of a building.
 */
export interface HouseInspectionConfig extends PhotoFlags {
  inspectionItemList: ChecklistItem[]
}

export const getHouseInspectionConfig = get<{ buildingInfoId: string }, HouseInspectionConfig>(
  '/app2b/house_centralized/get_house_inspection_config?buildingInfoId',
)
/**
 * Reading takes one `buildingInfoId`, while saving takes a list, so the same checklist and flags
 * can be sent for several buildings at once.
 */
export const houseInspectionConfig = change<HouseInspectionConfig & { buildingInfoIdList: string[] }>(
  '/app2b/house_centralized/house_inspection_config',
)

// Records: one room checked against its building's list

export interface HouseInspectionItem extends ChecklistItem {
  status: Finding
  /**
   * Files are read under `picList` but sent back under `picVideoList`, see `SavedItem`.
   */
  picList: FileRecord[]
}

/**
 * Includes the photo flags itself, so what `needsPhoto` asks for can be worked out from a record
 * without fetching the building's configuration.
 */
export interface HouseInspectionRecord extends Inspector, PhotoFlags {
  id: string
  houseId: string
  fullAddress: string
  inspectionTime: Stamp
  comment: string
  status: RecordStatus
  statusName: string
  isAllowSend: Flag
  normalQuantity: number
  abnormalQuantity: number
  itemList: HouseInspectionItem[]
}

export interface SavedItem extends ChecklistItem {
  /** 0 while nothing is chosen, which is never saved. */
  status: Finding | 0
  /**
   * The full list as it stands after editing, with stored files that were kept as well as new
   * ones. `rmPicIdList` names the stored files that are no longer in it.
   */
  picVideoList: FileRecord[]
  rmPicIdList: string[]
}

export interface SavedRecord {
  inspectionTime: Stamp
  inspectorId: string
  comment: string
  itemList: SavedItem[]
}

export interface RecordQuery extends InBuildings {
  id?: string
  houseId?: string
  status?: number | string
  inspectionBegin?: DateValue
  inspectionEnd?: DateValue
  createBeginDate?: Day
  createEndDate?: Day
}

export const listInspections = post<RecordQuery, Page<HouseInspectionRecord>>('/app2b/house_inspection/list_by_houseId')
export const viewInspection = get<ById, HouseInspectionRecord>('/app2b/house_inspection/view?id')
/**
 * The room is named when a record is created; an edit is typed to carry the record's `id` and no
 * `houseId`.
 */
export const addInspection = change<SavedRecord & { houseId: string }>('/app2b/house_inspection/add')
export const editInspection = change<SavedRecord & ById>('/app2b/house_inspection/edit')
export const sendInspectionResult = change<ById>('/app2b/house_inspection/send_inspection_result')
export const invalidateInspection = change<ById>('/app2b/house_inspection/invalid_setting')
export const deleteInspection = change<ById>('/app2b/house_inspection/delete')

// Tasks: the regular round through a house in a community

/** Where an item's photos were taken, in GCJ-02. */
export interface PhotoPlace {
  longitude?: number
  latitude?: number
  addressName?: string
  address?: string
}

export interface InspectionTaskItem extends PhotoPlace {
  name: string
  /**
   * Missing until the item has been judged. `roundProblem` reads a missing value as not yet
   * inspected, whereas items of a record use 0 for that.
   */
  normalType?: Finding
  picList: FileRecord[]
}

export interface ItemGroup {
  name: string
  list: InspectionTaskItem[]
}

export interface InspectionTask {
  id: string
  housePid: string
  fullAddress: string
  deptId: string
  status: TaskStatus
  result?: Finding
  inspectorList: Inspector[]
  /** Of the first inspector. */
  inspectorPhone?: string
  inspectionDateBegin: Stamp
  inspectionDateEnd: Stamp
  timeOutTip?: string
  workOrderNum: number
  cancelReason?: string
  finishTime?: Stamp
  /**
   * Filled by `readTask`. Where the reply has no list of rooms, the task itself is the one entry.
   */
  roomList: TaskRoom[]
}

/** What is sent when one room of a task has been gone through; `detailId` names the task. */
export interface RoomResult {
  id: string
  detailId: string
  housePid: string
  roomId: string
  roomName: string
  status: TaskStatus
  result?: Finding
  propose: string
  remark: string
  inspectionItem: ItemGroup[]
}

/**
 * Joins a room's result with the task's fields and those for opening its door. `housePid`,
 * `roomId` and `fullAddress` are left out of the lock type because they are declared here or in
 * `RoomResult`; `houseId` is left out altogether, so a `TaskRoom` doesn't promise one.
 */
export interface TaskRoom
  extends
    RoomResult,
    Pick<InspectionTask, 'deptId' | 'inspectorList' | 'finishTime'>,
    Omit<OpenLockDoorTarget, 'houseId' | 'housePid' | 'fullAddress' | 'roomId'> {
  fullAddress: string
}

export interface TaskQuery extends PageQuery {
  id?: string
  housePid?: string
  fuzzyKeyword?: string
  statusList?: number[]
  inspectorDeptId?: string
  inspectorId?: string
  sort?: string
  order?: string
}

/** `modifyOnlyThis` 0 means every house that the former inspector looks after. */
export interface HouseInspectorChange {
  housePid: string
  oldInspectorId: string
  modifyOnlyThis: Flag
}

/** A task of one room tells of the room itself. Of several, each may leave out what their task says for all. */
export function readTask(sent: Sent<InspectionTask>): Sent<InspectionTask> {
  // The task's `id` is renamed because a room has an `id` of its own, and both are needed to
  // report a result.
  const { id: detailId, housePid, fullAddress, deptId, status, inspectorList, finishTime } = sent
  const shared = { detailId, housePid, fullAddress, deptId, status, inspectorList, finishTime }
  // The room is spread last so that its own values win. With a task of status 1 and a room of
  // status 3 that lacks `deptId`, the room keeps 3 and takes the task's `deptId`. A key that is
  // present but undefined would still hide the task's value.
  const rooms = listWith<TaskRoom>(sent, 'inspectionItem')?.map(room => ({ ...shared, ...room }) as TaskRoom)
  // Falls back to the task only when no list was found, so an empty list stays empty. The task is
  // used as sent, without the shared fields being added.
  return { ...sent, roomList: rooms ?? [sent as TaskRoom] }
}
export const listTasks = post<TaskQuery, Page<InspectionTask>>('/app2b/house_inspection/decentralized/detail/list', {
  always: { statusList: [] },
  read: eachRecord(readTask),
})
/** Nothing but the list tells of a task. */
export async function viewTask({ id }: ById): Promise<Envelope<InspectionTask>> {
  const { data, ...reply } = await listTasks({ id, current: 1, size: 10 })
  // The row is matched by `id` instead of taking the first one. Without data or a matching row,
  // `data` is undefined while the rest of the reply is passed on, so callers must allow for a
  // missing task.
  return { ...reply, data: data?.records.find(task => task.id === id) }
}
export const finishTaskRoom = change<RoomResult>('/app2b/house_inspection/decentralized/detail_item/update')
/**
 * The inspector fields name the new person. The target is either one task by its `id`, or a house
 * together with the former inspector.
 */
export const modifyInspector = change<Inspector & (ById | HouseInspectorChange)>(
  '/app2b/house_inspection/decentralized/detail/modify_inspector',
)
export const removeInspector = change<HouseInspectorChange>(
  '/app2b/house_inspection/decentralized/detail/remove_inspector',
)
