import type { QuitType } from '@/areas/endings/codes'
import type { HouseType, RentalMode } from '@/areas/houses/codes'
import { change, eachRecord, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ContractOperation } from '../codes'
import type { HeldHouses } from '../rules/newContract'

// What is checked before a contract's form opens, and what is done to a contract as a whole. `silent`: whoever asks tells the user what it means.

/** Whether the owners' contracts let the houses be rented out. */
export interface OwnerAdmission {
  /** 0: no tenant contract may be made. A reply that doesn't say so forbids nothing. */
  isAllowedAdd?: number
  /** The names of the states that are in the way; empty when there is no contract at all. */
  selectedOwnerContractStatus: string[]
}

export const checkOwnerContractAllowed = post<{ houseIdList: string[] }, OwnerAdmission>(
  '/app2b/owner_contract/check_renter_contract_allowed',
  { silent: true },
)

/** Code 200 when the user may do that with the contracts of the house. */
export const checkContractDataPermission = post<{ houseId: string; type: ContractOperation }>(
  '/app2b/contract_pub/check_data_permission',
)

/** `isCanBreak` 0: the contract may not be quit or changed now, for the reason in `descirbe`. */
export const checkContractCanBreak = post<ById, { isCanBreak: number; descirbe: string }>(
  '/app2b/renter_contract/check_can_break',
)

/** 1 while the deposit hasn't been received. */
export const checkRenewDeposit = post<ById, number>('/app2b/renter_contract/check_renew_deposit')

/** Invoices that were issued before their time. */
export interface PreInvoicing {
  isAllowedHandleBusiness: boolean
  /** All the same, a quit may go on. */
  isAllowedRentingOut: boolean
  /** All the same, a room change may go on. */
  isAllowedChangeHouse: boolean
}

/** `type` 1 quit, 2 room change, 3 sublet. */
export const preInvoicingCheck = post<
  { contractId: string; deptId: string; type: 1 | 2 | 3; tenantId: string },
  PreInvoicing
>('/app2b/bill_detail/handle_business_exsit_pre_invoicing')

/** Somebody who lives in one of a contract's houses. */
export interface Resident {
  checkInId?: string
  checkInName?: string
  checkInPhone?: string
  beginTime?: Stamp
  endTime?: Stamp
}

/** A house of a contract, or, asked with `residents`, somebody's stay in one. */
export interface ContractRoom extends Resident {
  /** Of the house under this contract. */
  id: string
  houseId: string
  houseType: HouseType
  /** 1: it is let as a whole. */
  rentalMode?: RentalMode
  houseAlias?: string
  fullAddress: string
  roomName: string
  /** Its share of the contract's, as `deposit` is. */
  price: Fen
  deposit?: Fen
  /** What it is offered for, where the gateway tells. */
  actualPrice?: Fen
  /** 0 while it is let under the contract. */
  terminateType: QuitType | 0
  quiteDate?: Stamp
  houseArea?: number
}

export interface ContractRoomQuery extends PageQuery {
  contractId: string
  fuzzyKeyword?: string
  houseType?: HouseType | ''
  /** 1: those that have left the contract too. */
  isIncludeReduceLease?: 1
  isCheckIn?: 1
  isContractExtend?: 1
  /** When those who live there are expected to leave. */
  endTimeBegin?: Stamp
  endTimeEnd?: Stamp
}

/** Asks for all who live under a contract in place of its houses. */
export const residents = { current: 1, size: -1, isCheckIn: 1, isContractExtend: 1 } as const

/** The houses of a contract about several. */
export const listContractHouses = post<ContractRoomQuery, Page<ContractRoom>>('/app2b/renter_contract/list_house', {
  // A row without an id of its own is quit by its house's.
  read: eachRecord<ContractRoom>(sent => ({ ...sent, id: sent.id || sent.houseId })),
})

/** Whether a contract may be declared void at all. */
export const checkRenterContractVoidable = post<ById>('/app2b/renter_contract/check_voidable')

/** Why a tenant moved, as an earlier room change of the contract says. */
export interface ChangeReason {
  changeReasonId: string
  /** 1 the customer's reason, 2 another. */
  changeReasonType: 1 | 2
}

export const getChangeReasonByContract = post<ById, ChangeReason | undefined>(
  '/app2b/room_change_apply/get_info_by_contract_id',
  { silent: true },
)

/** `auditFlag` 1: it happens once the approval has passed. */
export const voidTenantContract = change<
  { id: string; invalidReason?: string; isReductionOriginal?: 0 | 1 },
  { auditFlag: 0 | 1 }
>('/app2b/renter_contract/obsolete')

export interface WantedHouses {
  houseId?: string
  houseIdList?: string[]
  deptId?: string
}

/** Who holds the houses already. */
export const signedNewAddCheck = post<WantedHouses, HeldHouses>('/app2b/contract_pub/signed_new_add_check')
