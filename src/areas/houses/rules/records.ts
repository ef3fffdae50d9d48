import type { GoodsOfKind } from '@/areas/goods/api'
import type { FileRecord } from '@/core/api/files'
import { copyOf } from '@/core/copy'
import type { Day } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { CommunityAudit } from '../api/houses'
import { BusinessMode, GasSupply, GenderRequirement, ViewingTime } from '../codes'
import { blankPrices } from './prices'

// What the house forms hold and send, in groups of fields that belong together. A blank record names a group's
// fields and their first values. Amounts are fen, days "YYYY-MM-DD".

const unset = <Value = number>() => undefined as Value | undefined
export const SOUTH = 2

/** The blank's fields, with a copy of whatever the source knows of them. */
export function filled<Form extends object>(blank: Form, source: object | undefined): Form {
  const known = (source ?? {}) as Record<string, unknown>
  return Object.fromEntries(Object.entries(blank).map(([key, value]) => [key, copyOf(known[key] ?? value)])) as Form
}

/** A saved record in its form. The choices that it leaves open stay open: those of a new record aren't its own. */
export function reopened<Form extends object>(blank: Form, record: object): Form {
  const choices = Object.entries(blank).filter(([, value]) => typeof value === 'number')
  return filled({ ...blank, ...Object.fromEntries(choices.map(([key]) => [key, undefined])) }, record)
}

export const blankCommunity = () => ({
  cityId: '',
  communityId: '',
  communityName: '',
  communityInfo: {} as CommunityAudit,
})
export type CommunityChoice = ReturnType<typeof blankCommunity>

/** Floors are texts, since "B1" lies below ground. */
const blankDoor = () => ({ doorplate: '', currentFloor: '', totalFloor: '' })
export type Door = ReturnType<typeof blankDoor>

export const blankStaff = () => ({ deptId: '', deptName: '', maintainerId: '', maintainerName: '' })
export type Staff = ReturnType<typeof blankStaff>

export const blankLayout = () => ({ room: 1, livingRoom: 1, kitchen: 1, toilet: 1 })
export type Layout = ReturnType<typeof blankLayout>

const blankSpace = () => ({
  houseArea: unset(),
  houseInnerArea: unset(),
  orientation: SOUTH,
  propertyFees: unset<Fen>(),
})
export type Space = ReturnType<typeof blankSpace>

const blankSupplies = () => ({
  waterType: 1,
  electricityType: 1,
  heatingType: 0,
  gasType: GasSupply.present as number,
})
export type Supplies = ReturnType<typeof blankSupplies>

export const blankFittings = () => ({
  ...blankSupplies(),
  houseBizMode: BusinessMode.direct as number,
  isHaveElevator: 1,
})
export type Fittings = ReturnType<typeof blankFittings>

const blankDecoration = () => ({ decorationTypeId: '', initDecorationTypeId: '' })

/** Who may live there. */
export const blankResidents = () => ({
  userLimit: unset(),
  genderRequire: GenderRequirement.none as GenderRequirement,
  receptionRequireIdList: [] as string[],
})

/** What holds for whoever wants to live there. */
const blankConditions = () => ({
  ...blankResidents(),
  viewType: ViewingTime.anyTime as ViewingTime,
  avaliableDate: '',
  firstAvaliableDate: '',
})
export type Conditions = ReturnType<typeof blankConditions>

const blankLetting = () => ({
  ...blankConditions(),
  isShortRent: 1,
  /** The tags' names. */
  tagList: [] as string[],
})
export type Letting = ReturnType<typeof blankLetting>

/** The two flags say that a text was generated and not touched since. */
const blankListing = () => ({ title: '', promotionDesc: '', titleFul: false, descriptionFul: false })
export type Listing = ReturnType<typeof blankListing>

const blankNotes = () => ({ lableList: [] as string[], vrUrl: '', comment: '' })
export type Notes = ReturnType<typeof blankNotes>

export const blankOwner = () => ({ name: '', gender: 1, phone: '', idType: 1, idNo: '' })
export type PropertyOwner = ReturnType<typeof blankOwner>

export const blankProperty = () => ({
  propertyType: '',
  propertyNo: '',
  propertyAddress: '',
  propertyBuildingNo: '',
  propertyUnit: '',
  propertyDoorplate: '',
  propertyOwnerList: [] as PropertyOwner[],
  propertyPicList: [] as FileRecord[],
  realEstateNo: '',
  propertyObtainingDate: '' as Day,
  rentalPropertyArea: unset(),
  shareLandArea: unset(),
  taxpayerType: unset(),
  propertyUse: unset(),
})
export type Property = ReturnType<typeof blankProperty>

export const blankFiling = () => ({
  purposes: 'RESIDENCE',
  regionCode: '',
  regionName: '',
  street: '',
  publisherType: 3,
  organizationName: '',
  legalPersonName: '',
  businessLicense: '',
  idCard: '',
  checkCode: '',
  checkPlatform: '',
  checkDate: '' as Day,
  checkDueTime: '' as Day,
  checkUrl: '',
})
export type Filing = ReturnType<typeof blankFiling>

export const blankAccounts = () => ({
  coldWaterAccountNumber: '',
  electicAccountNumber: '',
  gasAccountNumber: '',
  hotWaterAccountNumber: '',
  recycledWaterAccountNumber: '',
  heatingAccountNumber: '',
  wifiAccount: '',
  wifiPassword: '',
})
export type Accounts = ReturnType<typeof blankAccounts>

