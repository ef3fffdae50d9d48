import type { HouseType } from '@/areas/houses/codes'
import type { OnlineStatus, ValveStatus } from '@/areas/devices/codes'
import { listWith, post, type ById, type Sent, type Stamp } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { AllocationMode, BillingMethod, MeterRole, FAULTY, PaymentMode, PriceMode, WaterKind } from '../codes'

/** Prices per kWh by the time of day. */
export type MultiRatePrice = Partial<Record<'sharpPrice' | 'peakPrice' | 'flatPrice' | 'valleyPrice', Yuan>>

/** Charged for every unit, on top of its price. */
export interface ExtraFee {
  feeSubjectId: string
  feeSubjectName: string
  feeSubjectPid: string
  unitPrice?: Yuan
  /** The `priceMode` of the meter. */
  feeType?: PriceMode
}

/** A room's own account on a prepaid meter that it shares with others. */
export interface MeterRoom {
  id: string
  roomName: string
  surplusBalance: Yuan
  renterName?: string
  renterPhone?: string
}

export interface MeterDetail {
  id: string
  brand: number
  sn: string
  name: string
  /** `MeterModel` names those that matter here. */
  type?: number
  houseId: string
  houseAlias?: string
  fullAddress: string
  cityName: string
  areaName: string
  doorplate: string
  roomName: string
  /** Joined by commas: "BLE,WiFi". */
  supportedCommProtocols?: string
  isNetworkConfigured?: number
  onlineStatus: OnlineStatus
  subMeterCount?: number
  status: OnlineStatus | typeof FAULTY
  valveStatus: ValveStatus
  mac?: string
  parentSn?: string
  meterType: MeterRole | WaterKind
  paymentMode: PaymentMode
  runtimeMode: number
  billingMethod: BillingMethod
  priceMode: PriceMode
  unitPrice?: Yuan
  /** A `MultiRatePrice`, as JSON. */
  multiRatePrice?: string
  extraFeeSettingList: ExtraFee[]
  surplusBalance: Yuan
  overdraft: Yuan
  /** Until then the supply isn't cut for lack of balance. */
  guaranteeDeadline?: Stamp
  isPubDevice: 0 | 1
  /** It is recharged room by room only. */
  isPubRoomPrepaid?: 0 | 1
  roomList?: MeterRoom[]
  pubAllocationMode: AllocationMode
  isAssociate: 0 | 1
  authAccountId?: string
  deptId?: string
  houseType?: HouseType
  bindTime: Stamp
  renterName?: string
  renterPhone?: string
  renterPaymentType?: number
  renterPaymentNo?: string
  renterBank?: string
  /** The device's flags, as JSON. */
  extraParam?: string
}

/** A sub meter that can be tied to another meter. */
export interface SubMeter {
  electricMeterId: string
  sn?: string
  fullAddress?: string
}

const readMeterDetail = (sent: Sent<MeterDetail>): Sent<MeterDetail> => ({
  ...sent,
  // A meter that was never prepaid has neither.
  surplusBalance: sent.surplusBalance ?? 0,
  overdraft: sent.overdraft ?? 0,
  roomList: listWith<MeterRoom>(sent, 'roomName'),
})

export const viewMeter = {
  electric: post<ById, MeterDetail>('/app2b/sd/electric_meter/view', { read: readMeterDetail }),
  water: post<ById, MeterDetail>('/app2b/sd/water_meter/view', { read: readMeterDetail }),
}
