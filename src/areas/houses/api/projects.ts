import type { OpenOrClose } from '../codes'
import { apiChange, apiPost, type CallOptions, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'
import type { IdName } from '@/core/api/common'
import type { PartnerView } from './houses'
import type { BoardQuery, BuildingCard, HouseCriteria, HouseFigures } from './board'
import type { HouseView, ProjectView } from './view'

/** One building of a project. */
export interface Building {
  id: string
  buildingNo: string
  unit: string
  isHasEntranceGuard?: number
  isCanSelect?: number
}

export interface Project extends IdName {
  cityName?: string
  buildingInfoList?: Building[]
}

export interface RoomTypeEntry {
  roomTypeId: string
  roomTypeName: string
  buildingProjectId: string
  buildingProjectName: string
}

interface FloorPlace {
  buildingProjectId: string
  buildingInfoId: string
}

// Projects and buildings

export const houseCentralizedDiagram = (query: BoardQuery) =>
  apiPost<Page<BuildingCard> | undefined>('/app2b/house_centralized/diagram', query)
export const centralizedStatusStat = (query: HouseCriteria, options?: CallOptions) =>
  apiPost<HouseFigures>('/app2b/house_centralized/status_stat', query, options)
export const houseCentralizedList = (query: BoardQuery) =>
  apiPost<Page<Project>>('/app2b/house_centralized/list', query)
export const houseCentralizedBuildingProject = (query: object) =>
  apiPost<Project[]>('/app2b/house_centralized/list_building_project', query)
export const listBuildingProjectForMulti = (query: PageQuery & { name?: string }) =>
  apiPost<Page<Project>>('/app2b/house_centralized/list_building_project_for_multi', query)
export const listAllBuildingProject = (name = '') =>
  apiPost<Project[]>('/app2b/house_centralized/list_all_building_project', { name })
export const listProjectManage = (query: BoardQuery & { buildingProjectId?: string }) =>
  apiPost<Page<Project>>('/app2b/house_centralized/list_project_manage', query)
export const houseBuildingView = (id: string) => apiPost<ProjectView>('/app2b/house_centralized/building_view', { id })
export const detachedHouseInfo = (id: string) =>
  apiPost<{ name: string; isCanSelect: number; buildingInfoList: Building[] }>(
    '/app2b/house_centralized/detached_house_info',
    { id },
  )
export const listSimpleByProjectId = (id: string) =>
  apiPost<Building[]>('/app2b/house_centralized/list_simple_by_project_id', { id })
export const getProjectConfigList = () => apiPost<IdName[]>('/app2b/house_centralized/get_project_config_list')
export const getCentralizedHouseProSpecial = () =>
  apiPost<IdName[]>('/app2b/house_centralized/get_centralized_house_pro_special')

export const houseCentralizedAdd = (building: object) => apiChange('/app2b/house_centralized/add', building)
export const houseCentralizedAddExtend = (building: object) =>
  apiChange('/app2b/house_centralized/add_extend', building)
/** Answers the new project's id. */
export const houseCentralizedBatchAdd = (project: object) =>
  apiChange<string>('/app2b/house_centralized/batch_add', project)
export const houseBuildingEdit = (building: object) => apiChange('/app2b/house_centralized/edit', building)
export const houseCentralizedProjectEdit = (project: object) =>
  apiChange('/app2b/house_centralized/project_edit', project)
export const houseRemoveBuilding = (projectId: string) =>
  apiChange('/app2b/house_centralized/remove_building', { id: projectId })
export const removeBuildingInfo = (id: string) => apiChange('/app2b/house_centralized/remove_building_info', { id })
export const permissionDataEdit = (body: { id: string; deptId: string; maintainerId: string }) =>
  apiChange('/app2b/house_centralized/permission_data_edit', body)
export const houseCentralizedMaintainerEdit = (body: { id: string; maintainerId: string }) =>
  apiChange('/app2b/house_centralized/maintainer_edit', body)
export const isSaveEntranceGuard = (body: { id: string; isHasEntranceGuard: 0 | 1 }) =>
  apiChange('/app2b/house_centralized/is_save_entrance_guard', body)

// Public areas

interface PublicRoom {
  name: string
  description: string
  buildingProjectId: string
  buildingInfoId?: string
  floorNo?: string
}

export const houseCentralizedBuildingProjectPublicRoomAdd = (room: PublicRoom) =>
  apiChange('/app2b/house_centralized/building_project_public_room_add', room)
export const houseCentralizedBuildingProjectPublicRoomEdit = (room: PublicRoom & { id: string }) =>
  apiChange('/app2b/house_centralized/building_project_public_room_edit', room)

// Floors and rooms

export interface FloorPlan {
  name: string
  floorQuantity: number
  roomQuantity: number
  normalQuantity: number
  unallocatedQuantity: number
  floorList: { floor: string; roomList: { id: string; roomName: string }[] }[]
}

/** 1 rooms, 2 the rooms inside a shared suite. */
type RoomLevel = 1 | 2

export const houseCentralizedListFloorRoom = (query: { buildingProjectId: string }) =>
  apiPost<object[]>(
    `/app2b/house_centralized/list_floor_room?buildingProjectId=${encodeURIComponent(query.buildingProjectId)}`,
    query,
  )
export const listFloorRoomForMultiBuilding = (place: FloorPlace) =>
  apiPost<FloorPlan>('/app2b/house_centralized/list_floor_room_for_multi_building', place)
export const addFloor = (body: FloorPlace & { floor: string; roomQuantity: number }) =>
  apiChange('/app2b/house_centralized/add_floor', body)
export const editFloor = (body: FloorPlace & { originalFloor: string; floor: string; roomQuantity: number }) =>
  apiChange('/app2b/house_centralized/edit_floor', body)
export const deleteFloor = (body: FloorPlace & { floor: string }) =>
  apiChange('/app2b/house_centralized/delete_floor', body)
export const addBuildingHouseRoom = (body: FloorPlace & { floorNo: string }) =>
  apiChange('/app2b/house_centralized/add_building_house_room', body)
/** Adds an empty room to a suite. */
export const addBuildingSubRoom = (id: string) => apiChange('/app2b/house_centralized/add_building_sub_room', { id })
/** Adds a room to a suite with all that is known of it. */
export const addBuildingHouseSubRoom = (room: object) =>
  apiChange('/app2b/house_centralized/add_building_house_sub_room', room)
export const houseBatchEnableDisable = (body: { idList: string[]; level: RoomLevel; op: OpenOrClose }) =>
  apiChange('/app2b/house_centralized/batch_enable_disable', body)
export const batchDelete = (body: { idList: string[]; level: RoomLevel }) =>
  apiChange('/app2b/house_centralized/batch_delete', body)

export const houseCentralizedRoomView = (houseId: string) =>
  apiPost<HouseView>('/app2b/house_centralized/room_view', { houseId })
export const houseCentralizedRoomViews = (query: PartnerView) =>
  apiPost<HouseView>('/app2b/house_centralized/room_views', query)
export const houseCentralizedWholeRoomEdit = (room: object) =>
  apiChange('/app2b/house_centralized/whole_room_edit', room)
export const houseCentralizedShareRoomEdit = (room: object) =>
  apiChange('/app2b/house_centralized/share_room_edit', room)
export const centralizedToWhole = (id: string) => apiChange('/app2b/house_centralized/to_whole', { id })
export const centralizedToShare = (id: string) => apiChange('/app2b/house_centralized/to_share', { id })

/** `isRoomSync` 1: ask whether the rooms shall follow. */
interface RoomSync {
  isRoomSync: number
}

/** Gives many rooms the same settings. */
export const houseCentralizedRoomConfig = (config: object) =>
  apiChange<RoomSync>('/app2b/house_centralized/room_config', config)
export const houseRoomUnifiedConfig = (config: object) =>
  apiChange('/app2b/house_centralized/room_unified_config', config)

// Room types

export interface RoomType extends IdName {
  orientation: number
  area: number
  innerArea: number
  userLimit: number
  /** 1 by the month, 2 by the square metre. */
  priceMode: number
  rentalPrice: Fen
  basePrice: Fen
}

/** An empty list asks for those of all projects. */
export const houseRoomTypeNew = (buildProjectList: HouseCriteria['buildProjectList']) =>
  apiPost<RoomTypeEntry[]>('/app2b/house_centralized/room_type_new', { buildProjectList })
export const houseRoomType = (projectId: string) =>
  apiPost<RoomType[]>('/app2b/house_centralized/room_type', { id: projectId })
export const roomTypeView = (id: string) => apiPost<RoomType>('/app2b/house_centralized/room_type_view', { id })
export const roomTypeAdd = (roomType: object) => apiChange('/app2b/house_centralized/room_type_add', roomType)
export const roomTypeEdit = (roomType: object) =>
  apiChange<RoomSync>('/app2b/house_centralized/room_type_edit', roomType)
export const roomTypeDelete = (id: string) => apiChange('/app2b/house_centralized/room_type_delete', { id })
export const roomTypeChange = (body: { id: string; roomTypeId: string }) =>
  apiChange<RoomSync>('/app2b/house_centralized/room_type_change', body)
export const getRoomTypeAssetsDict = (roomTypeId: string) =>
  apiPost<(IdName & { quantity: number })[]>('/app2b/house_centralized/get_room_type_assets_dict', { roomTypeId })
