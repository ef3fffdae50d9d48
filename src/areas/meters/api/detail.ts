import { post, type ById } from '@/core/endpoint'
import type { Yuan } from '@/core/money'

/** Prices per kWh by the time of day. */
export type MultiRatePrice = Partial<Record<'sharpPrice' | 'peakPrice' | 'flatPrice' | 'valleyPrice', Yuan>>

/** Charged for every unit, on top of its price. */
export interface ExtraFee {
  feeSubjectId: string
  feeSubjectName: string
  feeSubjectPid: string
  unitPrice?: Yuan
  /** The `priceMode` of the meter. */
  feeType?: number
}

export interface MeterDetail {
  id: string
  brand: number
  sn: string
  name: string
  /** A `MeterModel`. */
  type?: number
  houseId: string
  fullAddress: string
  /** Joined by commas: "BLE,WiFi". */
  supportedCommProtocols?: string
  isNetworkConfigured?: number
  onlineStatus: number
  subMeterCount?: number
}

/** A sub meter that can be tied to another meter. */
export interface SubMeter {
  electricMeterId: string
  sn?: string
  fullAddress?: string
}

export const viewMeter = {
  electric: post<ById, MeterDetail>('/app2b/sd/electric_meter/view'),
  water: post<ById, MeterDetail>('/app2b/sd/water_meter/view'),
}
