import type { HouseFigures } from '@/areas/houses/api/board'
import { change, post, type Day } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Scope } from './scope'

/** Whole days, the last one included. */
export interface IndicatorQuery extends Scope {
  beginTime?: Day
  endTime?: Day
}

/** One month of an indicator. For the collection rate the quantities are fen. */
export interface RatePoint {
  dateStr: string
  /** In percent. */
  rate?: number
  validQuantity?: number
  totalQuantity?: number
}

/** What a month's receivable comes to for each room. */
export interface RevparPoint {
  dateStr: string
  /** A month without rooms has none. */
  statAmount?: Fen
  totalAmount?: Fen
  totalHouseQuantity?: number
}

const rates = post<IndicatorQuery, RatePoint[]>
export const getRentRateStat = rates('/app2b/da/analysis/rent_rate_stat')
export const getConfiscatedRateStat = rates('/app2b/da/analysis/confiscated_rate_stat')
export const getExtendRateStat = rates('/app2b/da/analysis/extend_rate_stat')
export const getEnterpriceRateStat = rates('/app2b/da/analysis/enterprice_rate_stat')
export const getOwnChannelRateStat = rates('/app2b/da/analysis/own_channel_rate_stat')
export const getPerHouseDateRecvStat = post<IndicatorQuery, RevparPoint[]>(
  '/app2b/da/analysis/per_house_date_recv_stat',
)

/** The houses as they stand. */
export const getHouseStat = post<
  Scope,
  Pick<
    HouseFigures,
    'totalHouseQuantity' | 'totalRoomQuantity' | 'totalAlreadyRoomQuantity' | 'bookQuantity' | 'rentRate'
  >
>('/app2b/da/analysis/house_stat')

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
