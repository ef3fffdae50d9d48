import type { AliasTable, Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { FileRecord } from '@/core/api/files'
import type { BookEntry } from '@/areas/reservations/api'
import type { RoomPlace } from './api/records'
import type { HouseEntry } from './api/houses'
import type { LinkedKind } from './api/links'
import type { HouseView, PropertyInfo } from './api/view'

/** What the forms of contracts, reservations and check-ins are opened with. */
export interface BusinessInput {
  house: RoomPlace
  /** The reservation that is being turned into something firmer. */
  reservation?: BookEntry
}

/** What the forms that change a part of a house are opened with. */
export interface HouseFormInput {
  house: HouseView
  property?: PropertyInfo
}

type HouseForm<Query> = { query: Query; input?: HouseFormInput }

/** `editType` picks the part of the form that is shown. */
type HouseEdit = HouseForm<{ housePid: string; houseId: string; editType?: number | '' }>

/** How a house's detail is shown. */
export type HouseDetailOptions = FromMessage & {
  /** Any number but 0: a partner's house, which is only looked at. */
  isCooperation?: number
  tabIndex?: number
  /** The list inside the tab. */
  listIndex?: number
  fromPage?: string
  /** The rooms that are let need a right to be seen. */
  houseCannotView?: boolean | number
  pageType?: number | string
  pageTypeCont?: 'contract'
  houseType?: number
  currentRoomId?: string
}

type HouseListQuery = {
  /** A `HouseType`; the centralized one shows the projects. */
  houseType?: number
  /** A room status, or one of the codes that `openingFilters` knows. */
  status?: number
  /** An `InventoryLayout`. */
  pageType?: number | string
  buildingProjectId?: string
  /** For figures of the whole company: the board opens on all projects, not on the first. */
  allProjects?: 1
}

export const aliases = {
  'pages/house/index/whole': { route: 'pages/house/detail', query: { kind: 'whole' } },
  'pages/house/index/new-whole': { route: 'pages/house/detail', query: { kind: 'whole' } },
  'pages/house/index/share-detail': { route: 'pages/house/detail', query: { kind: 'shared' } },
  'pages/house/index/single-detail': { route: 'pages/house/detail', query: { kind: 'centralized' } },
  'pages/house/index/single-public-detail': { route: 'pages/house/detail', query: { kind: 'centralized' } },
  'pages/contractSubcontract/tenant/associated': { route: 'pages/house/associated', query: { kind: 'tenantContract' } },
  'pages/ownerContract/associated': { route: 'pages/house/associated', query: { kind: 'ownerContract' } },
  'pages/reserve/associated': { route: 'pages/house/associated', query: { kind: 'reservation' } },
  'pages/workorder/repair/associated': { route: 'pages/house/associated', query: { kind: 'repair' } },
  'pages/workorder/cleaning/associated': { route: 'pages/house/associated', query: { kind: 'clean' } },
  'pages/workorder/complaint/associated': { route: 'pages/house/associated', query: { kind: 'complaint' } },
  'pages/workorder/distribution/associated': { route: 'pages/house/associated', query: { kind: 'distribution' } },
  'pages/workorder/universal/associated': { route: 'pages/house/associated', query: { kind: 'universal' } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/house/index/index': { query: HouseListQuery }
    'pages/house/detail': { query: { houseId: string; kind?: 'whole' | 'shared' | 'centralized' } & HouseDetailOptions }
    'pages/house/associated': {
      query: { kind: LinkedKind; id?: string; fullAddress?: string; bizId?: string; changeType?: string }
      result: HouseEntry
    }
    'pages/house/index/single-edit-roomPic': { query: { houseId: string }; input: HouseView }
    'pages/house/index/configPublicArea': { query: { buildingProjectId?: string } }
    'pages/house/index/single-building-info': {
      query: { buildingProjectId?: string; buildingInfoId?: string; dataPermissionFul: 0 | 1 }
    }
    'pages/house/addhouse/hezu-room': HouseForm<{ type: 'add'; housePid: string; checkCode?: string }>
    'pages/house/addhouse/single-room-item': HouseForm<{
      type: 'add'
      housePid: string
      id?: string
      roomTypeId?: string
    }>
    'pages/house/addhouse/single-model': HouseForm<{
      id?: string
      housePid?: string
      fullAddress?: string
      edit?: string
      houseInfoFul?: 'houseInfoFul'
    }>
    'pages/houseExd/addhouse/hezu': { query: { pageType?: number } }
    'pages/houseExd/addhouse/whole': { query: { pageType?: number } }
    'pages/houseExd/addhouse/single-building': { query: { buildingProjectId?: string } }
    'pages/houseExd/addhouse/single-rooms': { query: { id: string; buildingInfoId: string; pathUrl?: 'singleIndex' } }
    'pages/houseExd/index/whole-edit': HouseEdit
    'pages/houseExd/index/share-edit-house': HouseEdit
    'pages/houseExd/index/share-edit-room': HouseEdit
    'pages/houseExd/index/single-edit-room': HouseEdit
    'pages/houseExd/index/rentAllocationEdit': HouseForm<{ moduleMark: string; houseId: string }>
    'pages/houseExd/index/editPropertyInfo': HouseForm<{ houseId: string }>
    'pages/houseExd/desc-edit': HouseForm<{ houseId: string }>
    'pages/houseExd/index/propertyInfo': { query: { houseId: string }; input?: HouseView }
    'pages/houseExd/videoOpen': { query: { url: string } }
    'pages/houseExd/index/followBox': { query: { houseId: string; sourceType?: string }; result: true }
    'pages/houseExd/sharingHouse': {
      /** 1 shares the house of `houseId`, 2 the rooms of a `ShareScope`; the chosen ones are joined by commas. */
      query: { type: 1 | 2; houseId?: string; houseScope?: number; houseIds?: string }
    }
    'pages/houseSubcontract/material': { input?: { count: number }; result: FileRecord[] }
    'pages/houseSubcontract/single/projectList': Plain
    'pages/houseSubcontract/single/manageProjects': { query: { buildingProjectId: string } }
  }
  interface Aliases {
    houses: typeof aliases
  }
}
