import type { Plain } from '@/core/navigation'
import type { BusinessInput } from '@/areas/houses/screens'
import type { Prospect } from '@/areas/tenantContracts/rules/entry'

declare module '@/core/navigation' {
  interface Screens {
    'pages/reserve/index': Plain
    'pages/reserve/detail': { query: { id: string } }
    'pages/reserve/addReserve': {
      query: {
        /** The last two start from the `prospect`: a tenant's lead, or a viewing that was booked online. */
        type?: 'houseFul' | 'list' | 'sourceTenant' | 'onlineResDetail'
        houseId?: string
        pathType?: 'reserve'
        isResubmit?: true
        returnPageNum?: number
        reserveId?: string
      }
      input?: Partial<BusinessInput> & { prospect?: Prospect }
      /** The new reservation's id. */
      result: string
    }
    'pages/contractSubcontract/queue/index': Plain
  }
}
