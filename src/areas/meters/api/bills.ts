import { change, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Bearer, UsualPayer } from '../codes'
import { forBothKinds } from './kinds'

export interface MeterFeeLine {
  feeSubjectId: string
  feeSubjectName: string
  /** The subject's group, on the lines of a reading. */
  feeSubjectPid?: string
  feeAmount: Fen
  beginTime?: string | number
  endTime?: string | number
  description?: string
  /** 1 on the line of the energy or the water itself. */
  isElectricFee?: number
  isWaterFee?: number
}

/** A line as it comes. Requests write its period in several forms. */
export interface CostLine extends MeterFeeLine {
  beginTime?: Stamp
  endTime?: Stamp
}

export interface CostBearer {
  bizType: Bearer
  payerName: string
  payerPhone: string
}

export interface MeterPayer extends CostBearer {
  paymentAccountType: number
  paymentAccount: string
  bankName: string
}

export interface MeterBill extends MeterPayer {
  keyIndex?: string
  /** Of a reading's bill: the payer's contract or stay, as it was prepared. */
  bizId?: string
  houseId?: string
  beginTime?: string | number
  endTime?: string | number
  isPaid: 0 | 1
  feeList: MeterFeeLine[]
}

export interface BillTerms {
  predictTime: Day
  practicalTime?: Stamp
  paymentMethod?: string
  paymentNote?: string
  comment: string
  annexIdList: string[]
  voucherIdList: string[]
  isIntoRecentBill: 0 | 1
}
export type BillSet = BillTerms & { billList: MeterBill[] }

interface Undertaker {
  bizId: string
  houseId: string
  name: string
  phone: string
  /** Where this room has another kind of bearer than the rest. */
  bizType?: Bearer
}

/** What a reading costs whoever bears it: by bearer for electricity, line by line for water. */
export interface Pretreatment {
  bizType: Bearer
  feeTotalAmount: Fen
  undertakerList?: (Undertaker & { feeList: CostLine[] })[]
  feeList?: (CostLine & Undertaker)[]
}
export const prepareReadingBill = forBothKinds(prefix =>
  post<{ readRecordId: string; undertaker?: Bearer }, Pretreatment>(`${prefix}/read_record/gen_bill/pretreatment`),
)
export const billReading = forBothKinds(prefix =>
  change<BillSet & { readRecordId: string; bizType?: Bearer }>(`${prefix}/read_record/gen_bill`),
)

export interface CurrentRenter {
  defaultType?: UsualPayer
  renterName?: string
  renterPhone?: string
  checkInName?: string
  checkInPhone?: string
}
/** `type` 1 is an electric meter, 2 a water meter; `houseId` one of the rooms that share it. */
export const viewCurrentRenterInfo = post<ById & { type: number; houseId?: string }, CurrentRenter>(
  '/app2b/sd/view_current_renter_info',
)
