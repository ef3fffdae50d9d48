import type { Plain } from '@/core/navigation'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'

/** A new contract names its house; a renewal names the contract before it, with `addType`. */
export type ContractFormQuery = {
  type?: 'houseFul'
  houseId?: string
  houseReserve?: 'houseReserve'
  id?: string
  addType?: 'addType'
  /** Both given: the contract of `id` is made anew, as after a refused approval. */
  renew?: 'renew'
  contractResetStatus?: 'contractResetStatus'
} & RenewalOrigin

/** Where a renewal was begun. */
export type RenewalOrigin = { goType?: string; houseAdd?: 'houseAdd'; houseType?: number }

declare module '@/core/navigation' {
  interface Screens {
    'pages/contract/tenant/index': Plain
    'pages/contract/tenant/detail': { query: { id: string; goType?: string; houseType?: number } & FromMessage }
    'pages/contract/tenant/addTenantContract': { query: ContractFormQuery; input?: BusinessInput }
    'pages/contract/tenant/cancelRent': {
      query: {
        id: string
        type?: string
        initFul?: string
        renew?: 'cancelRent'
        resubmit?: 1
        contratBreakId?: string
      }
    }
  }
}
