import type {
  BusinessStatus,
  GenderRequirement,
  HouseType,
  LockType,
  RentalMode,
  RoomStatus,
  ViewingTime,
} from '../codes'
import type { Fen, Yuan } from '@/core/money'
import type { Audit } from '@/areas/approvals/api'
import type { HouseFee, SchemeTerms, StoredPrices } from '../rules/prices'
import type { Accounts, Filing, Fittings, ProjectDetails, Property } from '../rules/records'
import type { Building } from './projects'
import type { ById, IdName, Stamp } from '@/core/endpoint'
import type { CustomerType } from '@/areas/people/codes'
import type { TenantStatus } from '@/areas/tenantContracts/codes'
import type { CoverPicture, HousePicture, RoomDoorLock, RoomMeter } from './board'
import type { CommunityAudit, RoomGood } from './houses'

type Flag = 0 | 1

/** The tenant contract in force, as the detail of its house shows it. */
export interface HouseTenant extends Pick<Audit, 'auditStatus'> {
  /** 1: an approved contract may still be declared void. */
  auditingAllowObsolete: Flag
  customerType: CustomerType
  renterName: string
  renterPhone: string
  renterManagerName: string
  renterManagerPhone: string
}

/** `currentPrice` is the rent that the scheme makes; not every view tells it. */
export type ViewedScheme = SchemeTerms & { currentPrice?: Fen }

export interface PriceRule {
  /** 0 between two days, 1 all other times. */
  timeType: number
  beginTime?: Stamp
  endTime?: Stamp
  price: Fen
}

/** The house that a room belongs to. */
export interface ParentHouse {
  id: string
  lat: number
  lng: number
  cityId?: string
  cityName: string
  areaName: string
  communityId: string
  deptId: string
  maintainerId: string
  houseAlias: string
  checkCode: string
  pubFullAddress: string
  // Of what the rooms share.
  pubAreaPicList?: HousePicture[]
  houseArea?: number
  orientation?: number
}

/**
 * A house, a room or a public area with all that its detail shows; the same fields for every kind. Its property stands
 * here too with some gateways.
 */
export interface HouseView extends Partial<Accounts>, Partial<Filing>, PropertyInfo, Fittings, StoredPrices {
  id: string
  /** The house that the room belongs to; its own id for a house let whole and for a public area. */
  housePid: string
  houseType: HouseType
  rentalMode: RentalMode
  /** 1: the house of a partner, without its business. */
  isCooperation: Flag
  /** Of a partner's house: who lets it. */
  apartmentName?: string
  houseInfo: ParentHouse

  // Where
  fullAddress: string
  /** Of the house as a whole, for its rooms. */
  pubFullAddress: string
  cityId: string
  cityName: string
  areaName: string
  communityId: string
  communityName: string
  communityInfo: CommunityAudit
  buildingNo: string
  unit: string
  doorplate: string
  roomName: string
  houseAlias: string
  currentFloor: number
  totalFloor: number
  lat: number
  lng: number
  buildingProjectId?: string
  projectName?: string
  buildingInfoId?: string

  // Who looks after it
  deptId: string
  deptName: string
  maintainerId: string
  maintainerName: string
  maintainerPhone: string
  inspectorId: string
  inspectorName: string
  inspectorPhone: string
  inspectorList: { inspectorId: string; inspectorName: string; inspectorPhone: string }[]

  // What it is like
  room: number
  livingRoom: number
  kitchen: number
  toilet: number
  houseArea: number
  houseInnerArea: number
  orientation?: number
  decorationTypeId: string
  initDecorationTypeId: string
  isHaveElevator: Flag
  propertyFees?: Fen
  tagList: string[]
  /** For the staff only. */
  lableList: string[]
  receptionRequireIdList: string[]
  genderRequire: GenderRequirement
  userLimit?: number
  isShortRent: Flag
  viewType: ViewingTime
  avaliableDate: Stamp
  firstAvaliableDate?: Stamp
  roomLevel: string
  roomTypeId?: string
  title: string
  promotionDesc: string
  comment: string
  remindContent: string
  /** The reminder of the whole house. */
  publicRemindContent: string
  goodsList: RoomGood[]

