import type { DeviceAuthAccount } from '@/areas/devices/api/accounts'
import type { GuardPlace } from '@/areas/devices/codes'
import type { Fen } from '@/core/money'

export interface EntranceGuard {
  id: string
  tenantId: string
  locationType: GuardPlace
  communityId: string
  buildingNo: string
  unit: string
  brand: number
  brandName: string
  sn: string
  uuid: string
}

export interface VendorAccount extends DeviceAuthAccount {
  tenantId: string
}

/** What a tenant has paid ahead for water and electricity; its id is the contract's. */
export interface ContractAccount {
  id: string
  electric: Fen
  water: Fen
}
