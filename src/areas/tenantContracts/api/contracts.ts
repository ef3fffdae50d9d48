import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'

// What stands between a wish and its form. `silent`: whoever asks tells the user what it means.

/** Whether the owners' contracts let the houses be rented out. */
export interface OwnerAdmission {
  /** 0: no tenant contract may be made. */
  isAllowedAdd: number
  /** The names of the states that are in the way; empty when there is no contract at all. */
  selectedOwnerContractStatus: string[]
}

export const checkOwnerContractAllowed = (houseIdList: string[]) =>
  apiPost<OwnerAdmission>('/app2b/owner_contract/check_renter_contract_allowed', { houseIdList }, { silent: true })

/** 1 quit, 2 renewal, 3 room change, 4 owner contract, 5 renewal of an owner contract. */
export type ContractOperation = 1 | 2 | 3 | 4 | 5

/** Code 200 when the user may do that with the contracts of the house. */
export const checkContractDataPermission = (query: { houseId: string; type: ContractOperation }) =>
  apiPost('/app2b/contract_pub/check_data_permission', query)

/** `isCanBreak` 0: the contract may not be quit or changed now, for the reason in `descirbe`. */
export const checkContractCanBreak = (id: string) =>
  apiPost<{ isCanBreak: number; descirbe: string }>('/app2b/renter_contract/check_can_break', { id })

/** 1 while the deposit hasn't been received. */
export const checkRenewDeposit = (id: string) => apiPost<number>('/app2b/renter_contract/check_renew_deposit', { id })

/** 1 when a framework contract stands behind it. */
export const checkFramework = (id: string) => apiPost<number>('/app2b/renter_contract/check_framework', { id })

/** Invoices that were issued before their time. */
export interface PreInvoicing {
  isAllowedHandleBusiness: boolean
  /** All the same, a quit may go on. */
  isAllowedRentingOut: boolean
  /** All the same, a room change may go on. */
  isAllowedChangeHouse: boolean
}

/** `type` 1 quit, 2 room change, 3 sublet. */
export const preInvoicingCheck = (query: { contractId: string; deptId: string; type: 1 | 2 | 3; tenantId: string }) =>
  apiPost<PreInvoicing>('/app2b/bill_detail/handle_business_exsit_pre_invoicing', query)

/** The houses of a contract about several. */
export const listContractHouses = (query: PageQuery & { contractId: string }) =>
  apiPost<Page<{ houseId: string; fullAddress: string; roomName: string }>>('/app2b/renter_contract/list_house', query)

/** Why a tenant moved, as an earlier room change of the contract says. */
export interface ChangeReason {
  changeReasonId: string
  /** 1 the customer's reason, 2 another. */
  changeReasonType: 1 | 2
}

export const getChangeReasonByContract = (id: string) =>
  apiPost<ChangeReason | undefined>('/app2b/room_change_apply/get_info_by_contract_id', { id }, { silent: true })

/** `auditFlag` 1: it happens once the approval has passed. */
export const voidTenantContract = (body: { id: string; invalidReason: string }) =>
  apiChange<{ auditFlag: 0 | 1 }>('/app2b/renter_contract/obsolete', body)