export const blankBroadband = () => ({
  /** Of a stored record: a save without it would be taken for a further one. */
  id: unset<string>(),
  houseId: unset<string>(),
  ispTypeId: '',
  ispName: '',
  speedM: unset(),
  paymentMode: '',
  installTime: '' as Day,
  beginUseTime: '' as Day,
  overdueTime: '' as Day,
  broadbandAccount: '',
  broadbandPassword: '',
  wifiAccount: '',
  wifiPassword: '',
  routerAccount: '',
  adminPassword: '',
  accountType: '',
  accountName: '',
  accountNo: '',
  repairPhone: '',
  price: unset<Fen>(),
  priceType: '',
  remark: '',
})
export type Broadband = ReturnType<typeof blankBroadband>
export const broadbandSecrets = ['broadbandPassword', 'wifiPassword', 'adminPassword'] as const

/** In the order in which they are shown, the video first. */
const blankMedia = () => ({ picVideoList: [] as FileRecord[] })

/** What can be changed of a house in a community. A shared house is let by its rooms, and uses none of the letting. */
export const blankHouse = () => ({
  ...blankCommunity(),
  buildingNo: '',
  unit: '',
  houseAlias: '',
  ...blankDoor(),
  ...blankLayout(),
  ...blankSpace(),
  ...blankFittings(),
  ...blankDecoration(),
  ...blankLetting(),
  ...blankListing(),
  ...blankNotes(),
  ...blankProperty(),
  ...blankFiling(),
  ...blankAccounts(),
})
export type HouseForm = ReturnType<typeof blankHouse>

export const blankNewHouse = () => ({
  ...blankHouse(),
  ...blankStaff(),
  ...blankPrices(),
  ...blankMedia(),
  roomGoodsList: [] as GoodsOfKind[],
  houseBroadbandForm: blankBroadband(),
})
export type NewHouse = ReturnType<typeof blankNewHouse>

/** One room of a shared house. */
export const blankRoom = () => ({
  roomName: '',
  roomLevel: '',
  checkCode: '',
  vrUrl: '',
  comment: '',
  ...blankSpace(),
  ...blankLetting(),
  ...blankListing(),
})
export type RoomForm = ReturnType<typeof blankRoom>

export const blankNewRoom = () => ({
  ...blankRoom(),
  ...blankPrices(),
  ...blankMedia(),
  roomGoodsList: [] as GoodsOfKind[],
})
export type NewRoom = ReturnType<typeof blankNewRoom>

/** A room of a project, or the shared part of a suite. */
export const blankProjectRoom = () => ({
  roomName: '',
  cityId: '',
  comment: '',
  ...blankDoor(),
  ...blankSpace(),
  ...blankConditions(),
  ...blankProperty(),
  ...blankFiling(),
  ...blankAccounts(),
})
export type ProjectRoomForm = ReturnType<typeof blankProjectRoom>

/** What several rooms of a project are given at once. */
export const blankRoomSettings = () => ({
  houseArea: unset(),
  houseInnerArea: unset(),
  orientation: SOUTH,
  ...blankPrices(),
  avaliableDate: '',
  userLimit: unset(),
})
export type RoomSettings = ReturnType<typeof blankRoomSettings>

export const blankRoomType = () => ({
  name: '',
  ...blankSpace(),
  isShortRent: 1,
  viewType: ViewingTime.anyTime as ViewingTime,
  waterType: 1,
  electricityType: 1,
  introduction: '',
  vrUrl: '',
  /** The tags' ids. */
  tagList: [] as string[],
  goodsList: [] as { id: string; name: string; quantity: number }[],
  ...blankLayout(),
  ...blankDecoration(),
  ...blankResidents(),
  ...blankPrices(),
  ...blankMedia(),
})
export type RoomTypeForm = ReturnType<typeof blankRoomType>

export const blankCompany = () => ({ companyName: '', companyLicenseNo: '', businessFormatType: '' })
export type ProjectCompany = ReturnType<typeof blankCompany>

/** What describes a project beside its name, place and buildings. */
export const blankProjectDetails = () => ({
  no: '',
  contactNumber: '',
  checkCode: '',
  houseBizMode: BusinessMode.direct as number,
  projectIntro: '',
  peripheryIntro: '',
  checkInIntro: '',
  projectConfigIdList: [] as string[],
  projectTagList: [] as string[],
  ...blankSupplies(),
  ...blankCompany(),
  ...blankNotes(),
})
export type ProjectDetails = ReturnType<typeof blankProjectDetails>

export const blankProject = () => ({
  name: '',
  ...blankCommunity(),
  ...blankStaff(),
  ...blankProjectDetails(),
  ...blankMedia(),
})
export type ProjectForm = ReturnType<typeof blankProject>

export const removedIds = (loaded: readonly { id: string }[] = [], current: readonly { id: string }[] = []): string[] =>
  loaded.map(({ id }) => id).filter(id => !current.some(kept => kept.id === id))

export const layoutText = ({ room, livingRoom = 0, kitchen = 0, toilet = 0 }: Partial<Layout>) =>
  room === undefined ? undefined : `${room}室${livingRoom}厅${kitchen}厨${toilet}卫`

export const areaText = (size: number | undefined) => (size ? `${size}㎡` : undefined)
