import type { HouseFigures } from '@/areas/houses/api/board'
import { change, post } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Period, Scope } from './scope'

export type IndicatorQuery = Scope & Period

/** One month of an indicator. For the collection rate the quantities are fen. */
export interface RatePoint {
  dateStr: string
  /** In percent. */
  rate: number
  validQuantity?: number
  totalQuantity: number
}

/** What a month's receivable comes to for each room. */
export interface RevparPoint {
  dateStr: string
  statAmount: Fen
  totalAmount?: Fen
  totalHouseQuantity: number
}

const rate = (name: string) => post<IndicatorQuery, RatePoint[]>(`/app2b/da/analysis/${name}`)
export const getRentRateStat = rate('rent_rate_stat')
export const getConfiscatedRateStat = rate('confiscated_rate_stat')
export const getExtendRateStat = rate('extend_rate_stat')
export const getEnterpriceRateStat = rate('enterprice_rate_stat')
export const getOwnChannelRateStat = rate('own_channel_rate_stat')
export const getPerHouseDateRecvStat = post<IndicatorQuery, RevparPoint[]>(
  '/app2b/da/analysis/per_house_date_recv_stat',
)

/** The houses as they stand, and the bills that are due this month. */
export const getHouseStat = post<Scope, HouseFigures & { receivable: Fen; collected: Fen }>(
  '/app2b/da/analysis/house_stat',
)

export interface Benchmark {
  /** Empty until it is saved. */
  id: string
  name: string
  type: number
  /** A ratio, or yuan for REVPAR. */
  value: number
}

export interface BenchmarkEntry {
  /** An `Indicator`. */
  type: number
  itemList: Benchmark[]
}

export const listBenchmarks = post<void, BenchmarkEntry[]>('/bizconfig/stat_datum_config/list_config')
export const saveBenchmarks = change<BenchmarkEntry[]>('/bizconfig/stat_datum_config/config', { repeatable: true })
