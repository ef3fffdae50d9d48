import type { LockType, OpenOrClose, TagType } from '../codes'
import { apiChange, apiGet, apiPost, type CallOptions, type Page } from '@/core/request'
import type { Fen } from '@/core/money'
import type { OccupancyLimit } from '@/areas/checkIns/rules/occupancy'
import type { IdName } from '@/core/api/common'
import type {
  BoardQuery,
  CommunityCard,
  HouseCard,
  HouseCriteria,
  HouseFigures,
  HouseListQuery,
  HouseRow,
} from './board'
import type { HouseView, PropertyInfo, RoomSummary } from './view'

const part = encodeURIComponent

/** A house or room as the searches and pickers show it. */
export interface HouseEntry {
  houseId: string
  housePid: string
  fullAddress: string
  houseAlias?: string
  deptId?: string
  deptName?: string
  maintainerId?: string
  maintainerName?: string
  actualPrice?: Fen
  basePrice?: Fen
  renterName?: string
  renterPhone?: string
  renterBeginTime?: number
  renterEndTime?: number
  bookName?: string
  bookPhone?: string
}

// Boards, lists and searches

export interface HouseSearch {
  fuzzyKeyword: string
  current?: number
  size?: number
  /** A `SearchPurpose`. */
  useBiz?: number | string
  relationType?: number
  /** 1 leaves out what the user may not see. */
  isDataPermission?: number
}

export const searchHouse = (query: HouseSearch) =>
  apiPost<HouseEntry[]>('/app2b/house_pub/list_auto_complete_search', query)
export const houseDecentralizedDiagram = (query: BoardQuery) =>
  apiPost<Page<CommunityCard>>('/app2b/house_decentralized/diagram', query)
export const houseDecentralizedDiagramByHouse = (query: BoardQuery) =>
  apiPost<Page<HouseCard>>('/app2b/house_decentralized/diagram_by_house', query)
export const houseDecentralizedList = (query: HouseListQuery) =>
  apiPost<Page<HouseRow>>('/app2b/house_decentralized/list', query)
export const decentralizedStatusStat = (query: HouseCriteria, options?: CallOptions) =>
  apiPost<HouseFigures>('/app2b/house_decentralized/status_stat', query, options)
/** What the quick links of a board's room need. */
export const housePopRoom = (houseId: string) => apiPost<RoomSummary>('/app2b/house/pop_room', { houseId })
export const communitySearch = (query: { cityId: string; keyword: string }) =>
  apiPost<(IdName & { address: string })[]>('/app2b/house/community_search', query)
export const listCity = (authCode: string) => apiPost<IdName[]>('/app2b/house/list_city', { authCode })

/** The view that the company or the user chose for a list. */
export const tenantPageConfigGet = (mark: string) =>
  apiPost<{ defaultValue: string }>('/app2b/house/tenant_page_config_get', { mark })
export const tenantPageConfigSave = (config: { mark: string; defaultValue: string | number }) =>
  apiChange('/app2b/house/tenant_page_config_save', config)

// Single houses and rooms; code 404 when one is gone

/** 1: seen by a partner. */
export interface PartnerView {
  houseId: string
  scene: number
}

export const getWholeHouseData = (houseId: string) =>
  apiPost<HouseView>(`/app2b/house_whole/view?houseId=${part(houseId)}`)
export const getWholeHouseDatas = (query: PartnerView) => apiPost<HouseView>('/app2b/house_whole/view_house', query)
export const houseShareView = (housePid: string) => apiPost<HouseView>('/app2b/house_share/view', { housePid })
export const houseShareViewRoom = (houseId: string) => apiPost<HouseView>('/app2b/house_share/view_room', { houseId })
export const houseShareViewRooms = (query: PartnerView) => apiPost<HouseView>('/app2b/house_share/view_rooms', query)
export const getRoomDetail = (id: string) => apiPost<HouseView>('/app2b/isc/house_pub/get_house_view_by_id', { id })
export const getRoomNameListById = (houseId: string) =>
  apiPost<IdName[]>('/app2b/house/get_room_name_list_by_id', { houseId })

