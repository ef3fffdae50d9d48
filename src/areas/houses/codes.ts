import type { CodeOf, StateLooks } from '@/core/codes'

/** A public area belongs to a centralized project, to one of its buildings or to one floor. */
export const HouseType = { whole: 1, shared: 2, centralized: 3, projectArea: 5, buildingArea: 6, floorArea: 7 } as const
export type HouseType = CodeOf<typeof HouseType>

export const RentalMode = { whole: 1, byRoom: 2 } as const
export type RentalMode = CodeOf<typeof RentalMode>

/** `livedIn`: somebody has checked in without a contract. */
export const RoomStatus = { vacant: 1, livedIn: 2, let: 3, configuring: 4, closed: 8 } as const
export type RoomStatus = CodeOf<typeof RoomStatus>

/** A lock is no status, but lists accept this number in the place of one. */
export const LOCKED_ROOMS = 5

export const roomStates: StateLooks<RoomStatus> = {
  [RoomStatus.vacant]: { text: '空置', tone: 'free' },
  [RoomStatus.livedIn]: { text: '已入住', tone: 'let' },
  [RoomStatus.let]: { text: '已租', tone: 'let' },
  [RoomStatus.configuring]: { text: '配置', tone: 'due' },
  [RoomStatus.closed]: { text: '关闭', tone: 'off' },
}

/** The statuses that lists of houses can be narrowed to. */
export const roomStatuses = [RoomStatus.vacant, RoomStatus.let, RoomStatus.configuring, RoomStatus.closed].map(
  value => ({ value, label: roomStates[value].text }),
)

/** The state of the room's tenancy and of its bills. */
export const BusinessStatus = {
  unsigned: 1,
  unconfirmed: 2,
  running: 3,
  endsSoon: 4,
  expired: 5,
  dueToday: 6,
  overdue: 7,
} as const
export type BusinessStatus = CodeOf<typeof BusinessStatus>

export const businessStatuses = [
  { value: BusinessStatus.unsigned, label: '待签字' },
  { value: BusinessStatus.unconfirmed, label: '待确认' },
  { value: BusinessStatus.running, label: '履约中' },
  { value: BusinessStatus.endsSoon, label: '预到期' },
  { value: BusinessStatus.expired, label: '已到期' },
  { value: BusinessStatus.dueToday, label: '有收款' },
  { value: BusinessStatus.overdue, label: '有欠款' },
] as const

export const OpenOrClose = { open: 1, close: 2 } as const
export type OpenOrClose = CodeOf<typeof OpenOrClose>

export const LockType = { unlocked: 0, openEnded: 1, period: 2 } as const
export type LockType = CodeOf<typeof LockType>

/** What a tenant has announced. `noElectricityShare` is set the same way, but stands beside the others. */
export const TagType = { quit: 1, sublet: 2, roomChange: 3, extension: 4, noElectricityShare: 5 } as const
export type TagType = CodeOf<typeof TagType>

/** What an entry of a room's log is about; `details` are the edits of a centralized room. */
export const ChangeType = { rent: 1, steward: 3, status: 5, lock: 6, details: 7 } as const
export type ChangeType = CodeOf<typeof ChangeType>

export const GenderRequirement = { none: 0, men: 1, women: 2 } as const
export type GenderRequirement = CodeOf<typeof GenderRequirement>

/** When a house can be viewed. */
export const ViewingTime = { anyTime: 1, byAppointment: 2 } as const
export type ViewingTime = CodeOf<typeof ViewingTime>

/** The third of a building's height that a floor lies in. */
export const FloorType = { low: 1, middle: 2, high: 3 } as const

export const MediaType = { video: 1, picture: 2 } as const
export type MediaType = CodeOf<typeof MediaType>

/** What a house is searched for. */
export const SearchPurpose = {
  reservation: 1,
  tenantContract: 2,
  ownerContract: 3,
  bill: 4,
  viewing: 6,
  goods: 7,
  workOrder: 8,
  broadband: 11,
  tenantWorkOrder: 13,
  other: 20,
} as const

/** The ways to look at houses in communities, as routes and the saved default name them. */
export const InventoryLayout = { byCommunity: 1, byHouse: 2, list: 3 } as const

/** The tabs of a house's detail, as links name them in `tabIndex`. */
export const DetailTab = {
  information: 1,
  reservations: 2,
  tenantContracts: 3,
  ownerContracts: 4,
  money: 5,
  workOrders: 6,
  devices: 10,
  listings: 11,
  applications: 13,
  records: 20,
  checkIns: 21,
  appointments: 24,
} as const

/** The lists inside the tabs of records and money, as links name them in `listIndex`. */
export const RecordsList = {
  followUps: 0,
  rent: 1,
  steward: 3,
  status: 5,
  lock: 6,
  inspections: 7,
  handover: 8,
  details: 9,
} as const
export const MoneyList = { bills: 1, flows: 2 } as const

/** What the search box can look for, by the number that is sent. */
export const houseKeywords = [
  '综合检索',
  '房源编号',
  '房源地址',
  '门牌号',
  '租客姓名',
  '租客电话',
  '业主姓名',
  '业主电话',
  '标签',
  '备注',
  '入住人姓名',
  '入住人电话',
] as const

/** How the company runs a house: in its own name, for its owner, or for a franchisee. */
export const BusinessMode = { direct: 1, agency: 2, fullFranchise: 3, halfFranchise: 4 } as const

export const PriceMode = { monthly: 1, perSquareMeter: 2 } as const
export const BasePriceType = { fixed: 0, byPeriod: 1 } as const
/** A base price holds between two days, or at all other times. */
export const PeriodType = { dated: 0, other: 1 } as const
/** How a rent scheme's rent follows from the asking rent. */
export const SchemeRule = { plus: 1, minus: 2, percent: 3 } as const
export const CommissionMethod = { fixed: 1, shareOfRent: 2 } as const

export const GasSupply = { present: 1, none: 2 } as const

/** A community whose address holds a listed word waits for the platform's audit. */
export const CommunityStatus = { underAudit: 1, rejected: 2, approved: 9 } as const
export type CommunityStatus = CodeOf<typeof CommunityStatus>

/** What is handled at once in a project: whole rooms and the shared parts of suites, or the rooms inside suites. */
export const RoomLevel = { rooms: 1, subRooms: 2 } as const
export type RoomLevel = CodeOf<typeof RoomLevel>

/** The part of a house that an edit screen is narrowed to. */
export const EditType = { filing: 1, accounts: 2, other: 3 } as const

/** The company's own pictures, and those that the platform keeps for all. */
export const Library = { company: 1, platform: 2 } as const

/** As `pageType`: the house is added for an owner contract that is being drawn up. */
export const FOR_OWNER_CONTRACT = 32

/** The reply's code when the company has a house at that address already. */
export const HOUSE_EXISTS = 8111

/** The enterprise that keeps the platform's pictures. */
export const PLATFORM_TENANT = '52630417'

/** `chooseType`: a row of the search was picked, or the typed text stands as an address without a house. */
export const ChooseType = { picked: 1, typed: 2 } as const
