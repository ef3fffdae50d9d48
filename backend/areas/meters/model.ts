import type { ExtraFee, MultiRatePrice } from '@/areas/meters/api/detail'
import type { MeterRole, PaymentMode, WaterKind } from '@/areas/meters/codes'
import type { Yuan } from '@/core/money'
import type { VendorDevice } from '../devices/model'

/** A meter as its vendor knows it, bound or not. */
export interface MeterDevice extends VendorDevice {
  /** Missing for an electric meter. */
  water?: WaterKind
  /** Of a Lumio meter: its `MeterModel`, and whether it has been given a network. */
  type?: number
  isNetworkConfigured?: boolean
  /** It can't charge by the time of day. */
  isSingleRate?: boolean
  paymentMode: PaymentMode
  overdraft: Yuan
  reading: number
}

/** What a meter charges. */
export interface MeterTerms {
  unitPrice: Yuan
  /** With it, the price follows the time of day. */
  multiRatePrice?: MultiRatePrice
  extraFees: ExtraFee[]
  billingMethod: number
  pubAllocationMode: number
}

export interface Meter extends MeterDevice, MeterTerms {
  /** Empty for the meter of an outdoor unit, which has a `location` instead. */
  roomId: string
  location?: string
  /** Water meters are all main ones. */
  role: MeterRole
  /** Of a sub meter: its main meter, its type from the dictionary, and the outdoor unit that it shares in. */
  pid?: string
  meterSubType?: string
  outdoorUnitId?: string
  bindTime: number
  remark: string
  balance: Yuan
  /** What it has counted during the present lease. */
  usedInLease: number
  /** It takes orders and never answers them. */
  isSilent?: boolean
  isCutOff: boolean
}
