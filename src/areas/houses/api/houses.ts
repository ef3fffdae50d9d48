import { change, get, post, type ById, type IdName, type Page, type Sent, type Stamp } from '@/core/endpoint'
import type { CommunityStatus, HouseType, LockType, OpenOrClose, RoomStatus, TagType } from '../codes'
import type { Fen } from '@/core/money'
import type { AuditRelation, AuditStatus } from '@/areas/approvals/codes'
import type { OccupancyLimit } from '@/areas/checkIns/rules/occupancy'
import type { Sex } from '@/areas/people/codes'
import type { ContractModel, TenantStatus } from '@/areas/tenantContracts/codes'
import type {
  BoardQuery,
  CommunityCard,
  HouseCard,
  HouseCriteria,
  HouseFigures,
  HouseListQuery,
  HouseRow,
} from './board'
import { isSharedPart } from '../rules/identity'
import type { HouseFee, Prices, SchemeTerms } from '../rules/prices'
import { tidyBroadband, tidyOwner } from '../rules/convert'
import {
  type Broadband,
  type HouseForm,
  type NewHouse,
  type NewRoom,
  type ProjectRoomForm,
  type RoomForm,
} from '../rules/records'
import type { HouseView, PropertyInfo, RoomSummary } from './view'

export interface ByHouse {
  houseId: string
}

/** A house or room as the searches and pickers show it. */
export interface HouseEntry {
  houseId: string
  housePid: string
  /** What other records name the house by. */
  bizId?: string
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
  renterBeginTime?: Stamp
  renterEndTime?: Stamp
  bookName?: string
  bookPhone?: string
  preferentialPrice?: Fen
  lockedType?: number
}

// Boards, lists and searches

export interface HouseSearch {
  fuzzyKeyword: string
  current?: number
  size?: number
  /** A `SearchPurpose`. */
  useBiz?: number | string
  /** The field that the keyword is for; 0 for any. */
  fuzzyQueryType?: number
  relationType?: number
  /** Only within this house. */
  houseId?: string
  /** The record that a house is wanted for. */
  bizId?: string
  modelType?: number
  /** 1 leaves out what the user may not see. */
  isDataPermission?: number
}

export const searchHouse = post<HouseSearch, (HouseEntry & { status?: RoomStatus })[]>(
  '/app2b/house_pub/list_auto_complete_search',
)
export const houseDecentralizedDiagram = post<BoardQuery, Page<CommunityCard>>('/app2b/house_decentralized/diagram')
export const houseDecentralizedDiagramByHouse = post<BoardQuery, Page<HouseCard>>(
  '/app2b/house_decentralized/diagram_by_house',
)
export const houseDecentralizedList = post<HouseListQuery, Page<HouseRow>>('/app2b/house_decentralized/list')
/** The gateway may count the let rooms under the name of the rate alone. */
export const decentralizedStatusStat = post<HouseCriteria, HouseFigures>('/app2b/house_decentralized/status_stat', {
  read: sent => ({ ...sent, rentAlreadyQuantity: sent.rentAlreadyQuantity ?? sent.totalAlreadyRoomQuantity }),
})

/** A gateway may send an empty record where there is none. */
const unlessEmpty = <Part extends object>(part: Part | null | undefined) =>
  part && Object.values(part).some(Boolean) ? part : undefined

/** What the quick links of a board's room need. */
export const housePopRoom = post<ByHouse, RoomSummary>('/app2b/house/pop_room', {
  read: sent => ({
    ...sent,
    renterContract: unlessEmpty(sent.renterContract),
    checkInInfo: unlessEmpty(sent.checkInInfo),
    ownerContract: unlessEmpty(sent.ownerContract),
  }),
})

export interface CommunityAudit {
  address?: string
  status?: CommunityStatus
  sensitiveWordsFlag?: number
  rejectionReason?: string
}

export type CommunityEntry = IdName & CommunityAudit & { address: string }

export const communitySearch = post<{ cityId: string; keyword: string }, CommunityEntry[]>(
  '/app2b/house/community_search',
)
export const listCity = post<{ authCode: string }, IdName[]>('/app2b/house/list_city')

/** The view that the company or the user chose for a list. */
export const tenantPageConfigGet = post<{ mark: string }, { defaultValue: string }>(
  '/app2b/house/tenant_page_config_get',
)
export const tenantPageConfigSave = change<{ mark: string; defaultValue: string | number }>(
  '/app2b/house/tenant_page_config_save',
  { repeatable: true },
)

// Single houses and rooms; code 404 when one is gone

/** 1: seen by a partner. */
export interface PartnerView {
  houseId: string
  scene: number
}

export const getWholeHouseData = post<ByHouse, HouseView>('/app2b/house_whole/view?houseId')
export const getWholeHouseDatas = post<PartnerView, HouseView>('/app2b/house_whole/view_house')
export const houseShareView = post<{ housePid: string }, HouseView>('/app2b/house_share/view')

