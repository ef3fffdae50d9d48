import type { Plain } from '@/core/navigation'
import type { BusinessInput } from '@/areas/houses/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/checkin/index': Plain
    'pages/checkin/detail': { query: { id: string } }
    'pages/checkin/addCheckin': {
      query: { type?: 'houseFul'; houseId?: string; resubmit?: 1; checkInId?: string }
      input?: BusinessInput
    }
    'pages/workorder/checkInApply/index': Plain
    'pages/workorder/checkInApply/detail': { query: { id: string } }
    'pages/checkin/quit': { query: { checkInId: string; resubmit?: 1 } }
  }
}
