/*
 * Typed requests about one house or room: contracts, reservations, applications, bills, work
 * orders, follow-ups and changes. Each function hands a path and its arguments to `apiPost`,
 * `apiGet` or `apiChange` and returns what comes back; nothing is kept or converted here. The type
 * arguments are gone at run time and nothing here compares a reply with them, so they have to be
 * kept in step with the server by hand. Lists asked for with a `PageQuery` come as a `Page`, the
 * others as a plain array.
 */
import { apiChange, apiGet, apiPost, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'
import type { FileRecord } from './common'
import type { HouseEntry } from './house'

/** One of the two is empty: a room's own records, or those of the whole house. */
export interface HouseOrRoom {
  /**
   * Both keys are required, so the side that does not apply is passed as an empty text, not left
   * out.
   */
  houseId: string
  housePid: string
}

// Contracts, reservations and applications of a house

export interface ContractEntry {
  id: string
  status: number
  auditStatus: number
  modelType: number
  contractType: number
  transitionType?: number
  createTime: number
}

export interface OwnerContractEntry {
  id: string
  signDecision?: string
  auditStatus: number
  /**
   * Either flag may be missing, and `undefined === 0` is false: a check for 0 does not cover a
   * missing one.
   */
  breakIsSyncTenant?: number
  breakIsSign?: number
}

export interface BookEntry {
  id: string
  roomName: string
  gender: number
  name: string
  phone: string
  bookStatus: number
  bookStatusName: string
  signDate: number
  money: Fen
}

/**
 * Shared by the lists of changes and of quits, so what belongs to one kind only is optional.
 */
export interface RoomApply {
  id: string
  name: string
  phone: string
  roomName: string
  status: number
  statusName: string
  createTime: number
  /** Where to, of a change. */
  fullAddress?: string
  /** When, of a quit. */
  quitTime?: number
}

export const renterContractList = (house: HouseOrRoom) => apiPost<ContractEntry[]>('/app2b/house/renter_contract_list', house)
export const ownerlistContractSimpleForHouse = (housePid: string) =>
  apiPost<OwnerContractEntry[]>('/app2b/owner_contract/list_contract_simple_for_house', { housePid })
/**
 * The id becomes part of the address here, so it is encoded: `a&b` goes out as `a%26b` and cannot
 * start a second parameter.
 */
export const ownerContractList = (housePid: string) =>
  apiGet<OwnerContractEntry[]>(`/app2b/owner_contract/list_contract_simple_by_housePId?housePid=${encodeURIComponent(housePid)}`)
export const houseBookList = (house: HouseOrRoom) => apiPost<BookEntry[]>('/app2b/house/house_book_list', house)
/** Tenant contracts that nobody has quit. */
export const listNoBreakByHouseId = (id: string) => apiPost<ContractEntry[]>('/app2b/house/list_no_break_by_house_id', { id })
/**
 * Sends its argument as `id`, just like the twin above. Only the path tells the two apart, and as
 * both take a string, the compiler does not notice a mix-up.
 */
export const listNoBreakByHousePid = (id: string) => apiPost<ContractEntry[]>('/app2b/house/list_no_break_by_house_pid', { id })
export const listCheckedInByHouseId = (id: string) =>
  apiPost<{ id: string; name: string }[]>('/app2b/house/list_checked_in_by_house_id', { id })
export const roomChangeApplyList = (query: PageQuery & HouseOrRoom) =>
  apiPost<Page<RoomApply>>('/app2b/house/room_change_apply_list', query)
export const roomQuitApplyList = (query: PageQuery & HouseOrRoom) => apiPost<Page<RoomApply>>('/app2b/house/room_quit_apply_list', query)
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

/** Each room of a house with its reservation, tenant or owner, as far as it has one. */
export const getRoomBookList = (houseId: string) =>
  apiPost<(HouseEntry & { id?: string })[]>('/app2b/house/get_room_book_list', { houseId })
/**
 * `isCheckedIn` is typed as present for each room, whereas the `id` in the lists of reservations
 * and owners may be missing.
 */
export const getRoomRenterList = (houseId: string) =>
  apiPost<(HouseEntry & { isCheckedIn: number })[]>('/app2b/house/get_room_renter_list', { houseId })
export const getRoomOwnerList = (houseId: string) =>
  apiPost<(HouseEntry & { id?: string; periodMonth?: number })[]>('/app2b/house/get_room_owner_list', { houseId })

// Bills of one object

export interface BillListQuery extends PageQuery {
  /**
   * Means nothing without `bizType`, which says what kind of object it belongs to: with 2 it is a
   * tenant contract, with 3 an owner contract.
   */
  id: string
  pid?: string
  /** 0 house, 2 tenant contract, 3 owner contract, 4 reservation, 6 check-in. */
  bizType: number
  /**
   * May be a text, while `billStatus` of a `BillEntry` is a number: convert before comparing, as
   * `'1' === 1` is false.
   */
  billStatus?: number | string
  exBillStatusList?: number[]
  sort?: string
  order?: string
}

export interface BillEntry {
  id: string
  bizType: number
  billStatus: number
  billStatusName: string
  billName: string
  totalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
  predictTime: number
}

/**
 * The list and the two statistics below take the same query, so one filter can serve all three.
 */
export const billSimpleList = (query: BillListQuery) => apiPost<Page<BillEntry>>('/app2b/bill/list', query)
/**
 * The keys are not typed: one that the reply lacks reads as `undefined`, even where the type
 * promises a number.
 */
export const bizSimpleStat = (query: BillListQuery) => apiPost<Record<string, number>>('/app2b/bill/biz_stat', query)
export const getBillFeeSimpleStat = (query: BillListQuery) => apiPost<Record<string, Fen>>('/app2b/bill/get_bill_fee_simple_stat', query)

// Work orders of a house

export interface WorkOrderEntry {
  id: string
  status: number
  createTime: number
}

/**
 * `Partial` lets a caller leave out the side that does not apply, where `HouseOrRoom` by itself
 * wants both keys.
 */
type WorkOrderQuery = PageQuery & Partial<HouseOrRoom>

/**
 * The four kinds differ in their path alone. No field of an entry names its kind, so whoever
 * merges the lists has to remember which call each entry came from.
 */
export const cleanlistForHouse = (query: WorkOrderQuery) => apiPost<Page<WorkOrderEntry>>('/app2b/clean/list_for_house', query)
export const distributionlistForHouse = (query: WorkOrderQuery) =>
  apiPost<Page<WorkOrderEntry>>('/app2b/distribution/list_for_house', query)
export const repairlistForHouse = (query: WorkOrderQuery) => apiPost<Page<WorkOrderEntry>>('/app2b/repair/list_for_house', query)
export const universallistForHouse = (query: WorkOrderQuery) => apiPost<Page<WorkOrderEntry>>('/app2b/universal/list_for_house', query)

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
/**
 * `isManual` follows the spread and so wins over a key of that name in `followUp`. Pictures go out
 * as ids in `picIdList` but come back as records in `picList`.
 */
export const houseRoomFollowUpAdd = (followUp: { houseId: string; content: string; picIdList: string[] }) =>
  apiChange('/app2b/house/room_follow_up_add', { ...followUp, isManual: 1 })
export const houseModifyRecordList = (query: HouseChangeQuery) => apiPost<Page<HouseChange>>('/app2b/house/modify_record_list', query)
export const houseStatusUpdateRecords = (query: HouseChangeQuery) => apiPost<Page<HouseChange>>('/app2b/house/status_update_records', query)
