import type { Plain } from '@/core/navigation'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'
import type { ContractFormQuery } from '@/areas/tenantContracts/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/ownerContract/index': Plain
    'pages/ownerContract/detail': { query: { id: string; goType?: string; fromPage?: string } & FromMessage }
    'pages/ownerContract/addOwnerContract': {
      query: Omit<ContractFormQuery, 'houseReserve'>
      input?: Pick<BusinessInput, 'house'>
    }
    /** `type` 2: of a tenant's contract, like the next. */
    'pages/ownerContract/contractAmendment': { query: { contractId: string; type?: 1 | 2 } }
    'pages/ownerContract/resetBill': { query: { contractId: string; type?: 1 | 2; resetType?: 1 } }
    'pages/ownerContract/cancelRent': { query: { id: string; resubmit?: 1; houseScopeType?: number } }
  }
}
