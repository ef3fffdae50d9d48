import type { QuitLine } from './api'

declare module '@/core/navigation' {
  interface Screens {
    /** The check-out that a quit application leads to. */
    'pages/checkin/cancelRent': {
      query: { id: string; beginTime?: number; roomQuitId?: string; quitTime?: number; type?: string }
    }
    'pages/contractSubcontract/previewExpenseBill/cancelRentDetail': { query: { cRNum?: number }; input: QuitLine }
  }
}
