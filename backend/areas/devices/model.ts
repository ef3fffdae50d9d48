import type { DeviceAuthAccount } from '@/areas/devices/api/accounts'
import type { Fen } from '@/core/money'

/** No vendor is ever asked, so of its secrets only the mask is kept. */
export interface VendorAccount extends DeviceAuthAccount {
  tenantId: string
  creater: string
  createTime: number
}

/** What every vendor knows of a device. */
export interface VendorDevice {
  id: string
  tenantId: string
  brand: number
  authAccountId?: string
  sn: string
  name: string
  /** Where the vendor has it installed. */
  address?: string
  /** The network reaches it. */
  isOnline: boolean
  /** The vendor has it, and the next synchronisation brings it. */
  isNew?: boolean
}

/** What a tenant has paid ahead for water and electricity; its id is the contract's. */
export interface ContractAccount {
  id: string
  electric: Fen
  water: Fen
}
