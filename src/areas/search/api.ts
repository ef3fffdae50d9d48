import { eachRecord, post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'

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
  /** Of a bill. */
  billName?: string
  bizType?: number
  fullAddress: string
  /** The tenant, owner, payer or applicant. */
  name: string
  phone: string
  status: number
  statusName: string
  /** The rent, the deposit or the bill's total, in fen. */
  money?: number
  /** When it was made or, of contracts and bills, begins. */
  beginTime?: Stamp
  endTime?: Stamp
  createTime?: Stamp
}

/** Each kind may name these as its own list does. */
const otherNames = {
  fullAddress: ['fullRoomName', 'houseAddress', 'roomName'],
  name: ['renterName', 'ownerName', 'payerName', 'applyName', 'customerName'],
  phone: ['renterPhone', 'ownerPhone', 'payerPhone', 'applyPhone', 'customerPhone'],
  status: ['billStatus', 'bookStatus'],
  statusName: ['billStatusName', 'bookStatusName'],
  beginTime: ['signDate'],
  money: ['totalMoney', 'actualPrice', 'price', 'deposit'],
}

const readRow = eachRecord<SearchRow>(sent => {
  const own = sent as Record<string, unknown>
  const firstOf = (names: string[]) => names.map(name => own[name]).find(value => (value ?? '') !== '')
  const renamed = Object.entries(otherNames).map(([name, others]) => [name, firstOf([name, ...others])])
  return { ...sent, ...Object.fromEntries(renamed) }
})

const search = (path: string) => post<SearchQuery, Page<SearchRow>>(path, { read: readRow })

/** What the global search finds, each kind by a request of its own. */
export const searchRecords = {
  house: search('/app2b/golbal_search/list_house'),
  reserve: search('/app2b/golbal_search/list_house_book'),
  tenantContract: search('/app2b/golbal_search/list_renter_contract'),
  ownerContract: search('/app2b/golbal_search/list_owner_contract'),
  bill: search('/app2b/golbal_search/list_bill'),
  repair: search('/app2b/golbal_search/list_repair'),
  cleaning: search('/app2b/golbal_search/list_clean'),
  distribution: search('/app2b/golbal_search/list_distribution'),
  complaint: search('/app2b/golbal_search/list_complaint'),
  roomChange: search('/app2b/golbal_search/list_room_change_apply'),
  cancelroom: search('/app2b/golbal_search/list_room_quit_apply'),
  universal: search('/app2b/golbal_search/list_universal'),
  extendroom: search('/app2b/golbal_search/list_room_extend_apply'),
}

export type SearchKind = keyof typeof searchRecords
