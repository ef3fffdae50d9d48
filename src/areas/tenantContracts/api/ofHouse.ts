import { post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Audit } from '@/areas/approvals/api'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { CustomerType, Sex } from '@/areas/people/codes'
import type { ContractModel, ContractType, TenantStatus } from '../codes'

export interface ContractEntry extends Audit {
  id: string
  contractId: string
  contractNo: string
  status: TenantStatus
  statusName: string
  modelType: ContractModel
  contractType: ContractType
  frameworkId?: string
  /** 1: it may be declared void though it was approved. Not every list tells it. */
  auditingAllowObsolete?: 0 | 1
  /** 1: already on its way to another contract. */
  transitionType: number
  /** Of the house. */
  deptId: string
  /** The customer's. */
  tenantId: string
  customerType: CustomerType
  name: string
  phone: string
  gender: Sex
  managerName: string
  managerPhone: string
  roomName: string
  fullAddress: string
  beginTime: Stamp
  endTime: Stamp
  createTime: Stamp
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
}

export const renterContractList = post<HouseOrRoom, ContractEntry[]>('/app2b/house/renter_contract_list')
/** Tenant contracts that nobody has quit. */
export const listNoBreakByHouseId = post<ById, ContractEntry[]>('/app2b/house/list_no_break_by_house_id', {
  // It calls a contract by `id` alone.
  read: entries => entries.map(entry => entry && { ...entry, contractId: entry.contractId || entry.id }),
})
export const listNoBreakByHousePid = post<ById, ContractEntry[]>('/app2b/house/list_no_break_by_house_pid')

export interface ContractBase {
  name: string
  phone: string
  beginTime: Stamp
  endTime: Stamp
  createTime: Stamp
}

/** Who rents a house, from the contract alone. */
export const viewBaseInfo = post<ById, ContractBase>('/app2b/renter_contract/view_base_info')
