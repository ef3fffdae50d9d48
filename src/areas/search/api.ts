import { apiPost, type Page, type PageQuery } from '@/core/request'

/** What the global search finds, each kind by a request of its own. */
const paths = {
  house: '/app2b/golbal_search/list_house',
  reserve: '/app2b/golbal_search/list_house_book',
  tenantContract: '/app2b/golbal_search/list_renter_contract',
  ownerContract: '/app2b/golbal_search/list_owner_contract',
  bill: '/app2b/golbal_search/list_bill',
  repair: '/app2b/golbal_search/list_repair',
  cleaning: '/app2b/golbal_search/list_clean',
  distribution: '/app2b/golbal_search/list_distribution',
  complaint: '/app2b/golbal_search/list_complaint',
  roomChange: '/app2b/golbal_search/list_room_change_apply',
  cancelroom: '/app2b/golbal_search/list_room_quit_apply',
  universal: '/app2b/golbal_search/list_universal',
  extendroom: '/app2b/golbal_search/list_room_extend_apply',
}

export type SearchKind = keyof typeof paths

export interface SearchQuery extends PageQuery {
  fuzzyKeyword: string
  /** 0 anything, 1 address, 2 name, 3 phone. */
  fuzzyQueryType?: number
  /** Only this record, if it still matches. */
  id?: string
}

/** The fields that rows of all kinds have; each kind adds its own. */
export interface SearchRow {
  id: string
  /** Of a house. */
  houseType?: number
  fullAddress: string
  /** The tenant, owner, payer or applicant. */
  name: string
  phone: string
  status: number
  statusName: string
  /** The rent, the deposit or the bill's total, in fen. */
  money?: number
  /** When it was made or, of contracts and bills, begins. */
  beginTime?: number
  endTime?: number
  createTime?: number
}

export const searchRecords = (kind: SearchKind, query: SearchQuery) => apiPost<Page<SearchRow>>(paths[kind], query)
