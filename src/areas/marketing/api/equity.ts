import type { FileRecord } from '@/core/api/files'
import { change, get, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { AppealOutcome, AppealPlatform, AppealSource, AppealStatus, ChangeType, EquityType } from '../codes'

interface EquityPeriod {
  equityType: EquityType
  changeTimeBegin?: Day
  changeTimeEnd?: Day
}

export interface EquityChangeQuery extends EquityPeriod {
  changeType?: ChangeType
  /** "fish", "ftx" or "amap". */
  platform?: string
  fuzzyKeyword?: string
}

/** Its bounds are moments, those of the other lists days. */
type FangQuery = Omit<EquityChangeQuery, 'changeTimeBegin' | 'changeTimeEnd'> & {
  changeTimeBegin?: Stamp
  changeTimeEnd?: Stamp
}

export interface EquityChange {
  id: string
  /** Without it nobody can say whether the amount came or went. */
  changeType?: ChangeType
  amount?: Fen
  time: Stamp
  summary: string
  fullAddress?: string
  /** Who asked about a house, where a consultation was charged. */
  subAccount?: string
}

export interface EquityChangeView extends EquityChange {
  statusName: string
  receiveAccountName: string
  belongTypeName: string
  transactionChannelTypeName: string
  completedTime: Stamp
  serialNumber: string
  /** JSON: further lines, by their labels. */
  equityContent?: string
}

export const getEquityBalances = get<void, { earnestBalance: Fen; nimcoinQuantity: Fen }>(
  '/bizconfig/tenant_equity/get_simple',
)
export const getEquityInOutStat = post<EquityPeriod, { inTotal: Fen; outTotal: Fen }>(
  '/bizconfig/tenant_equity_change/in_out_stat',
)
export const listEquityChanges = post<PageQuery & EquityChangeQuery, Page<EquityChange>>(
  '/app2b/tenant_equity_change/list',
)
export const viewEquityChange = post<ById, EquityChangeView>('/app2b/tenant_equity_change/view')
/** Fang's charges of the last seven days that can still be appealed. */
export const listFangDeductions = post<PageQuery & FangQuery, Page<EquityChange>>(
  '/app2b/tenant_equity_change/list_ftx_clue_deduct',
)
export const getEarnestConfig = post<void, { useRules: string }>('/bizconfig/tenant_earnest_config/get_config', {
  always: { accountPlatform: 'HV' },
})

export interface AppealForm {
  platform: AppealPlatform
  reasonType: string
  targetAccount: string
  occurDate: Day
  deductId: string
  description: string
  picIdList: string[]
}

export interface EquityAppeal extends Omit<AppealForm, 'picIdList'> {
  id: string
  status: AppealStatus
  handleResult?: AppealOutcome
  sourceType: AppealSource
  amount?: Fen
  createTime: Stamp
  fileList: FileRecord[]
}

export interface AppealQuery extends PageQuery {
  id?: string
  fuzzyKeyword?: string
  status?: AppealStatus
  handleResult?: AppealOutcome
  platform?: AppealPlatform
  reasonTypeList?: string[]
  sourceType?: AppealSource
  occurDateBegin?: Day
  occurDateEnd?: Day
  createTimeBegin?: Day
  createTimeEnd?: Day
}

export const listEquityAppeals = post<AppealQuery, Page<EquityAppeal>>('/app2b/tenant_equity_appeal/list')
export const viewEquityAppeal = post<ById, EquityAppeal>('/app2b/tenant_equity_appeal/view')
export const addEquityAppeal = change<AppealForm>('/app2b/tenant_equity_appeal/add')
export const cancelEquityAppeal = change<ById>('/app2b/tenant_equity_appeal/cancel')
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
