import type { TagType } from '../../../src/areas/houses/codes'
import {
  type ChangeType,
  type GenderRequirement,
  type HouseType,
  type RentalMode,
  type RoomStatus,
  type ViewingTime,
} from '../../../src/areas/houses/codes'
import type { HouseAccounts, HouseFiling, PriceRule, PropertyInfo } from '../../../src/areas/houses/api/view'
import type { Fen } from '../../../src/core/money'
import { Table } from '../../table'

/** The companies share the list of communities. */
export interface Community {
  id: string
  name: string
  address: string
  cityId: string
  cityName: string
  areaId: string
  areaName: string
  townId: string
  townName: string
  lat: number
  lng: number
}

/** A picture in the place where a house shows it; `kind` says what can be seen. */
export interface Picture {
  fileId: string
  kind: number
}

export interface Project {
  id: string
  tenantId: string
  name: string
  communityId: string
  deptId: string
  maintainerId: string
  introduction: string
  pictures: Picture[]
}

/** A building, or one of its units when each is entered by itself. */
export interface Building {
  id: string
  projectId: string
  buildingNo: string
  unit: string
  hasEntranceGuard: boolean
}

export interface Layout {
  room: number
  livingRoom: number
  kitchen: number
  toilet: number
  area: number
  innerArea: number
  orientation: number
}

/** What the rooms of a project have in common. */
export interface RoomType extends Layout {
  id: string
  projectId: string
  name: string
  userLimit: number
  price: Fen
  basePrice: Fen
  pictures: Picture[]
}

/** The flat or public area behind one door; its rooms share it. */
export interface Home {
  id: string
  tenantId: string
  houseType: HouseType
  rentalMode: RentalMode
  communityId: string
  projectId?: string
  buildingId?: string
  buildingNo: string
  unit: string
  floor: number
  floors: number
  doorplate: string
  alias: string
  deptId: string
  maintainerId: string
  /** Empty where nobody inspects it regularly. */
  inspectorId: string
  /** Where it is not the inspector's own number. */
  inspectorPhone?: string
  /** Shown whenever one of its rooms is opened. */
  reminder: string
  property: PropertyInfo
  accounts: Partial<HouseAccounts>
  filing?: HouseFiling
  broadband?: object
}

export interface Lock {
  reasonId: string
  comment: string
  /** Without a period it holds until somebody unlocks. */
  begin?: number
  end?: number
  empId: string
}

export type AfterRentTag = Exclude<TagType, typeof TagType.noElectricityShare>

/**
 * What has an id of its own: a house let whole, a room of a shared one, or the
 * part that the rooms share. The last has its home's id, as a house let whole has.
 */
export interface Room extends Layout {
  id: string
  home: Home
  name: string
  number: string
  price: Fen
  basePrice: Fen
  /** Base prices for parts of the year. */
  priceRules?: PriceRule[]
  preferentialPrice: Fen
  /** Set by hand: let without a contract, being set up, or closed. Everything else follows from the records. */
  setStatus?: (typeof RoomStatus)['let' | 'configuring' | 'closed']
  lock?: Lock
  /** What the tenant has announced, and for which day. */
  tag?: { type: AfterRentTag; time?: number }
  isOutOfPublicElectricity: boolean
  /** Since when it can be let. */
  readySince: number
  decorationTypeId: string
  /** As the owner handed it over. */
  initDecorationTypeId: string
  tags: string[]
  requirementIds: string[]
  genderRequire: GenderRequirement
  userLimit: number
  isShortRent: boolean
  viewType: ViewingTime
  levelId?: string
  roomTypeId?: string
  description: string
  comment: string
  reminder: string
  pictures: Picture[]
  vrUrl: string
}

/** Something that staff did with a room. */
export interface RoomChange {
  id: string
  roomId: string
  type: ChangeType
  content: string
  createTime: number
  empId: string
}

export const createHouseData = () => ({
  /** By enterprise: whose empty houses it may offer too. */
  partners: new Map<string, string[]>(),
  communities: new Table<Community>({}),
  projects: new Table<Project, 'tenant'>({ tenant: project => project.tenantId }),
  buildings: new Table<Building, 'project'>({ project: building => building.projectId }),
  roomTypes: new Table<RoomType, 'project'>({ project: type => type.projectId }),
  rooms: new Table<Room, 'home' | 'tenant'>({ home: room => room.home.id, tenant: room => room.home.tenantId }),
  /** Deleted ones: records of what happened there still name them. */
  removedRooms: new Table<Room, 'home'>({ home: room => room.home.id }),
  changes: new Table<RoomChange, 'room'>({ room: change => change.roomId }),
})

export type HouseData = ReturnType<typeof createHouseData>
