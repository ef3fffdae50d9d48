import type { BusinessInput } from '@/areas/houses/screens'
import type { Prospect } from '@/areas/tenantContracts/rules/entry'
import type { ChosenHouse } from '@/areas/houses/rules/houseSearch'
import type { FromMessage } from '@/areas/messages/screens'
import type { BookListQuery } from './rules/list'

export type BookFormQuery = {
  /** The last two start from the `prospect`: a tenant's lead, or a viewing that was booked online. */
  type?: 'houseFul' | 'list' | 'sourceTenant' | 'onlineResDetail'
  houseId?: string
  housePid?: string
  fullAddress?: string
  pathType?: 'reserve'
  isResubmit?: true
  returnPageNum?: number
  reserveId?: string
}

export type BookFormInput = Partial<BusinessInput> & { prospect?: Prospect }

declare module '@/core/navigation' {
  interface Screens {
    'pages/reserve/index': { query: BookListQuery }
    'pages/reserve/detail': { query: { id: string; tabSign?: 'bill' } & FromMessage }
    'pages/reserve/editReserveInfo': { query: { id: string }; result: true }
    'pages/reserve/cancel': { query: { id: string }; result: true }
    'pages/reserve/obsolete': { query: { id: string }; result: true }
    'pages/reserve/houseAddress': {
      /**
       * With `connectId` that reservation is tied to the house. `BookType` 2 refuses houses that are reserved, but for
       * the `ownHouseId` of a reservation that is sent anew.
       */
      query: { fullAddress?: string; connectId?: string; houseOnOff?: number; BookType?: number; ownHouseId?: string }
      result: ChosenHouse
    }
    'pages/reserve/addReserve': {
      query: BookFormQuery
      input?: BookFormInput
      result: true
    }
    /** With any `status`, only those who still wait are shown. */
    'pages/contractSubcontract/queue/index': { query: { status?: number; type?: string } }
    'pages/contractSubcontract/queue/detail': { query: { id: string } }
  }
}
