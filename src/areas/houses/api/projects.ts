/*
 * Declares the calls for projects with their buildings, floors, public areas, rooms and room
 * types. Most only pair a path with the types of what is sent and answered. Where the answer's
 * shape is awkward, a `read` step reshapes it before the caller gets it: it fills in missing lists
 * and kinds, orders pictures or takes values over from the parent house. What is read and what is
 * saved often differ in field names, so a view can't simply be sent back as an edit.
 */
import {
  change,
  eachRecord,
  listWith,
  post,
  type ById,
  type IdName,
  type Page,
  type PageQuery,
  type Sent,
} from '@/core/endpoint'
import { HouseType, type OpenOrClose, type RentalMode, type RoomLevel, type RoomStatus } from '../codes'
import { inPictureOrder } from '../rules/pictures'
import type { HouseFee, StoredPrices } from '../rules/prices'
import type { placeOfProject } from '../rules/convert'
import type { ProjectForm, ProjectRoomForm, RoomSettings, RoomTypeForm } from '../rules/records'
import type { BuildingForm } from '../rules/roomNumbers'
import type { Fen } from '@/core/money'
import { withParent, type ByHouse, type HouseEdit, type PartnerView, type RoomGood } from './houses'
import type { BoardQuery, BuildingCard, HouseCriteria, HouseFigures, HousePicture, RoomCell } from './board'
import type { HouseView, ProjectView } from './view'

