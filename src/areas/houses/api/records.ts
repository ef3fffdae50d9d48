import type { FollowUp } from '@/areas/followUps/api'
import { change, post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { CheckInEntry } from '@/areas/checkIns/api'
import type { OwnerContractEntry } from '@/areas/ownerContracts/api/ofHouse'
import type { BookEntry } from '@/areas/reservations/api'
import type { ContractEntry } from '@/areas/tenantContracts/api/ofHouse'
import type { Confirmation } from '@/areas/tenantContracts/codes'
import type { HouseEntry } from './houses'

/** One of the two is empty: a room's own records, or those of the whole house. */
export interface HouseOrRoom {
  houseId: string
  housePid: string
}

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
  isCheckedIn: 0 | 1
  renterContractInfo?: ContractEntry & { contractMainId: string; contractPrice: Fen }
  houseCheckInInfo?: CheckInEntry
}

/** Without `id` the house has no owner's contract. */
export interface RoomOwner extends RoomPlace, Partial<Omit<OwnerContractEntry, 'name' | 'phone' | 'endTime'>> {
  ownerName?: string
  ownerPhone?: string
  // These decide what its menu offers, and the contract's own view may not tell them.
  isSyncTenant?: Confirmation
  auditingAllowBreak?: number
  /** How long the contract still runs. */
  betweenDateDTO?: { year: number; mon: number; day: number }
}

/** A gateway may send empty records where nobody has the room. */
const readRenter = (room: RoomRenter): RoomRenter => {
  const { renterContractInfo: contract, houseCheckInInfo: stay } = room
  return {
    ...room,
    renterContractInfo: contract?.contractId || contract?.contractMainId ? contract : undefined,
    houseCheckInInfo: stay?.id ? stay : undefined,
  }
}

export const getRoomBookList = post<{ houseId: string }, RoomBooking[]>('/app2b/house/get_room_book_list')
export const getRoomRenterList = post<{ houseId: string }, RoomRenter[]>('/app2b/house/get_room_renter_list', {
  read: rooms => rooms.map(room => room && readRenter(room)),
})
export const getRoomOwnerList = post<{ houseId: string }, RoomOwner[]>('/app2b/house/get_room_owner_list')

// Follow-ups and changes

export interface HouseChange {
  id: string
  createTime: Stamp
  createrName: string
  content: string
}

export interface HouseChangeQuery extends PageQuery {
  houseId: string
  /** 1 rent, 3 steward, 6 lock, 7 edits of a centralized room. */
  operationType?: 1 | 3 | 6 | 7
}

export const houseRoomFollowUpList = post<PageQuery & { houseId: string }, Page<FollowUp>>(
  '/app2b/house_room_follow_up/list',
)
export const houseRoomFollowUpAdd = change<{ houseId: string; content: string; picIdList: string[] }>(
  '/app2b/house_room_follow_up/add',
  { always: { isManual: 1 } },
)
export const houseModifyRecordList = post<HouseChangeQuery, Page<HouseChange>>('/app2b/house/modify_record_list')
export const houseStatusUpdateRecords = post<HouseChangeQuery, Page<HouseChange>>('/app2b/house/status_update_records')
