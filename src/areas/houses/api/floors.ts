import { post, type ById, type Page, type PageQuery } from '@/core/endpoint'

export interface PickerBuilding {
  buildingInfoId: string
  /** Of its project. */
  name: string
  buildingNo: string
  unit?: string
  no?: string
}

export interface PickerRoom {
  id: string
  doorplate: string
}

export interface PickerFloor {
  floor: number
  roomList: PickerRoom[]
}

/** What is chosen of one building. `isAll` takes in the rooms that are still to be added; all rooms ticked don't. */
export interface ChosenBuilding {
  buildingInfoId: string
  address: string
  isAll: 0 | 1
  floorList: (PickerFloor & { isAll: 0 | 1; buildingIsAll?: 0 | 1 })[]
}

export const listBuildingsForPicker = post<
  PageQuery & { fuzzyKeyword: string; buildingInfoId?: string },
  Page<PickerBuilding>
>('/app2b/house_centralized/list_buildings_for_picker')
export const listFloorsForPicker = post<ById, { floorList: PickerFloor[] }>(
  '/app2b/house_centralized/list_floors_for_picker',
)
export const listValidFloorRooms = post<{ idList: string[] }, { buildingInfoId: string; floorList: PickerFloor[] }[]>(
  '/app2b/house_centralized/list_valid_floor_room_by_building_info_id_list',
)
