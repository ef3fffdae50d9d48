import { post, type Page, type PageQuery } from '@/core/endpoint'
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

export const getEquityInOutStat = post<EquityChangeQuery, { inTotal: Fen; outTotal: Fen }>(
  '/bizconfig/tenant_equity_change/in_out_stat',
)
export const listEquityChanges = post<PageQuery & EquityChangeQuery, Page<EquityChange>>(
  '/app2b/tenant_equity_change/list',
)
export const getEarnestConfig = post<void, { useRules: string }>('/bizconfig/tenant_earnest_config/get_config', {
  always: { accountPlatform: 'HV' },
})
export const listEquityAppeals = post<PageQuery, Page<EquityAppeal>>('/app2b/tenant_equity_appeal/list')
/** 1 when an appeal may be made for that member. */
export const preAddEquityAppeal = post<{ targetAccount: string }, number>('/app2b/tenant_equity_appeal/pre_add', {
  fresh: true,
})

/**
 * Of each platform, whether houses may be listed ("isAllowPush" and its name, 1) and how
 * many ("canOnShelvesHouseQuantity" and its name, 999999 for any number).
 */
export type ListingAllowance = Record<string, number>

export const preListValidNimcoin = post<{ houseIdList?: string[]; platform?: null }, ListingAllowance>(
  '/app2b/promotion_house/pre_list_valid_nimcoin',
  { fresh: true },
)
