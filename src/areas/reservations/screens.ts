import type { Plain } from '@/core/navigation'
import type { BusinessInput } from '@/areas/houses/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/reserve/index': Plain
    'pages/reserve/detail': { query: { id: string } }
    'pages/reserve/addReserve': {
      query: {
        type?: 'houseFul'
        houseId?: string
        pathType?: 'reserve'
        isResubmit?: true
        returnPageNum?: number
        reserveId?: string
      }
      input?: BusinessInput
    }
    'pages/contractSubcontract/queue/index': Plain
  }
}
