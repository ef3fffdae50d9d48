import type { TagType } from '../../../src/areas/houses/codes'
import {
  type ChangeType,
  type GenderRequirement,
  type HouseType,
  type RentalMode,
  type RoomStatus,
  type ViewingTime,
} from '../../../src/areas/houses/codes'
import type { CommunityAudit } from '../../../src/areas/houses/api/houses'
import type { PictureGroupForm } from '../../../src/areas/houses/api/pictures'
import type { PriceRule, PropertyInfo } from '../../../src/areas/houses/api/view'
import type { RentTerms } from '../../../src/areas/houses/rules/prices'
import type {
  Accounts,
  Broadband,
  Filing,
  Fittings,
  ProjectDetails,
  RoomTypeForm,
} from '../../../src/areas/houses/rules/records'
import type { Numbering } from '../../../src/areas/houses/rules/roomNumbers'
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
  /** Only where the platform has not simply approved it. */
  audit?: CommunityAudit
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
  details: ProjectDetails
  pictures: Picture[]
}

/** A building, or one of its units when each is entered by itself. */
export interface Building {
  id: string
  projectId: string
  buildingNo: string
  unit: string
  hasEntranceGuard: boolean
  hasElevator: boolean
  /** How its rooms were numbered; further ones follow suit. */
  numbering?: Numbering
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

export interface Pricing {
  /** By the month. */
  price: Fen
  /** Where it is set, the rent follows from it and the area. */
  squareMeterPrice?: Fen
  basePrice: Fen
  /** Base prices for parts of the year. */
  priceRules?: PriceRule[]
  preferentialPrice: Fen
  terms: RentTerms
}

/** What the rooms of a project have in common. */
export interface RoomType extends Layout, Pricing {
  id: string
  projectId: string
  name: string
  userLimit: number
  /** What only its own form reads. */
  details: Partial<RoomTypeForm>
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
  fittings: Fittings
  accounts: Partial<Accounts>
  filing?: Partial<Filing>
  broadband?: Broadband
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
export interface Room extends Layout, Pricing {
  id: string
  home: Home
  name: string
  number: string
  propertyFees?: Fen
  /** Set by hand: let without a contract, being set up, or closed. Everything else follows from the records. */
  setStatus?: (typeof RoomStatus)['let' | 'configuring' | 'closed']
  lock?: Lock
  /** What the tenant has announced, and for which day. */
  tag?: { type: AfterRentTag; time?: number }
  isOutOfPublicElectricity: boolean
  /** Since when it can be let. */
  readySince: number
  /** The days that staff have named for moving in: next, and for the first time. */
  availableDate?: number
  firstAvailableDate?: number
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
  /** Where a room of a shared house has a code of its own in the city's file. */
  checkCode?: string
  title?: string
  description: string
  /** For the staff only. */
  labels?: string[]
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

/** Pictures that several houses can use. */
export interface PictureGroup extends Omit<PictureGroupForm, 'pictureList'> {
  id: string
  tenantId: string
  pictures: Picture[]
}

export const createHouseData = () => ({
  /** By enterprise: whose empty houses it may offer too. */
  partners: new Map<string, string[]>(),
  communities: new Table<Community>({}),
  projects: new Table<Project, 'tenant'>({ tenant: project => project.tenantId }),
  buildings: new Table<Building, 'project'>({ project: building => building.projectId }),
  roomTypes: new Table<RoomType, 'project'>({ project: type => type.projectId }),
  rooms: new Table<Room, 'home' | 'tenant'>({ home: room => room.home.id, tenant: room => room.home.tenantId }),
  pictureGroups: new Table<PictureGroup>({}),
  changes: new Table<RoomChange, 'room'>({ room: change => change.roomId }),
})

export type HouseData = ReturnType<typeof createHouseData>