const ofHouse = [
  ...(['lat', 'lng', 'cityId', 'cityName', 'areaName', 'communityId'] as const),
  ...(['deptId', 'maintainerId', 'houseAlias', 'pubFullAddress'] as const),
]
const ofSharedPart = ['houseArea', 'orientation'] as const

/** What a room has from its house may stand there alone. The part of a suite that its rooms share is that house. */
export const withParent = (sent: Sent<HouseView>): Sent<HouseView> => ({
  ...sent,
  ...Object.fromEntries(ofHouse.map(name => [name, sent[name] || sent.houseInfo?.[name]])),
  ...(isSharedPart(sent as HouseView) &&
    Object.fromEntries(ofSharedPart.map(name => [name, sent.houseInfo?.[name] ?? sent[name]]))),
})
export const houseShareViewRoom = post<ByHouse, HouseView>('/app2b/house_share/view_room', { read: withParent })
export const houseShareViewRooms = post<PartnerView, HouseView>('/app2b/house_share/view_rooms', { read: withParent })

export const getRoomDetail = post<ById, HouseView>('/app2b/isc/house_pub/get_house_view_by_id')
export const getRoomNameListById = post<ByHouse, IdName[]>('/app2b/house/get_room_name_list_by_id')

export interface HouseBusiness {
  renterContract?: {
    contractId: string
    latestContractId: string
    deptId: string
    tenantId: string
    auditStatus: AuditStatus
    auditRelationType: AuditRelation
    status: TenantStatus
    modelType: ContractModel
  }
  ownerContract?: { auditStatus: AuditStatus; latestContractId: string }
}

export const getHouseBizInfoById = post<ById, HouseBusiness>('/app2b/house_pub/get_house_biz_info_by_id', {
  read: ({ renterContract, ownerContract }) => ({
    renterContract: unlessEmpty(renterContract),
    ownerContract: unlessEmpty(ownerContract),
  }),
})
export const getHouseBizContract = post<ByHouse, { renterName?: string; renterPhone?: string }>(
  '/app2b/house/get_house_biz_contract',
)
export const refreshHouseBizInfo = change<ByHouse>('/app2b/house/refresh_house_biz_info', { repeatable: true })
/** 1 when the user may see a let room. */
export const checkRentedRoomPermission = post<ById, number>('/app2b/house/check_rented_room_permission', {
  silent: true,
})
/** Whether staff see the devices of let houses. */
export const isAllowRentedDevice = post<void, boolean>('/app2b/house/is_allow_rented_device', { silent: true })
/** 1 when the house is settled by lease. */
export const judeHouseLeaseSettlement = post<{ houseId: string; contractId?: string }, number>(
  '/app2b/house/jude_house_lease_settlement',
)
export const getOtherExpenses = get<ByHouse, { otherExpenses: HouseFee[] }>(
  '/app2b/house_pub/get_other_expenses?houseId',
  {
    silent: true,
    // Some gateways send the list itself, others a record around it.
    read: sent => (Array.isArray(sent) ? { otherExpenses: sent as HouseFee[] } : sent),
  },
)

/** What a house costs when it is paid by so many months. */
export interface RentScheme extends SchemeTerms {
  /** 1: offered as a choice of deposit and period. */
  isRentSchemeConfig: 0 | 1
  actualPrice: Fen
  basePrice: Fen
}

export const listPayPeriodOtherFee = post<ById, RentScheme[]>('/app2b/house/list_pay_period_other_fee')

// Entry and editing; the forms own the fields of what they save

export interface SavedHouse {
  housePid: string
  fullAddress: string
  houseAlias: string
}

/** The change of a saved house. Whoever may not see its property sends none, and that stays as it is. */
export type HouseEdit<Form> = ById & Omit<Form, keyof PropertyInfo> & PropertyInfo & { rmPropertyPicIdList?: string[] }

export const houseWholeAdd = change<NewHouse, SavedHouse>('/app2b/house_whole/add', { silent: true })
/** `id` is the house's, `houseId` that of the room or house whose detail was open. */
type WholeEdit = HouseEdit<HouseForm> & Partial<ByHouse>

export const editHouse = change<WholeEdit>('/app2b/house_whole/edit')
export const houseWholeBasicEdit = change<HouseEdit<HouseForm>>('/app2b/house_whole/basic_edit')
export const houseWholeCommentEdit = change<{ houseId: string; comment: string }>('/app2b/house_whole/comment_edit')
/** The goods of the house itself are those of its public area. */
type NewSharedHouse = Omit<NewHouse, 'roomGoodsList'> & {
  pubAreaGoodsList: NewHouse['roomGoodsList']
  roomList: NewRoom[]
}

