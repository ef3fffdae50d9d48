import { apiChange, apiGet, apiPost, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/common'
import type { HouseEntry } from './houses'
import type { Audit } from './view'

/** One of the two is empty: a room's own records, or those of the whole house. */
export interface HouseOrRoom {
  houseId: string
  housePid: string
}

// Contracts and reservations of a house

export interface ContractEntry extends Audit {
  id: string
  contractId: string
  contractNo: string
  /** See the menus of tenant contracts. */
  status: number
  statusName: string
  modelType: number
  contractType: number
  /** 1: it may be declared void though it was approved. */
  auditingAllowObsolete: 0 | 1
  /** 1: already on its way to another contract. */
  transitionType: number
  /** Of the house. */
  deptId: string
  /** The customer's. */
  tenantId: string
  /** 1 person, 2 enterprise. */
  customerType: number
  name: string
  phone: string
  gender: number
  managerName: string
  managerPhone: string
  roomName: string
  fullAddress: string
  beginTime: number
  endTime: number
  createTime: number
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
}

export interface OwnerContractEntry extends Audit {
  id: string
  contractNo: string
  status: number
  statusName: string
  name: string
  phone: string
  managerName: string
  managerPhone: string
  beginTime: number
  endTime: number
  ownerEndTime: number
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
  /** 2: the rent is shared with the owner. */
  ownerContractMode: number
  /** JSON text. */
  signDecision?: string
  breakIsSyncTenant?: number
  breakIsSign?: number
}

export interface BookEntry extends Audit {
  id: string
  houseId: string
  housePid: string
  fullAddress: string
  roomName: string
  gender: number
  name: string
  phone: string
  certificateType: number
  certificateNo: string
  /** 1 not paid, 2 waits for the move, 3 moved in, 4 cancelled, 5 void. */
  bookStatus: number
  bookStatusName: string
  signDate: number
  money: Fen
  createTime: number
  picList: FileRecord[]
}

export const renterContractList = (house: HouseOrRoom) =>
  apiPost<ContractEntry[]>('/app2b/house/renter_contract_list', house)
export const ownerlistContractSimpleForHouse = (housePid: string) =>
  apiPost<OwnerContractEntry[]>('/app2b/owner_contract/list_contract_simple_for_house', { housePid })
export const ownerContractList = (housePid: string) =>
  apiGet<OwnerContractEntry[]>(
    `/app2b/owner_contract/list_contract_simple_by_housePId?housePid=${encodeURIComponent(housePid)}`,
  )
export const houseBookList = (house: HouseOrRoom) => apiPost<BookEntry[]>('/app2b/house/house_book_list', house)
/** Those that still hold the house. */
export const listHouseReservations = (houseId: string) =>
  apiPost<BookEntry[]>('/app2b/house/list_open_book', { houseId })
/** Tenant contracts that nobody has quit. */
export const listNoBreakByHouseId = (id: string) =>
  apiPost<ContractEntry[]>('/app2b/house/list_no_break_by_house_id', { id })
export const listNoBreakByHousePid = (id: string) =>
  apiPost<ContractEntry[]>('/app2b/house/list_no_break_by_house_pid', { id })
export const listCheckedInByHouseId = (id: string) =>
  apiPost<{ id: string; name: string }[]>('/app2b/house/list_checked_in_by_house_id', { id })

export interface OwnerPeriod {
  beginTime: number
  endTime: number
  /** 1: tenants may move in before the owner's contract begins, by so many days. */
  isEarlyBegin: 0 | 1
  earlyBeginDate?: number
  earlyBeginDay?: number
  /** 1: tenants may stay after it ends. */
  isLateEnd: 0 | 1
  lateEndDate?: number
  lateEndDay?: number
}

export const getOwnerContractPeriod = (housePid: string) =>
  apiPost<OwnerPeriod | undefined>('/app2b/owner_contract/get_period', { housePid }, { silent: true })

export interface ContractBase {
  name: string
  phone: string
  beginTime: number
  endTime: number
  createTime: number
}

/** Who rents a house, from the contract alone. */
export const viewBaseInfo = (contractId: string) =>
  apiPost<ContractBase>('/app2b/renter_contract/view_base_info', { id: contractId })

// Who has which room of a house: one entry a room

/** A room as the forms that are opened for it take it over. */
export interface RoomPlace extends HouseEntry {
  roomName: string
  pubFullAddress: string
  houseType: number
  lockedType: number
  /** Of a centralized room: what it costs by agreement. */
  preferentialPrice?: Fen
  buildingInfoId?: string
}

/** Without `id` the room has no reservation. */
export type RoomBooking = RoomPlace & Partial<BookEntry>

export interface RoomRenter extends RoomPlace {
  isCheckedIn: number
  renterContractInfo?: ContractEntry & { contractMainId: string; contractPrice: Fen }
  houseCheckInInfo?: CheckInEntry
}

export type RoomOwner = RoomPlace &
  Partial<OwnerContractEntry> & { betweenDateDTO?: { year: number; mon: number; day: number } }

export const getRoomBookList = (houseId: string) =>
  apiPost<RoomBooking[]>('/app2b/house/get_room_book_list', { houseId })
export const getRoomRenterList = (houseId: string) =>
  apiPost<RoomRenter[]>('/app2b/house/get_room_renter_list', { houseId })
export const getRoomOwnerList = (houseId: string) =>
  apiPost<RoomOwner[]>('/app2b/house/get_room_owner_list', { houseId })

export interface CheckInEntry extends Audit {
  id: string
  houseId: string
  housePid: string
  fullAddress: string
  roomName: string
  name: string
  phone: string
  gender: number
  /** 1 checked in, 2 checked out, 3 void. */
  status: number
  statusName: string
  beginTime: number
  endTime?: number
  actualEndTime?: number
  /** With a contract: 1 about this house, 2 about several. */
  modelType?: number
  contractId?: string
  renterContract?: { id: string; name: string; phone: string; beginTime: number; endTime: number }
  periodMonth: number
  deduction: number
  quiteIsSyncTenant?: number
  quiteSignFlag?: number
}

export const listCheckIns = (query: PageQuery & Partial<HouseOrRoom>) =>
  apiPost<Page<CheckInEntry>>('/app2b/house_check_in/list', query)

// Applications of tenants

export interface RoomApply {
  id: string
  name: string
  phone: string
  roomName: string
  /** 1 waits, 2 passed, 3 rejected, 9 void. */
  status: number
  statusName: string
  createTime: number
  contractId: string
  /** Where to, of a change. */
  fullAddress?: string
  /** When, of a quit. */
  quitTime?: number
  /** How much longer, of an extension. */
  renewalPeriod?: string
  /** When, of a sublet. */
  subletTime?: number
}

type ApplyQuery = PageQuery & HouseOrRoom

export const roomChangeApplyList = (query: ApplyQuery) =>
  apiPost<Page<RoomApply>>('/app2b/house/room_change_apply_list', query)
export const roomQuitApplyList = (query: ApplyQuery) =>
  apiPost<Page<RoomApply>>('/app2b/house/room_quit_apply_list', query)
export const roomExtendApplyList = (query: ApplyQuery) =>
  apiPost<Page<RoomApply>>('/app2b/house/room_extend_apply_list', query)
export const roomSubletApplyList = (query: ApplyQuery) =>
  apiPost<Page<RoomApply>>('/app2b/room_sublet_apply/list', query)

/** Somebody who wants to move in at a given time. */
export interface CheckInApply {
  id: string
  /** 1 waits, 2 passed, 3 rejected, 9 void. */
  status: number
  gender: number
  applyName: string
  applyPhone: string
  beginTime: number
  endTime: number
  fullAddress: string
}

export const checkInApplyList = (query: PageQuery & { houseId: string }) =>
  apiPost<Page<CheckInApply>>('/app2b/check_in_pre_apply/list', query)

// Work orders of a house

export interface WorkOrderEntry {
  id: string
  roomName: string
  applyName: string
  applyPhone: string
  /** 1 new, 2 under way, 3 to accept, 4 done, 5 void. */
  status: number
  statusName: string
  createTime: number
  visitDate?: number
  visitTimePart?: string
  /** Of a delivery. */
  expectCompleteDate?: number
}

type WorkOrderQuery = PageQuery & Partial<HouseOrRoom>

export const cleanlistForHouse = (query: WorkOrderQuery) =>
  apiPost<Page<WorkOrderEntry>>('/app2b/clean/list_for_house', query)
export const distributionlistForHouse = (query: WorkOrderQuery) =>
  apiPost<Page<WorkOrderEntry>>('/app2b/distribution/list_for_house', query)
export const repairlistForHouse = (query: WorkOrderQuery) =>
  apiPost<Page<WorkOrderEntry>>('/app2b/repair/list_for_house', query)
export const universallistForHouse = (query: WorkOrderQuery) =>
  apiPost<Page<WorkOrderEntry>>('/app2b/universal/list_for_house', query)

// Follow-ups and changes

export interface FollowUp {
  id: string
  content: string
  createTime: number
  createrId: string
  createrName: string
  isManual: number
  picList: FileRecord[]
}

export interface HouseChange {
  id: string
  createTime: number
  createrName: string
  content: string
}

export interface HouseChangeQuery extends PageQuery {
  houseId: string
  /** 1 rent, 3 steward, 6 lock, 7 edits of a centralized room. */
  operationType?: 1 | 3 | 6 | 7
}

export const houseRoomFollowUpList = (query: PageQuery & { houseId: string }) =>
  apiPost<Page<FollowUp>>('/app2b/house/room_follow_up_list', query)
export const houseRoomFollowUpAdd = (followUp: { houseId: string; content: string; picIdList: string[] }) =>
  apiChange('/app2b/house/room_follow_up_add', { ...followUp, isManual: 1 })
export const houseRoomFollowUpRemove = (id: string) => apiChange('/app2b/house_room_follow_up/remove', { id })
export const houseModifyRecordList = (query: HouseChangeQuery) =>
  apiPost<Page<HouseChange>>('/app2b/house/modify_record_list', query)
export const houseStatusUpdateRecords = (query: HouseChangeQuery) =>
  apiPost<Page<HouseChange>>('/app2b/house/status_update_records', query)