  // Prices
  actualPrice: Fen
  otherExpenses: HouseFee[]
  rentSchemeList: ViewedScheme[]
  /** Of all rooms of the house, against what the owner gets. */
  rentDifferenceInfo: { totalRentMoney: Fen; totalDeposit: Fen; difference: Fen; estimatedDifference: Fen }

  // Pictures: of the whole house, of the room, of its type, of its project
  picList: HousePicture[]
  roomPicList: HousePicture[]
  roomTypePicList: HousePicture[]
  projectPicList: HousePicture[]
  vrUrl: string
  roomTypeVrUrl: string

  // How it stands
  status: RoomStatus
  bizStatus?: BusinessStatus
  contractStatus?: TenantStatus
  contractId: string
  renterContractInfo?: HouseTenant
  renterRemainingDays?: number
  vacantDays: number
  /** `openEnded` while it is locked, `period` for a lock whose days are yet to come. */
  lockedType: LockType
  isHasBook: Flag
  isContractBeSigned: Flag
  isSyncTenant: Flag
  isBillReceivable: Flag
  isBillOverdue: Flag
  isInspectionUndone: Flag

  // After-rent tags
  isQuitApplyUndone: Flag
  isSubletApplyUndone: Flag
  isChangeApplyUndone: Flag
  isExtendApplyUndone: Flag
  quitApplyTime?: Stamp
  subletApplyTime?: Stamp
  changeApplyTime?: Stamp
  extendApplyTime?: Stamp
  /** 1: takes no part in the public areas' electricity. */
  isNotPubElectricAllocation: Flag

  /** The rooms of the house; the public area is the one called "公区". */
  roomList: {
    id: string
    roomName: string
    status: RoomStatus
  }[]
  /** Smart devices tie a public area to its place. */
  isBindSmartDevice: Flag
  doorLock?: RoomDoorLock
}

/** Who rents or lives in a room, as far as its quick links show it. */
export interface RoomStay {
  renterName?: string
  renterPhone?: string
  houseCheckInName?: string
  houseCheckInPhone?: string
  renterBeginTime?: Stamp
  renterEndTime?: Stamp
  houseCheckInBeginTime?: Stamp
  houseCheckInEndTime?: Stamp
  /** 90: the deposit is an amount. */
  depositMonth?: number
  /** 99: paid at once. */
  periodMonth?: number
  deposit?: Fen
}

/** What the quick links of a room show; laid over the record that was pressed. */
export interface RoomSummary {
  id: string
  houseId: string
  housePid: string
  houseType: HouseType
  renrentalMode: RentalMode
  fullAddress: string
  cityName: string
  areaName: string
  /** Of a room that lies in a house. */
  houseInfo?: ParentHouse
  deptId: string
  maintainerId: string
  lockedType?: LockType
  renterContract?: RoomStay & {
    renterContractId: string
    renterContractMainId: string
    renterModelType: number
    customerType: number
  }
  checkInInfo?: RoomStay & { houseCheckInId: string }
  ownerContract?: {
    contractId: string
    name: string
    phone: string
    managerName: string
    managerPhone: string
    beginTime: Stamp
    endTime: Stamp
    depositMonth: number
    periodMonth: number
    deposit: Fen
    ownerContractMode: number
  }
  doorLock?: RoomDoorLock
  electricMeter?: RoomMeter
  waterMeter?: RoomMeter
}

/** Ownership and use of a house. */
export type PropertyInfo = Partial<Property>

export type ProjectView = IdName &
  ProjectDetails & {
    cityId: string
    communityId: string
    communityInfo: CommunityAudit
    projectConfig: ById[]
    cityName: string
    areaName: string
    communityName: string
    address: string
    lat: number
    lng: number
    deptId: string
    deptName: string
    maintainerId: string
    maintainerName: string
    maintainerPhone: string
    coverPicture?: CoverPicture
    /** The lowest monthly rent of its rooms. */
    minActualPrice?: Yuan
    /** Of its only building, or its first. */
    buildingNo?: string
    unit?: string
    buildingInfoList: Building[]
    picList: HousePicture[]
  }