export const houseShareAdd = change<NewSharedHouse, SavedHouse>('/app2b/house_share/add', { silent: true })
export const hoseShareEdit = change<WholeEdit>('/app2b/house_share/edit')
export const houseShareAddRoom = change<NewRoom & { housePid: string }>('/app2b/house_share/add_room')
/** The view of a room may not tell its verification code, so an empty one isn't sent. */
export const hoseShareEditRoom = change<HouseEdit<Omit<RoomForm, 'checkCode'>> & { checkCode?: string }>(
  '/app2b/house_share/edit_room',
)
export const pubAreaEdit = change<HouseEdit<ProjectRoomForm>>('/app2b/house/pub_area_edit')

interface Layout {
  communityId: string
  houseType: HouseType
  room?: number
  livingRoom?: number
  toilet?: number
}

export const autoCreateTitle = post<Layout, string>('/app2b/house/auto_create_title')
export const autoCreateDesc = post<{ communityId: string }, { promotionDesc: string; shortPromotionDesc: string }>(
  '/app2b/house/auto_create_desc',
)
export const listHouseLable = post<void, string[]>('/app2b/house/list_house_lable')

export interface RoomGood extends IdName {
  pid: string
  quantity: number
}

export const getHouseAssetsDict = post<ByHouse, RoomGood[]>('/app2b/house/get_house_assets_dict')
export const updateGoodsConfig = change<{ houseId: string; goodsList: Pick<RoomGood, 'id' | 'name' | 'quantity'>[] }>(
  '/app2b/house/update_goods_config',
)

export const getPropertyInfo = post<ById, PropertyInfo & Partial<ById>>('/app2b/house_pub/get_house_property_info', {
  read: sent => ({ ...sent, propertyOwnerList: sent.propertyOwnerList?.map(tidyOwner) }),
})
/** `id` is the property's own. */
export const editPropertyInfo = change<PropertyInfo & ById & { rmPropertyPicIdList?: string[] }>(
  '/app2b/house/edit_property_info',
)
export const viewByHouseId = post<
  { housePid: string; houseId?: string },
  (Broadband & { fullAddress?: string }) | undefined
>('/app2b/house_broadband/view_by_house_id', {
  read: sent => sent && tidyBroadband(sent),
})
export const editBroadInfo = change<Broadband & ByHouse>('/app2b/house_broadband/edit')

// Changes to one house

export const houseOpenClose = change<{ housePid: string; op: OpenOrClose }>('/app2b/house/house_open_close')
export const openCloseRoom = change<{ houseId: string; op: OpenOrClose }>('/app2b/house/open_close_room')
export const houseDeleteRoom = change<ById>('/app2b/house/delete_room')
export const houseDeleteHousePid = change<{ housePid: string }>('/app2b/house/delete_house_pid')
export const wholeToShare = change<ById>('/app2b/house/whole_to_share')
export const shareToWhole = change<ById>('/app2b/house/share_to_whole')
export const houseChangeStatus = change<{ id: string; status: number }>('/app2b/house/change_status')

export interface HouseLock {
  houseId: string
  lockedType: LockType
  lockedReason?: string
  comment?: string
  /** Null of a lock without a period. */
  periodBegin?: string | null
  periodEnd?: string | null
}

export const housePubLock = change<HouseLock>('/app2b/house_pub/lock')
/** `auditFlag` 1: the new rent holds once it is approved. */
export const houseModifyPrice = change<{ houseId: string; actualPrice: Fen; comment: string }, { auditFlag: 0 | 1 }>(
  '/app2b/house/modify_price',
)
/** Prices, fees and rent schemes of a house, in fen. */
export const feeSchemeEdit = change<Prices & ByHouse & { comment: string }>('/app2b/house/fee_scheme_edit')
export const commentEdit = change<{ houseId: string; comment: string; lableList?: string[] }>(
  '/app2b/house/comment_edit',
)
/** Shown whenever the room is opened; an empty text switches it off. */
export const roomRemindContentEdit = change<{ houseId: string; remindContent: string }>(
  '/app2b/house/room_remind_content_edit',
)
export const deptEdit = change<{ housePid: string; deptId: string; maintainerId: string }>('/app2b/house/dept_edit')
export const maintainerEdit = change<{ housePid: string; maintainerId: string }>('/app2b/house/maintainer_edit')

export interface AfterRentTag {
  houseId: string
  tagType: TagType
  bizChangeProcessTime: string
  onOff: 0 | 1
}

export const houseBizHouseMakeTag = change<AfterRentTag>('/app2b/house/biz_house_make_tag')

/** Code 200 when a person of that gender may rent the house. */
export const validHouseGenderRequire = post<{ houseId: string; gender: Sex }>('/app2b/house/valid_house_gender_require')

export interface OccupancyQuery {
  houseId: string
  tenantId: string
  userId: string
  contractId: string
  houseCheckInId: string
}

export const checkUserLimit = post<OccupancyQuery, OccupancyLimit | undefined>(
  '/app2b/house_check_in_person/check_user_limit',
  { silent: true },
)
