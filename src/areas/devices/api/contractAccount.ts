import { change, post, type ById } from '@/core/endpoint'
import type { Fen } from '@/core/money'

/** What a tenant has paid ahead for the water and electricity of all their houses. */
export interface ContractDeviceAccount {
  /** The contract has such an account. */
  deviceAccountSetting?: number
  enterpriseElectricAccount?: Fen
  enterpriseWaterAccount?: Fen
  /** 1: it can be recharged. */
  isEnableElectricAccount?: number
  uniqueIdent?: string
}

export const getContractDeviceAccount = post<ById, ContractDeviceAccount | undefined>(
  '/app2b/renter_contract/get_contract_device_account',
)
export const clearContractDeviceAccount = change<{
  contractId: string
  clearWaterAccount: number
  clearElectricAccount: number
}>('/app2b/renter_contract/clear_contract_device_account')