export interface HouseBusiness {
  renterContract?: {
    contractId: string
    latestContractId: string
    deptId: string
    tenantId: string
    auditStatus: number
    auditRelationType: number
    status: number
    modelType: number
  }
  ownerContract?: { auditStatus: number; latestContractId: string }
}

export const getHouseBizInfoById = (id: string) =>
  apiPost<HouseBusiness>('/app2b/house_pub/get_house_biz_info_by_id', { id })
export const getHouseBizContract = (houseId: string) =>
  apiPost<{ renterName?: string; renterPhone?: string }>('/app2b/house/get_house_biz_contract', { houseId })
export const refreshHouseBizInfo = (houseId: string) => apiChange('/app2b/house/refresh_house_biz_info', { houseId })
/** 1 when the user may see a let room. */
export const checkRentedRoomPermission = (id: string) =>
  apiPost<number>('/app2b/house/check_rented_room_permission', { id }, { silent: true })
/** Whether staff see the devices of let houses. */
export const isAllowRentedDevice = () => apiPost<boolean>('/app2b/house/is_allow_rented_device', {}, { silent: true })
/** 1 when the house is settled by lease. */
export const judeHouseLeaseSettlement = (query: { houseId: string; contractId?: string }) =>
  apiPost<number>('/app2b/house/jude_house_lease_settlement', query)
export const getOtherExpenses = (houseId: string) =>
  apiGet<object[]>(`/app2b/house_pub/get_other_expenses?houseId=${part(houseId)}`, undefined, { silent: true })

/** What a house costs when it is paid by so many months. */
export interface RentScheme {
  periodMonth: number
  isDefault: number
  /** 1: offered as a choice of deposit and period. */
  isRentSchemeConfig: number
  actualPrice: Fen
  basePrice: Fen
  otherExpensesList: { feeSubjectId: string; feeSubjectName: string; price: Fen; periodMonth: number; type: number }[]
}

export const listPayPeriodOtherFee = (id: string) =>
  apiPost<RentScheme[]>('/app2b/house/list_pay_period_other_fee', { id })
export const listHouseCoupon = (query: { houseId: string; houseType: number }) =>
  apiPost<IdName[]>('/app2b/house/list_house_coupon', query, { silent: true })

// Entry and editing; the forms own the fields of what they save

export interface SavedHouse {
  housePid: string
  fullAddress: string
  houseAlias: string
}

export const houseWholeAdd = (house: object) => apiChange<SavedHouse>('/app2b/house_whole/add', house)
export const editHouse = (house: object) => apiChange('/app2b/house_whole/edit', house)
export const houseWholeBasicEdit = (house: object) => apiChange('/app2b/house_whole/basic_edit', house)
export const houseWholeCommentEdit = (body: { houseId: string; comment: string }) =>
  apiChange('/app2b/house_whole/comment_edit', body)
export const houseShareAdd = (house: object) => apiChange<SavedHouse>('/app2b/house_share/add', house)
export const hoseShareEdit = (house: object) => apiChange('/app2b/house_share/edit', house)
export const houseShareAddRoom = (room: object) => apiChange('/app2b/house_share/add_room', room)
export const hoseShareEditRoom = (room: object) => apiChange('/app2b/house_share/edit_room', room)
export const pubAreaEdit = (area: object) => apiChange('/app2b/house/pub_area_edit', area)

interface Layout {
  communityId: string
  houseType: number
  room?: number
  livingRoom?: number
  toilet?: number
}

export const autoCreateTitle = (layout: Layout) => apiPost<string>('/app2b/house/auto_create_title', layout)
export const autoCreateDesc = (communityId: string) =>
  apiPost<{ promotionDesc: string; shortPromotionDesc: string }>('/app2b/house/auto_create_desc', { communityId })
