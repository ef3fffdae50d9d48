import type { FileRecord } from '@/core/api/files'
import type { AliasTable, Plain } from '@/core/navigation'
import type { HouseInspectionConfig, InspectionTaskItem, Inspector, TaskRoom } from './api'

export const aliases = {
  'pages/houseInspection/maintenanceMan': { route: 'pages/contract/tenant/maintenanceMan' },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/houseInspection/index': Plain
    /** `id` and `name` are the building's. */
    'pages/houseInspection/configuration': { query: { id: string; name: string } }
    'pages/houseInspection/batch': { query: { id: string; name: string }; input: HouseInspectionConfig; result: true }
    /** A new record of a room, or with `addType` the record `id`. */
    'pages/houseInspection/add': {
      query: { addType?: 'addType'; id?: string; houseId?: string; buildingInfoId?: string; fullAddress?: string }
    }
    'pages/houseInspection/inspectionUpload': {
      input: { itemTitle: string; mustFillFlag: boolean; picVideoList: FileRecord[] }
      result: FileRecord[]
    }
    'pages/houseInspection/detail': { query: { id: string } }
    'pages/houseInspection/historyList': { query: { houseId: string; fullAddress: string } }

    'pages/plugin/taskDetail': { query: { id: string } }
    'pages/houseInspection/taskItemList': { query: { bizType: number }; input: TaskRoom }
    'pages/houseInspection/taskUpload': {
      query: { bizType: number }
      /** `place`: the item's among those of the room. */
      input: { room: TaskRoom; item: InspectionTaskItem; place: number; scenePic: boolean }
      result: InspectionTaskItem
    }
    /** `id` is the house's or the task's, as `bizType` says; the input are those who inspect it now. */
    'pages/houseInspection/inspectorEdit': { query: { bizType: number; id: string }; input: Inspector[] }
    'pages/houseInspection/pollingList': { input: Inspector[] }
  }
  interface Aliases {
    inspections: typeof aliases
  }
}
