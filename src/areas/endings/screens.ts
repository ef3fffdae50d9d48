import type { CheckInPayload } from '@/areas/checkIns/api'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { CheckOutRequest, QuitLine, QuitRequest } from './api'

declare module '@/core/navigation' {
  interface Screens {
    /** The check-out that a quit application leads to. */
    'pages/checkin/cancelRent': {
      query: { id: string; beginTime?: number; roomQuitId?: string; quitTime?: number; type?: string }
    }
    'pages/contractSubcontract/previewExpenseBill/cancelRentDetail': { query: { cRNum?: number }; input: QuitLine }
    // The steps that a sublet and a room change go on to. Nothing of the quit is saved before them.
    'pages/contractSubcontract/sublet/subletTenantContract': { input: { cancelRentInfo: QuitRequest } }
    'pages/checkin/changeBillPreview': {
      query: { checkInId: string }
      input: { addInfo: CheckInPayload; house: HouseEntry; quitInfo: CheckOutRequest & { totalMoney: number } }
    }
  }
}
