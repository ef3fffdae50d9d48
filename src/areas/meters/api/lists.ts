import type { OnlineStatus, ValveStatus } from '@/areas/devices/codes'
import type { DeviceSearch } from '@/areas/devices/rules/search'
import { post, type Day, type Page, type PageQuery } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { MeterRole, PaymentMode, WaterKind } from '../codes'

export interface MeterRow {
  id: string
  brand: number
  houseAlias?: string
  fullAddress: string
  valveStatus: ValveStatus
  status: OnlineStatus
  statusName?: string
  paymentMode: PaymentMode
  paymentModeName: string
  meterType?: WaterKind
  meterTypeName?: string
  surplusBalance?: Yuan
  /** Why the power is cut; what is no text tells the user nothing. */
  powerOffSceneList?: unknown[]
  /** Used during the contract that was asked for, in kWh and m³. */
  contractPowerUsed?: number
  contractWaterUsed?: number
}

export interface MeterCriteria extends DeviceSearch {
  id?: string
  brand?: number | string | null
  /** Online or offline; empty for both. */
  status?: OnlineStatus | '' | null
  paymentMode?: PaymentMode | null
  /** Of electric meters. */
  valveStatus?: ValveStatus | null
  /** Of water meters: 1 supplied, 0 cut off. */
  isWaterSupply?: number | null
  meterType?: WaterKind | MeterRole | null
  /** `IN_ARREARS`, or nothing. */
  arrearsStatus?: number | null
  isError?: number | null
  enableGuarantee?: number | null
  bindTimeBegin?: Day
  bindTimeEnd?: Day
  surplusBalanceMin?: Yuan | ''
  surplusBalanceMax?: Yuan | ''
  sort?: string
  order?: string
}

export interface MeterStat {
  total: number
  /** Online and offline. */
  normalTotal: number
  abnormalTotal: number
  powerSupplyTotal?: number
  powerOffTotal?: number
  errTotal?: number
  arrearsTotal?: number
  valveErrorTotal?: number
  valveOpenTotal?: number
  valveCloseTotal?: number
}

export const listMeters = {
  electric: post<MeterCriteria & PageQuery, Page<MeterRow>>('/app2b/sd/electric_meter/list'),
  water: post<MeterCriteria & PageQuery, Page<MeterRow>>('/app2b/sd/water_meter/list'),
}
export const getMeterListStat = {
  electric: post<MeterCriteria, MeterStat>('/app2b/sd/electric_meter/list_stat'),
  water: post<MeterCriteria, MeterStat>('/app2b/sd/water_meter/list_stat'),
}
