import type { AliasTable, Plain } from '@/core/navigation'
import type { AssetForm } from '@/areas/goods/api'
import type { FromMessage } from '@/areas/messages/screens'
import type { FileRecord } from '@/core/api/files'
import type { BookEntry } from '@/areas/reservations/api'
import type { RoomPlace } from './api/records'
import type { CommunityEntry, HouseEntry, SavedHouse } from './api/houses'
import type { RoomLevel } from './codes'
import type { HouseFields, PriceFields } from './rules/fields'
import type { Prices } from './rules/prices'
import type { Broadband, NewHouse, NewRoom, ProjectCompany, ProjectForm, PropertyOwner, Staff } from './rules/records'
import type { LinkedKind } from './api/links'
import type { HouseView, ProjectView } from './api/view'

/** What the forms of contracts, reservations and check-ins are opened with. */
export interface BusinessInput {
  house: RoomPlace
  /** The reservation that is being turned into something firmer. */
  reservation?: BookEntry
}

type OfHouse = { query: { houseId: string; houseType: number } }

/** An `EditType` narrows the form to one part. */
type HouseEdit = { query: { housePid: string; houseId: string; editType?: number | '' } }

/** With the `pageType` `FOR_OWNER_CONTRACT` the form hands the saved house back; any other names the list to go to. */
type HouseAdd = { query: { pageType?: number; isShared?: 1 }; result: SavedHouse & Staff }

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
  isHasBook?: 1
  vacantDaysBegin?: number
  vacantDaysEnd?: number
  /** An `InventoryLayout`. */
  pageType?: number | string
  buildingProjectId?: string
  /** For figures of the whole company: the board opens on all projects, not on the first. */
  allProjects?: 1
}

export const aliases = {
  'pages/house/addhouse/hezu-public': { route: 'pages/house/addhouse/whole-public' },
  'pages/houseExd/addhouse/hezu': { route: 'pages/houseExd/addhouse/whole', query: { isShared: 1 } },
  'pages/house/addhouse/single-public': { route: 'pages/houseExd/index/single-edit-room' },
  'pages/houseExd/index/share-edit-house': { route: 'pages/houseExd/index/whole-edit', query: { isShared: 1 } },
  'pages/houseExd/index/edit-photo-single': { route: 'pages/houseExd/index/edit-photo' },
  'pages/house/index/single-edit-roomPic': { route: 'pages/houseExd/index/edit-photo' },
  'pages/house/index/fasthouse': { route: 'pages/house/index/index' },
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
    'pages/house/top-search-community': { query: { cityId: string; cityName?: string }; result: CommunityEntry }
    'pages/house/index/editbroadband': { query: { housePid: string }; input: Broadband }
    /** With a public area as input, and its `id`, it changes that one. */
    'pages/house/index/configPublicArea': { query: { buildingProjectId?: string; id?: string }; input?: HouseView }
    'pages/house/index/single-building-info': {
      query: { buildingProjectId?: string; buildingInfoId?: string; dataPermissionFul: 0 | 1 }
    }
    /** `taken`: the goods that the house's other places get from the warehouses. */
    'pages/house/addhouse/whole-public': {
      input: { house: NewHouse; fields: HouseFields; isShared: boolean; taken?: AssetForm[] }
      result: NewHouse
    }
    'pages/house/addhouse/hezu-room': {
      /** With `housePid` the room is added to that saved house at once. */
      query: { type: 'add' | 'edit'; housePid?: string }
      input?: { room: NewRoom; fields: HouseFields; communityId: string; otherNames: string[]; taken?: AssetForm[] }
      result: NewRoom
    }
    'pages/house/addhouse/single-room-item': { query: { housePid: string } }
    /** `id` is the project's, `edit` the room type's; `deptId` says whose settings hold, one's own by default. */
    'pages/house/addhouse/single-model': { query: { id: string; edit?: string; deptId?: string }; result: true }
    'pages/house/addhouse/single-project': { input: ProjectForm; result: ProjectForm }
    'pages/houseExd/addhouse/whole': HouseAdd
    'pages/houseExd/addhouse/addcompany': { input: ProjectCompany; result: ProjectCompany }
    'pages/houseExd/addhouse/single-building': { query: { buildingProjectId?: string } }
    /** Without `pathUrl` nobody waits for the board, and its end leads to the project's rooms. */
    'pages/houseExd/addhouse/single-rooms': {
      query: { id: string; buildingInfoId?: string; pathUrl?: 'singleIndex' | 'singleInfo' | 'editSingleBuilding' }
    }
    'pages/houseExd/addhouse/single-config': {
      query: { buildingProjectId: string; level: RoomLevel }
      input: readonly { id: string; name: string; typeName?: string }[]
      result: true
    }
    /** With `originalFloor` that floor is renamed. It answers how the floor is called now. */
    'pages/houseExd/index/addFloor': {
      query: { buildingProjectId: string; buildingInfoId: string; originalFloor?: number; roomQuantity?: number }
      result: string
    }
    'pages/houseExd/index/whole-edit': HouseEdit & { query: { isShared?: 1 } }
    'pages/houseExd/index/share-edit-room': HouseEdit
    'pages/houseExd/index/single-edit-room': HouseEdit
    'pages/houseExd/index/edit-photo': { input: { house: HouseView } | { project: ProjectView } }
    'pages/houseExd/index/achievement': { query: { type: 1; houseId: string } }
    'pages/houseExd/index/rentAllocation': {
      /** With `houseType` the rights over that kind's prices count. */
      query: { houseType?: number }
      input: { prices: Prices; fields: PriceFields; area?: number; isMonthly?: boolean }
      result: Prices
    }
    'pages/houseExd/index/rentAllocationEdit': OfHouse & { query: { moduleMark?: string } }
    'pages/houseExd/index/editPropertyInfo': OfHouse
    'pages/houseExd/desc-edit': OfHouse
    'pages/houseExd/index/propertyInfo': OfHouse
    'pages/houseExd/videoOpen': { query: { url: string } }
    'pages/houseExd/index/followBox': { query: { houseId: string; sourceType?: string }; result: true }
    'pages/houseExd/sharingHouse': {
      /** 1 shares the house of `houseId`, 2 the rooms of a `ShareScope`; the chosen ones are joined by commas. */
      query: { type: 1 | 2; houseId?: string; houseScope?: number; houseIds?: string }
    }
    /** With an input it hands the chosen pictures back. */
    'pages/houseSubcontract/material': { input?: 'pick'; result: FileRecord[] }
    'pages/houseSubcontract/materialDetail': {
      /** With `isPicking` its pictures can be taken. */
      query: { id: string; alias?: string; type: number; isPicking?: 1 }
      result: FileRecord[]
    }
    'pages/house/addMaterial': { query: { type: number; picInfoId?: string } }
    'pages/houseSubcontract/propertyOwner': {
      /** With `index` that owner is changed; without it owners are added. The whole new list comes back. */
      input: { owners: readonly PropertyOwner[]; index?: number; required?: boolean }
      result: PropertyOwner[]
    }
    'pages/houseSubcontract/single/projectList': Plain
    'pages/houseSubcontract/single/manageProjects': { query: { buildingProjectId: string } }
  }
  interface Aliases {
    houses: typeof aliases
  }
}
