import type { CheckInPayload } from '@/areas/checkIns/api'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { CheckOutRequest, QuitLine } from './api'

declare module '@/core/navigation' {
  interface Screens {
    /** The check-out that a quit application leads to. */
    'pages/checkin/cancelRent': {
      query: { id: string; beginTime?: number; roomQuitId?: string; quitTime?: number; type?: string }
    }
    'pages/contractSubcontract/previewExpenseBill/cancelRentDetail': { query: { cRNum?: number }; input: QuitLine }
    'pages/checkin/changeBillPreview': {
      query: { checkInId: string }
      input: { addInfo: CheckInPayload; house: HouseEntry; quitInfo: CheckOutRequest & { totalMoney: number } }
    }
  }
}
