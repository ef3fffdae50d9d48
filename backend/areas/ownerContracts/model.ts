import type { OwnerMode } from '@/areas/ownerContracts/codes'
import type { Terms } from '../tenantContracts/model'

export type OwnerEnd = 'quit' | 'breach' | 'void' | 'renewed'

export interface OwnerContract extends Terms {
  id: string
  tenantId: string
  number: string
  /** Empty until a contract with a typed address is tied to a house. */
  homeId: string
  mode: OwnerMode
  ended?: { how: OwnerEnd; time: number; reason: string }
}
