/*
 * Types the navigation to the screens under `pages/contractSubcontract` and `pages/workorder`:
 * what each takes as query and input, and what some of them answer with. It holds declarations
 * alone, so a mistake here shows when types are checked and not when the app runs.
 */
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { FromMessage } from '@/areas/messages/screens'
import type { ContractHouse } from '@/areas/tenantContracts/api/record'
import type { RoomChangeInput } from '@/areas/tenantContracts/flows/begin'

/**
 * The imports above make this a module, so the block adds to `@/core/navigation` instead of
 * declaring it anew.
 */
declare module '@/core/navigation' {
  // Merges with the other declarations of `Screens`. A path that is declared twice must have the
  // same type both times.
  interface Screens {
    'pages/contractSubcontract/cancelroom/index': { query: { status?: number; goType?: string } }
    'pages/contractSubcontract/cancelroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/changeroom/index': { query: { status?: number; goType?: string } }
    'pages/contractSubcontract/changeroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/extendroom/index': { query: { status?: number; goType?: string } }
    'pages/contractSubcontract/extendroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/changeroom/contract/contractAdd': {
      query: { roomChangeApplyId?: string }
      /**
       * Either shape may arrive, so a reader must narrow the union before it uses a member that
       * only one of them has. `target` may be missing even in the second.
       */
      input: RoomChangeInput | { checkInId: string; target?: HouseEntry }
    }
    /** It answers when the user would rather renew. */
    'pages/contractSubcontract/contract/extensionContract': {
      query: { id: string; endTime: number }
      result: 'renewContract'
    }
    'pages/contractSubcontract/tenant/contractAmendment': { query: { contractId: string } }
    'pages/contractSubcontract/tenant/reduceRent/index': {
      query: { contractId: string }
      input: { houses: ContractHouse[] }
      result: true
    }
    /** `type`: 1 those that wait; 2, 3, 4 those that are passed for today, tomorrow, this week. */
    'pages/workorder/checkInApply/index': { query: { status?: number; type?: string | number } }
    'pages/workorder/checkInApply/detail': { query: { id: string } & FromMessage }
    'pages/workorder/subletApply/index': { query: { status?: number; type?: string } }
    'pages/workorder/subletApply/detail': { query: { id: string } & FromMessage }
  }
}
