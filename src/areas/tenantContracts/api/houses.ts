import type { HouseType, RoomStatus } from '@/areas/houses/codes'
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { change, post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ContractHouse } from './record'

// The houses of a contract about several.

export interface PickableQuery extends PageQuery {
  fuzzyKeyword?: string
  status?: RoomStatus
  isHasBook?: 0 | 1
  isLocked?: 0 | 1
  houseType?: HouseType
  actualPriceBegin?: Fen
  actualPriceEnd?: Fen
  currentFloor?: number
  /** Only the houses of this contract, which are to leave it. */
  contractId?: string
  bizType?: 1
}

export const listPickableHouses = post<PickableQuery, Page<ContractHouse>>(
  '/app2b/renter_contract/list_pickable_houses',
)

export const listHousesByIds = post<PageQuery & { houseIdList: string[]; fuzzyKeyword?: string }, Page<ContractHouse>>(
  '/app2b/house_pub/list_by_ids',
)

/** What the houses are offered for together. */
export const sumChosenHouses = post<
  { houseIdList: string[] },
  { totalActualPrice?: Fen; totalPreferentialPrice?: Fen }
>('/app2b/renter_contract/sum_chosen_houses')

/** True when the houses aren't just those that the contract has. */
export const checkChangeRoomHouses = post<{ contractId: string; houseIdList: string[] }, boolean>(
  '/app2b/renter_contract/check_change_room_houses',
)

/** 1 when a house stays in the contract once these have left. */
export const checkReduceRentHouses = post<{ id: string; houseIdList: string[] }, number>(
  '/app2b/renter_contract/check_reduce_rent_houses',
)

export interface AddedHouses {
  /** The contract. */
  id: string
  houseIdList: string[]
  /** From when they are let. */
  beginTime: Stamp
}

/** Where some are refused, the others may have been added or not. */
export const addContractHouses = change<
  AddedHouses & Partial<ConfirmedPlan> & { endTime: Stamp; price: Fen; deposit: Fen },
  { errorHouseList?: { houseId?: string; fullAddress?: string; reason?: string }[] }
>('/app2b/renter_contract/add_house')