export const listHouseLable = () => apiPost<string[]>('/app2b/house/list_house_lable')

export interface RoomGood extends IdName {
  pid: string
  quantity: number
}

export const getHouseAssetsDict = (houseId: string) =>
  apiPost<RoomGood[]>('/app2b/house/get_house_assets_dict', { houseId })
export const updateGoodsConfig = (body: { houseId: string; goodsList: Pick<RoomGood, 'id' | 'name' | 'quantity'>[] }) =>
  apiChange('/app2b/house/update_goods_config', body)

export const getPropertyInfo = (id: string) => apiPost<PropertyInfo>('/app2b/house_pub/get_house_property_info', { id })
export const editPropertyInfo = (property: object) => apiChange('/app2b/house/edit_property_info', property)
export const viewByHouseId = (housePid: string) =>
  apiPost<object | undefined>('/app2b/house_broadband/view_by_house_id', { housePid })
export const editBroadInfo = (broadband: object) => apiChange('/app2b/house_broadband/edit', broadband)

// Changes to one house

export const houseOpenClose = (body: { housePid: string; op: OpenOrClose }) =>
  apiChange('/app2b/house/house_open_close', body)
export const openCloseRoom = (body: { houseId: string; op: OpenOrClose }) =>
  apiChange('/app2b/house/open_close_room', body)
export const houseDeleteRoom = (id: string) => apiChange('/app2b/house/delete_room', { id })
export const houseDeleteHousePid = (housePid: string) => apiChange('/app2b/house/delete_house_pid', { housePid })
export const wholeToShare = (id: string) => apiChange('/app2b/house/whole_to_share', { id })
export const shareToWhole = (id: string) => apiChange('/app2b/house/share_to_whole', { id })
export const houseChangeStatus = (body: { id: string; status: number }) => apiChange('/app2b/house/change_status', body)

export interface HouseLock {
  houseId: string
  lockedType: LockType
  lockedReason?: string
  comment?: string
  periodBegin?: string
  periodEnd?: string
}

export const housePubLock = (lock: HouseLock) => apiChange('/app2b/house_pub/lock', lock)
export const houseModifyPrice = (body: { houseId: string; actualPrice: Fen; comment: string }) =>
  apiChange('/app2b/house/modify_price', body)
/** Prices, fees and rent schemes of a house, in fen. */
export const feeSchemeEdit = (scheme: object) => apiChange('/app2b/house/fee_scheme_edit', scheme)
export const commentEdit = (body: { houseId: string; comment: string }) => apiChange('/app2b/house/comment_edit', body)
/** Shown whenever the room is opened; an empty text switches it off. */
export const roomRemindContentEdit = (body: { houseId: string; remindContent: string }) =>
  apiChange('/app2b/house/room_remind_content_edit', body)
export const deptEdit = (body: { housePid: string; deptId: string; maintainerId: string }) =>
  apiChange('/app2b/house/dept_edit', body)
export const maintainerEdit = (body: { housePid: string; maintainerId: string }) =>
  apiChange('/app2b/house/maintainer_edit', body)

export interface AfterRentTag {
  houseId: string
  tagType: TagType
  bizChangeProcessTime: string
  onOff: 0 | 1
}

export const houseBizHouseMakeTag = (tag: AfterRentTag) => apiChange('/app2b/house/biz_house_make_tag', tag)

/** Code 200 when a person of that gender may rent the house. */
export const validHouseGenderRequire = (query: { houseId: string; gender: number }) =>
  apiPost('/app2b/house/valid_house_gender_require', query)

export interface OccupancyQuery {
  houseId: string
  tenantId: string
  userId: string
  contractId: string
  houseCheckInId: string
}

export const checkUserLimit = (query: OccupancyQuery) =>
  apiPost<OccupancyLimit | undefined>('/app2b/house_check_in_person/check_user_limit', query, { silent: true })