/** One building of a project. */
export interface Building {
  id: string
  buildingNo: string
  unit: string
  isHasEntranceGuard?: number
  isBuildingHaveElevator?: 0 | 1
  /** 1: it has rooms, so it can have public areas. */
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

/**
 * A floor has no id of its own. It is named by project, building and floor number together, so the
 * calls that change floors send this pair along with the number.
 */
interface FloorPlace {
  buildingProjectId: string
  buildingInfoId: string
}

// Projects and buildings

/** Rooms and public areas are known by the list that they stand in. */
const ofKind = (rooms: RoomCell[] | null | undefined, houseType: HouseType) =>
  (rooms ?? []).map(room => ({ ...room, houseType: room.houseType || houseType }))

/**
 * Reshapes each building record. Its id arrives as `buildigInfoId` and is copied to
 * `buildingInfoId`. A room without a `houseType` gets that of its list: one under a floor becomes
 * `centralized`, one in the building's public list `buildingArea`, while a kind that was sent is
 * kept. Missing room and floor lists become empty, but a missing `buildingList` stays undefined,
 * so callers must still check for it.
 */
export const houseCentralizedDiagram = post<BoardQuery, Page<BuildingCard>>('/app2b/house_centralized/diagram', {
  read: eachRecord<BuildingCard>(building => ({
    ...building,
    buildingInfoId: building.buildigInfoId,
    buildingProjectPublicHouseRoomList: ofKind(building.buildingProjectPublicHouseRoomList, HouseType.projectArea),
    buildingList: building.buildingList?.map(unit => ({
      ...unit,
      floorList: (unit.floorList ?? []).map(floor => ({
        ...floor,
        roomList: ofKind(floor.roomList, HouseType.centralized),
      })),
      buildingPublicHouseRoomDTOList: ofKind(unit.buildingPublicHouseRoomDTOList, HouseType.buildingArea),
    })),
  })),
})
export const centralizedStatusStat = post<HouseCriteria, HouseFigures>('/app2b/house_centralized/status_stat')
export const houseCentralizedList = post<PageQuery & { name?: string }, Page<Project>>('/app2b/house_centralized/list')
export const houseCentralizedBuildingProject = post<{ name?: string }, Project[]>(
  '/app2b/house_centralized/list_building_project',
)
export const listBuildingProjectForMulti = post<PageQuery & { name?: string }, Page<Project>>(
  '/app2b/house_centralized/list_building_project_for_multi',
)
/** `filterBuildingInfoId` is a building to leave out. */
export const listAllBuildingProject = post<{ name?: string; filterBuildingInfoId?: string }, Project[]>(
  '/app2b/house_centralized/list_all_building_project',
)

export interface ProjectQuery extends PageQuery {
  cityId?: string
  areaId?: string
  townId?: string
  deptId?: string
  maintainerId?: string
  fuzzyKeyword?: string
  buildingProjectId?: string
}

/**
 * Pictures come in the order in which they were sent; `houseBuildingView` is the call that sorts
 * them.
 */
export const listProjectManage = post<ProjectQuery, Page<ProjectView>>('/app2b/house_centralized/list_project_manage')
/** The view doesn't repeat the id that it was asked by. */
export type ViewedProject = Omit<ProjectView, 'id'>
/**
 * A missing `picList` stays missing instead of becoming an empty list. Whoever goes on to save the
 * project must keep the id that was asked by, since `ProjectEdit` requires it.
 */
export const houseBuildingView = post<ById, ViewedProject>('/app2b/house_centralized/building_view', {
  read: sent => ({ ...sent, picList: sent.picList && inPictureOrder(sent.picList) }),
})
export const detachedHouseInfo = post<ById, { name: string; isCanSelect: number; buildingInfoList: Building[] }>(
  '/app2b/house_centralized/detached_house_info',
)
export const listSimpleByProjectId = post<ById, Building[]>('/app2b/house_centralized/list_simple_by_project_id')
export const getProjectConfigList = post<void, IdName[]>('/app2b/house_centralized/get_project_config_list')
export const getCentralizedHouseProSpecial = post<void, IdName[]>(
  '/app2b/house_centralized/get_centralized_house_pro_special',
)

/** Answers the new project's id. */
export const houseCentralizedBatchAdd = change<ProjectForm & { buildingInfoFormList: BuildingForm[] }, string>(
  '/app2b/house_centralized/batch_add',
)
/** The same for a project of one building. */
export const houseCentralizedAdd = change<ProjectForm & BuildingForm, string>('/app2b/house_centralized/add')
/** One more building for a project. */
export const houseCentralizedAddExtend = change<BuildingForm & { buildingProjectId: string }>(
  '/app2b/house_centralized/add_extend',
)

/**
 * Just the fields that an edit may carry; whether there is an entrance guard is saved by
 * `isSaveEntranceGuard`.
 */
export type BuildingEdit = Pick<Building, 'id' | 'buildingNo' | 'unit' | 'isBuildingHaveElevator'>

export const houseBuildingEdit = change<BuildingEdit & { buildingProjectId: string }>('/app2b/house_centralized/edit')

/**
 * Changes to the buildings travel as three lists: new ones without an id, changed ones with
 * theirs, and the bare ids of those to remove. The fields of the place follow whatever
 * `placeOfProject` returns, so a change there changes this type too.
 */
export interface ProjectEdit extends ProjectForm, ById, ReturnType<typeof placeOfProject> {
  rmPicVideoIdList: string[]
  buildingInfoAddList?: BuildingForm[]
  buildingInfoEditList?: BuildingEdit[]
  rmBuildingInfoIdList?: string[]
}

export const houseCentralizedProjectEdit = change<ProjectEdit>('/app2b/house_centralized/project_edit')
export const houseRemoveBuilding = change<ById>('/app2b/house_centralized/remove_building')
export const removeBuildingInfo = change<ById>('/app2b/house_centralized/remove_building_info')
export const permissionDataEdit = change<{ id: string; deptId: string; maintainerId: string }>(
  '/app2b/house_centralized/permission_data_edit',
)
export const houseCentralizedMaintainerEdit = change<{ id: string; maintainerId: string }>(
  '/app2b/house_centralized/maintainer_edit',
)
export const isSaveEntranceGuard = change<{ id: string; isHasEntranceGuard: 0 | 1 }>(
  '/app2b/house_centralized/is_save_entrance_guard',
)

// Public areas

export interface PublicRoom {
  name: string
  description: string
  buildingProjectId: string
  /**
   * Optional, as an area can stand under the project itself; the board lists those apart from the
   * areas of a building.
   */
  buildingInfoId?: string
  /** Empty unless it belongs to one floor. */
  floorNo?: number | ''
}

export const houseCentralizedBuildingProjectPublicRoomAdd = change<PublicRoom>(
  '/app2b/house_centralized/building_project_public_room_add',
)
export const houseCentralizedBuildingProjectPublicRoomEdit = change<PublicRoom & { id: string }>(
  '/app2b/house_centralized/building_project_public_room_edit',
)

// Floors and rooms

export interface PlanRoom {
  id: string
  roomName: string
  status?: RoomStatus
  actualPrice?: Fen
}

/**
 * Nesting ends after one level: the rooms inside a suite are plain `PlanRoom`s without a list of
 * their own.
 */
export interface PlanSuite extends PlanRoom {
  rentalMode?: RentalMode
  roomTypeName?: string
  /** Those of a suite. */
  roomList: PlanRoom[]
}

export interface FloorPlan {
  name: string
  floorQuantity: number
  roomQuantity: number
  normalQuantity: number
  unallocatedQuantity: number
  /** Those below ground are negative. */
  floorList: { floor: number; roomList: PlanSuite[] }[]
}

/**
 * Gives each room a `roomList`, so callers can loop over it without a check; a room for which
 * `listWith` finds nothing gets an empty one. A floor sent as `{ floor: 2, roomList: null }`
 * becomes `{ floor: 2, roomList: [] }`. A missing `floorList` stays undefined, and the quantities
 * are passed on as sent, not counted again.
 */
export const withSubRooms = (plan: Sent<FloorPlan>): Sent<FloorPlan> => ({
  ...plan,
  floorList: plan.floorList?.map(floor => ({
    ...floor,
    roomList: (floor.roomList ?? []).map(room => ({ ...room, roomList: listWith<PlanRoom>(room, 'roomName') ?? [] })),
  })),
})

/**
 * Answers one plan per entry, just as sent: `withSubRooms` is applied to the plan of a single
 * building below, not here.
 */
export const houseCentralizedListFloorRoom = post<{ buildingProjectId: string }, FloorPlan[]>(
  '/app2b/house_centralized/list_floor_room?buildingProjectId',
)
export const listFloorRoomForMultiBuilding = post<FloorPlace, FloorPlan>(
  '/app2b/house_centralized/list_floor_room_for_multi_building',
  { read: withSubRooms },
)
/** A new number is sent as it was typed; "B1" is the first floor below ground. */
export const addFloor = change<FloorPlace & { floor: string; roomQuantity: number }>(
  '/app2b/house_centralized/add_floor',
)
/**
 * `originalFloor` is the number from the plan, `floor` the new one as typed. Turning floor -1 into
 * the second below ground sends `originalFloor: -1` and `floor: "B2"`.
 */
export const editFloor = change<FloorPlace & { originalFloor: number; floor: string; roomQuantity: number }>(
  '/app2b/house_centralized/edit_floor',
)
/**
 * Takes the number from the plan, negative below ground, and not a typed text such as "B1".
 */
export const deleteFloor = change<FloorPlace & { floor: number }>('/app2b/house_centralized/delete_floor')
export const addBuildingHouseRoom = change<FloorPlace & { floorNo: number }>(
  '/app2b/house_centralized/add_building_house_room',
)
/** Adds an empty room to a suite. */
export const addBuildingSubRoom = change<ById>('/app2b/house_centralized/add_building_sub_room')
/** Adds a room to a suite with all that is known of it. */
export const addBuildingHouseSubRoom = change<RoomSettings & { housePid: string; roomName: string }>(
  '/app2b/house_centralized/add_building_house_sub_room',
)
/**
 * One `level` holds for the whole `idList`, so ids of different levels need separate calls. The
 * same goes for `batchDelete`.
 */
export const houseBatchEnableDisable = change<{ idList: string[]; level: RoomLevel; op: OpenOrClose }>(
  '/app2b/house_centralized/batch_enable_disable',
)
export const batchDelete = change<{ idList: string[]; level: RoomLevel }>('/app2b/house_centralized/batch_delete')

/**
 * `withParent` fills a room's blank place and department fields from its house: an empty
 * `cityName` takes the one in `houseInfo`, while a filled one stays. For the shared part of a
 * suite, area and orientation go the other way: with `houseArea` 12 on the room and 90 on the
 * house, the caller gets 90.
 */
export const houseCentralizedRoomView = post<ByHouse, HouseView>('/app2b/house_centralized/room_view', {
  read: withParent,
})
export const houseCentralizedRoomViews = post<PartnerView, HouseView>('/app2b/house_centralized/room_views', {
  read: withParent,
})
/**
 * Takes the same body as `houseCentralizedShareRoomEdit`, so the compiler can't tell when the
 * wrong one of the two is called.
 */
export const houseCentralizedWholeRoomEdit = change<HouseEdit<ProjectRoomForm>>(
  '/app2b/house_centralized/whole_room_edit',
)
export const houseCentralizedShareRoomEdit = change<HouseEdit<ProjectRoomForm>>(
  '/app2b/house_centralized/share_room_edit',
)
export const centralizedToWhole = change<ById>('/app2b/house_centralized/to_whole')
export const centralizedToShare = change<ById>('/app2b/house_centralized/to_share')

/** `isRoomSync` 1: the change is being passed on to rooms. */
interface RoomSync {
  /**
   * After a 1, rooms that are read at once may still show their former values.
   */
  isRoomSync: 0 | 1
}

/** The same settings for many rooms. */
export type RoomsConfig = RoomSettings & {
  houseRoomIdList: string[]
  level: RoomLevel
  roomTypeId: string
  /**
   * In fen, so 250000 stands for 2,500 yuan.
   */
  rentalPrice?: Fen
}

export const houseCentralizedRoomConfig = change<RoomsConfig, RoomSync>('/app2b/house_centralized/room_config')
export const houseRoomUnifiedConfig = change<RoomsConfig, RoomSync>('/app2b/house_centralized/room_unified_config')

// Room types

/** Room types have names of their own for their size, their rent and their fees. */
interface RoomTypeNames {
  area?: number
  innerArea?: number
  rentalPrice?: Fen
  pricePerSquareMeter?: Fen
  otherExpensesList: HouseFee[]
}

/**
 * Takes out the four fields that go by another name here, so that a room form's `actualPrice` has
 * to be sent as `rentalPrice`, `houseArea` as `area`, `houseInnerArea` as `innerArea` and
 * `otherExpenses` as `otherExpensesList`. Without the `Omit`, both names would be part of the
 * type.
 */
type RoomTypeFacts = Omit<RoomTypeForm, 'actualPrice' | 'otherExpenses' | 'houseArea' | 'houseInnerArea'> &
  RoomTypeNames

/** `goodList`: the ids of the goods that it had. */
export type SentRoomType = RoomTypeFacts & { buildingProjectId: string; goodList: string[] }
/**
 * The type as it is read: prices in their stored form and pictures under `picList`. Mind
 * `goodList`: here it holds the goods themselves, in `SentRoomType` only their ids, so it must be
 * converted before saving.
 */
export type RoomType = Omit<RoomTypeFacts, keyof StoredPrices | 'commissionSchemeForm' | 'picVideoList'> &
  StoredPrices &
  ById & { picList: HousePicture[]; goodList?: RoomTypeFacts['goodsList'] }

/** An empty list asks for those of all projects. */
export const houseRoomTypeNew = post<{ buildProjectList: HouseCriteria['buildProjectList'] }, RoomTypeEntry[]>(
  '/app2b/house_centralized/room_type_new',
)
export const houseRoomType = post<ById, RoomType[]>('/app2b/house_centralized/room_type')
export const roomTypeView = post<ById, RoomType>('/app2b/house_centralized/room_type_view', {
  // The goods may come under either name. An empty `goodsList` counts as missing: `[]` beside a
  // `goodList` of three gives those three. With neither filled, the result is whatever `goodList`
  // was, possibly undefined.
  read: sent => ({ ...sent, goodsList: sent.goodsList?.length ? sent.goodsList : sent.goodList }),
})
export const roomTypeAdd = change<SentRoomType>('/app2b/house_centralized/room_type_add')
/**
 * Needs both `id` and `roomTypeId`. It answers whether rooms are being brought into line, which
 * `roomTypeAdd` doesn't.
 */
export const roomTypeEdit = change<SentRoomType & ById & { roomTypeId: string; rmPicVideoIdList: string[] }, RoomSync>(
  '/app2b/house_centralized/room_type_edit',
)
export const roomTypeDelete = change<ById>('/app2b/house_centralized/room_type_delete')
export const roomTypeChange = change<{ id: string; roomTypeId: string }, RoomSync>(
  '/app2b/house_centralized/room_type_change',
)
export const getRoomTypeAssetsDict = post<{ roomTypeId: string }, RoomGood[]>(
  '/app2b/house_centralized/get_room_type_assets_dict',
)
