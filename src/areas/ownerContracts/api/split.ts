import type { Payout, ShareType, SplitDimension } from '../codes'
import { change, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'

// How a house's income is shared with its owner. Amounts are fen, percentages hundredths of a percent, days "YYYY-MM-DD".

export interface OfSubject {
  feeSubjectId?: string
  feeSubjectName?: string
  feeSubjectPid?: string
}

/** An amount or a percentage, as its `ShareType` says. */
export interface Share extends OfSubject {
  type: number
  value?: number
}

export interface SplitRule extends Share {
  /** 1: every `month` months, what lies above `gainJump` is shared as `divideType` and `divideMoney` say. */
  isGain: 0 | 1
  month?: number
  gainType: number
  gainJump?: number
  divideType: number
  divideMoney?: number
}

export interface SplitPeriod {
  beginDate?: Day
  endDate?: Day
  year?: number
  mon?: number
  day?: number
  /** 1: its rules are about the whole income, and name no subject. */
  isWholeAllocation: 0 | 1
  costAllocationList: SplitRule[]
  /** 1: the owner gets at least so much every so many months. */
  isOwnerMoney: 0 | 1
  ownerMoneyDetail: { amount?: Fen; month?: number; beginDate?: Day; endDate?: Day }
  isApartmentManage: 0 | 1
  apartmentManageDetail: Share
}

export interface SplitConfig {
  allocationMode: Payout
  allocationWalletId?: string
  allocationWalletName?: string
  delaySetting: { type: number; isCustomize: number; payPattern?: number }
  allocationDimension: SplitDimension
  /** 0: one period, as long as the contract. */
  isMultiCycle: 0 | 1
  allocationDetailList: SplitPeriod[]
  isApartmentCommission: 0 | 1
  commissionDetail: Share & { feeBearer: number; signTypeList: number[] }
  /** 1: from `validDate` on, the company takes so much before anything is shared. */
  isApartmentFirst: 0 | 1
  apartmentDetail: OfSubject & { amount?: Fen; validDate?: Day }
  isOwnerExtraHandlingFee: 0 | 1
  ownerExtraHandlingFeeRate?: number
  handlingFeeBearer: number
  airAllocationHandlingFeeBearType: number
}

/** As a contract's view tells it; older contracts lack parts of it. */
export type StoredSplit = Partial<Omit<SplitConfig, 'allocationDetailList'>> & {
  allocationDetail?: Partial<SplitPeriod>[]
}

export interface AllocationRow extends OfSubject {
  allocationType: ShareType
  allocationValue?: number
}

/** The simpler split: the owner's share fee by fee, or of everything. */
export interface Allocation {
  isWholeAllocation: 0 | 1
  wholeAllocationPercent?: number | null
  costAllocation: AllocationRow[]
  handlingFeeBearType: number
}

export const editAllocation = change<ById & Allocation>('/app2b/owner_contract/edit_allocation')
export const editAllocationConfig = change<SplitConfig & { contractId: string }>(
  '/app2b/owner_contract/edit_allocation_config',
)
export const switchAllocation = change<{ contractId: string; isOpenAllocation: number }>(
  '/app2b/owner_contract/allocation_on_off',
)

export interface SplitSwitch {
  createTime: Stamp
  creater: string
  isOpenAllocation: 0 | 1
}

export const listAllocationSwitches = post<ById, SplitSwitch[]>('/app2b/owner_contract_modify_record/list')
