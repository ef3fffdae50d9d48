import { change, post, type PageQuery } from '@/core/endpoint'

// Customers as the company's Kingdee books know them, and companies as the Tianyancha register does.

/** Without `data` nothing was found. */
export type Found<Row> = { data?: { records: Row[]; total: number } }
export type BookSearch = PageQuery & { name: string }

export interface BookedPerson {
  name: string
  bizpartner_phone?: string
  idno?: string
}

export interface BookedCompany {
  name: string
  societycreditcode?: string
  artificialperson?: string
}

export interface RegisteredCompany {
  name: string
  creditCode: string
  legalPersonName?: string
  phone?: string
  regStatus?: string
}

/** The searches don't tell a customer's `number`, only this does. A refusal comes with code 200, `fail` and its `message`. */
export interface BookAnswer {
  success?: boolean
  fail?: boolean
  message?: string
  data?: { number: string }
}

export const searchKingdeePersons = post<BookSearch, Found<BookedPerson>>('/app2b/kingdee/search_persons')
export const searchKingdeeEnterprises = post<BookSearch, Found<BookedCompany>>('/app2b/kingdee/search_enterprises')
export const searchTianyanchaEnterprises = post<BookSearch, Found<RegisteredCompany>>(
  '/app2b/kingdee/search_tianyancha',
)
export const syncKingdeeEnterprise = change<{ societyCreditCode: string; name: string }, BookAnswer>(
  '/app2b/kingdee/sync_enterprise',
  { repeatable: true },
)
/** Somebody with the same identity number is brought up to date. */
export const addKingdeeCustomer = change<{ name: string; phone: string; idNo: string }, BookAnswer>(
  '/app2b/kingdee/add_customer',
  { repeatable: true },
)
