import { apiPost, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'

/** 11 deposit, 1 promotion coins. */
type EquityType = 1 | 11

export interface EquityChangeQuery {
  equityType: EquityType
  changeTimeBegin?: string
  changeTimeEnd?: string
}

export interface EquityChange {
  id: string
  amount: Fen
  changeTime: number
}

export interface EquityAppeal {
  id: string
  targetAccount: string
  status: number
  createTime: number
}

export const getEquityInOutStat = (query: EquityChangeQuery) =>
  apiPost<{ inTotal: Fen; outTotal: Fen }>('/bizconfig/tenant_equity_change/in_out_stat', query)
export const listEquityChanges = (query: PageQuery & EquityChangeQuery) =>
  apiPost<Page<EquityChange>>('/app2b/tenant_equity_change/list', query)
export const getEarnestConfig = () =>
  apiPost<{ useRules: string }>('/bizconfig/tenant_earnest_config/get_config', { accountPlatform: 'HV' })
export const listEquityAppeals = (query: PageQuery) =>
  apiPost<Page<EquityAppeal>>('/app2b/tenant_equity_appeal/list', query)
/** 1 when an appeal may be made for that member. */
export const preAddEquityAppeal = (targetAccount: string) =>
  apiPost<number>('/app2b/tenant_equity_appeal/pre_add', { targetAccount }, { fresh: true })

/**
 * Of each platform, whether houses may be listed ("isAllowPush" and its name, 1) and how
 * many ("canOnShelvesHouseQuantity" and its name, 999999 for any number).
 */
export type ListingAllowance = Record<string, number>

export const preListValidNimcoin = (query: { houseIdList?: string[]; platform?: null } = {}) =>
  apiPost<ListingAllowance>('/app2b/promotion_house/pre_list_valid_nimcoin', query, { fresh: true })
