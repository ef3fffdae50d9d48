import type { Day } from '@/core/endpoint'
import type { FeeDirection } from '@/areas/bills/codes'
import type { FeeBearer } from '@/areas/fees/codes'
import type { OtherFeeLine } from '@/areas/fees/flows/otherFees'
import type { Fen, Yuan } from '@/core/money'
import type { FreePosition, PayPattern, Scattered } from './codes'

// The bills that a contract will produce, and the terms from which they follow. Days are "YYYY-MM-DD".

export interface PlanLine {
  id?: string
  feeSubjectId: string
  feeSubjectName: string
  feeDirection: FeeDirection
  /** Without a sign. */
  amount: Fen
  occurredMoney?: Fen
  /** 1: `occurredMoney` of it is paid by the refund of the record before; it can't be changed. */
  isCarryOver?: 1
  beginDate: Day
  endDate: Day
  /** How the amount comes about. */
  comment?: string
  /** 1: it can't be changed. So is money that was paid earlier and counts towards this bill. */
  unchangeable?: number
}

export interface PlanBill {
  billDate: Day
  beginDate: Day
  endDate: Day
  /** What comes in less what goes out. With a `feeDirection`, that alone tells the sign. */
  totalAmount: Fen
  feeDirection?: FeeDirection
  billDetails: PlanLine[]
  /** Only in a save, as `couponInfo` is: 1 when it has been paid already. */
  isDealWith?: 0 | 1
  couponInfo?: { couponReceiveIdList: string[]; deductionAmount: Fen }
}

export interface PlanGroup {
  name: string
  feeDirection: FeeDirection
  /** 2: the lessee pays these, the company of a contract's framework contract or the tenant of a stay's contract. */
  feeBearer?: FeeBearer
  bills: PlanBill[]
}

/** What a save carries of a plan that the user has gone through. */
export interface ConfirmedPlan {
  billInfos: PlanGroup[]
  /** How the bills that are marked as paid were paid. */
  paymentMethod?: string
  /** The period whose payday the other bills follow. */
  followPeriodsNum?: number
}

/** A stretch of the term with a rent and a payment period of its own. */
export interface RentStage {
  beginTime: Day
  endTime: Day
  year: number
  month: number
  day: number
  price: Fen
  periodMonth: number
  freeMonth?: number
  freeDays?: number
  /** The days that are free of rent, in words. */
  freeTimeRangeStr?: string
  /** How many bills it has, and which of them (from 1) the rent-free days are taken off. */
  periodNum?: number
  periodNumValue?: number
  /** Waived of its first bills. */
  exemptMoney?: Fen
  /** Where the rent-free time lies, in a stage that was laid out on the phone; `exemptMoney` is then what it waives. */
  periodBeginTime?: Day
  periodEndTime?: Day
  /** 1: all of it is rent-free. */
  cycleFree?: number
  /** By how many percent its rent lies above that of the stage before. */
  scale?: number
}

/** A part of a month at one end of the term. */
export interface ScatteredPeriod {
  beginTime: Day
  endTime: Day
  amount?: Fen
  /** Its share of a month. */
  ratio?: number
  /** False where this end has none. */
  status?: boolean
  /** 1: on one bill with the period next to it. */
  isMerge: 0 | 1
  /** The contract's monthly rent, only in requests. */
  price?: Yuan
}

export interface ContractFee extends OtherFeeLine {
  /** 1: it can be neither changed nor removed. */
  unEditable?: number
  /** 1: carried over from the contract before, and not charged again. */
  isNotCalculate?: number
  isModify?: number
}

export interface RentFree {
  freeYear: number
  freeMonth: number
  freeDays: number
}

/** All that a plan follows from. */
export interface PlanTerms extends Partial<RentFree> {
  beginTime: string
  endTime: string
  price: Fen
  deposit: Fen
  periodMonth: number
  payPattern?: PayPattern
  payPatternValue?: number | string
  freePeriodPosition?: FreePosition
  zeroRentPeriod?: Scattered
  scatteredInfoBefore?: ScatteredPeriod
  scatteredInfoAfter?: ScatteredPeriod
  customizeInfoList?: RentStage[]
  otherExpenses?: ContractFee[]
  /** 0: only the other fees are billed. */
  isProduceRentDeposit?: number
  downPaymentBillDate?: number
  signTime?: string
  /** The bills after this one (from 1) fall due on the same day of the month. */
  followPeriodsNum?: number
}
