import type { CustomerType, Sex } from '@/areas/people/codes'
import type { Stamp } from '@/core/endpoint'
import type { BusinessStatus, HouseType, LOCKED_ROOMS, MediaType, RentalMode, RoomStatus } from '../codes'
import type { Fen } from '@/core/money'
import type { PageQuery } from '@/core/request'
import type { FileRecord } from '@/core/api/files'
import type { HouseEntry } from './houses'
import type { RoomStay } from './view'
import type { TenantStatus } from '@/areas/tenantContracts/codes'

type Flag = 0 | 1
/** Empty or null for no condition. */
type Criterion<Value> = Value | '' | null

/** What boards, lists, statistics, the map and the vacant lists narrow by; amounts in fen. */
export interface HouseCriteria {
  status?: Criterion<RoomStatus | typeof LOCKED_ROOMS>
  bizStatus?: Criterion<BusinessStatus>
  isHasBook?: Flag
  isLocked?: Flag
  lockedReason?: string
  /** A number of `houseKeywords`. */
  fuzzyQueryType?: number | string
  fuzzyKeyword?: string
  deptId?: string
  maintainerId?: string
  cityId?: string
  areaId?: string
  townId?: string
  communityId?: string
  /** The house with all its rooms. */
  housePid?: string
  houseId?: string
  buildingProjectId?: string
  buildingInfoId?: string
  /** Several projects; of each the whole or the buildings that are listed. */
  buildProjectList?: { buildingProjectId: string; buildingInfoId: string[] }[]
  roomTypeIdList?: string[]
  houseTypeList?: number[] | null
  /** Narrows rooms of shared houses only. */
  roomLevelList?: string[]
  room?: Criterion<number>
  orientation?: Criterion<number>
  /** Names. */
  tagList?: string[] | null
  receptionRequireIdList?: string[] | string
  decorationTypeId?: string
  initDecorationTypeId?: string
  genderRequire?: Criterion<number>
  isShortRent?: Criterion<number>
  viewType?: Criterion<number>
  /** A `FloorType`. */
  floorType?: Criterion<number>
  isHavePic?: Criterion<number>
  actualPriceBegin?: Criterion<Fen>
  actualPriceEnd?: Criterion<Fen>
  basePriceBegin?: Criterion<Fen>
  basePriceEnd?: Criterion<Fen>
  houseAreaBegin?: Criterion<number>
  houseAreaEnd?: Criterion<number>
  vacantDaysBegin?: Criterion<number>
  vacantDaysEnd?: Criterion<number>
  floorBegin?: Criterion<number>
  floorEnd?: Criterion<number>
}

export type BoardQuery = PageQuery & HouseCriteria
export type HouseListQuery = BoardQuery & { sort?: string; order?: 'asc' | 'desc' | '' }

/** How many houses and rooms there are, and how many of them are let; rates as texts. */
export interface HouseFigures {
  totalHouseQuantity: number
  totalRoomQuantity: number
  totalAlreadyRoomQuantity: number
  vacantQuantity: number
  rentAlreadyQuantity: number
  dispositionQuantity: number
  lockedQuantity: number
  bookQuantity: number
  rentRate: string
  /** How the rates are reckoned. */
  rentRateWay: string
  /** Let, in square metres. */
  rentArea: number
  wholeHouseQuantity: number
  wholeRoomQuantity: number
  wholeLockedQuantity: number
  wholeRentAlreadyQuantity: number
  wholeRentRate: string
  shareHouseQuantity: number
  shareRoomQuantity: number
  shareLockedQuantity: number
  shareRentAlreadyQuantity: number
  shareRentRate: string
}

export interface RoomDoorLock {
  id: string
  brand: number
  brandName: string
  /** 1 online, 2 offline. */
  onlineStatus: number
  onlineStatusName: string
  /** Battery, in percent; not every lock tells it. */
  power?: number
}

/** `valveStatus` 2: cut off. */
export interface RoomMeter {
  id: string
  valveStatus: number
  meterType?: number
}

/** A room as the cells of a board show it. */
export interface RoomCell {
  houseId: string
  housePid: string
  houseType: HouseType
  rentalMode: RentalMode
  /** "A" of a shared house; "整租" of a house let whole. */
  roomName: string
  /** With the door plate: "1203-A". */
  fullRoomName: string
  doorplate: string
  status: RoomStatus
  isLocked: Flag
  isBook: Flag
  actualPrice: Fen
  /** Days without a tenant; 0 while somebody lives there. */
  vacantDays: number
  renterRemainingDays?: number
  contractStatus?: TenantStatus
  isBillOverdue: Flag
  checkInInfo?: { houseCheckInId: string }
  gender?: Sex
  renterContract?: { customerType: CustomerType }
  doorLock?: RoomDoorLock
  electricMeter?: RoomMeter
  waterMeter?: RoomMeter
  isRepairUndone: Flag
  isCleanUndone: Flag
  isDistributionUndone: Flag
  /** A picture that warns of a long vacancy. */
  forewarningIcon?: string
}

export interface BuildingUnit {
  buildingNo: string
  unit: string
  houseRoomList: RoomCell[]
}

/** All houses of a community. */
export interface CommunityCard extends HouseFigures {
  communityId: string
  communityName: string
  areaName: string
  /** Rooms, where `totalHouseQuantity` counts houses. */
  roomNum: number
  buildingUnitList: BuildingUnit[]
}

/** One house with its rooms. */
export interface HouseCard extends HouseFigures {
  housePid: string
  houseAlias: string
  fullAddress: string
  communityId: string
  roomNum: number
  houseRoomList: RoomCell[]
}

export interface CoverPicture {
  fileType: MediaType
  fileUrl: string
  small: string
}

/** A house or room as lists show it. */
export interface HouseRow extends RoomCell, HouseEntry {
  houseId: string
  housePid: string
  actualPrice: Fen
  renterContract?: RoomStay & { customerType: CustomerType }
  communityName: string
  areaName: string
  cityName: string
  coverPicture?: CoverPicture
  room: number
  livingRoom: number
  toilet: number
  houseArea: number
  orientationName: string
  currentFloor: number
  totalFloor: number
  tagList: string[]
  genderRequire: number
  roomLevelName?: string
  roomTypeName?: string
  /** The end of the owner's contract. */
  hbizOwnerEndTime?: Stamp
  /** Of a partner's house: who lets it. */
  apartmentName?: string
  isCooperation: Flag
  isContractBeExpired: Flag
}

export interface FloorCells {
  floor: number
  roomList: RoomCell[]
}

/** A building of a project, or one of its units. */
export interface BuildingCard extends HouseFigures {
  buildigInfoId: string
  /** The same as requests spell it. */
  buildingInfoId?: string
  buildingProjectId: string
  buildigProjectName: string
  /** "1栋2单元" */
  buildingInfoName: string
  buildingList: {
    buildingNo: string
    unit: string
    floorList: FloorCells[]
    buildingPublicHouseRoomDTOList: RoomCell[]
  }[]
  buildingProjectPublicHouseRoomList: RoomCell[]
}

/** Pictures and videos as houses show them. */
export interface HousePicture extends FileRecord {
  fileType: MediaType
  middle: string
  small: string
  /** Of a video. */
  videoUrl?: string
}
