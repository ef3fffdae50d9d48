import type { FeeBearer } from '@/areas/fees/codes'
import type { ConfirmedPlan, ContractFee, PlanGroup, RentStage } from '@/areas/billPlan/api'
import type { QuitLine } from '@/areas/endings/api'
import type { ExtensionFee } from '@/areas/fees/flows/extensionFees'
import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ContractRecord, FeeBearerDetail } from './record'

// A contract that goes on for longer, with fewer houses or on other terms. Days are "YYYY-MM-DD" unless they are numbers.

export interface StayingOccupant {
  checkInId: string
  houseId: string
}

export interface Extension {
  contractId: string
  delayBeginTime: string
  delayEndTime: string
  feeList: ExtensionFee[]
  /** Those who were checked in apart, and stay for the further days too. */
  extendHouseCheckInList: StayingOccupant[]
}

export const extendContract = change<Extension>('/app2b/renter_contract/delay')

/** `houseIdList` are the houses that are given back. */
type Leaving = ById & { houseIdList: string[] }

export const getRentDetail = post<Leaving & { quiteDate: number }, { detailList: QuitLine[] }>(
  '/app2b/renter_contract/get_rent_detail',
  { always: { terminateType: 1 }, fresh: true },
)

export interface RemainingHouses {
  houseIdList: string[]
  houseAddressList: string[]
  /** Their share of the monthly rent. */
  price: Fen
}

export const getContractLeaseLastHouse = post<Leaving, RemainingHouses | undefined>(
  '/app2b/renter_contract/get_contract_lease_last_house',
)

export interface Reduction extends Leaving {
  reduceLeaseDate: number
  reduceLeaseReason: string
  billDetails: QuitLine[]
}

interface TimedStage extends Omit<RentStage, 'beginTime' | 'endTime'> {
  beginTime: Stamp
  endTime: Stamp
}

/** What the contract keeps of its terms. */
type KeptTerms = Pick<
  ContractRecord,
  | 'deposit'
  | 'depositMonth'
  | 'periodMonth'
  | 'payPattern'
  | 'payPatternValue'
  | 'zeroRentPeriod'
  | 'signType'
  | 'contractType'
  | 'modelType'
>

/** With the terms on which the remaining houses are billed anew. */
interface ReductionTerms extends Reduction, Partial<KeptTerms> {
  price: Fen
  otherExpenses: ContractFee[]
}

/** While they are drawn up, they are named as in any draft of a contract. */
export interface ReductionDraft extends ReductionTerms {
  beginTime: number
  endTime: number
  customizeInfoList: TimedStage[]
}

export interface ReductionWithTerms extends ReductionTerms {
  reduceBeginTime: number
  reduceEndTime: number
  stagedList: TimedStage[]
}

const reducing = { isReduceLease: 1 }

export const saveReduction = change<Reduction>('/app2b/renter_contract/reduce_lease')
export const previewReductionBills = post<ReductionDraft, PlanGroup[]>(
  '/app2b/renter_contract/preview_reduction_bills',
  { always: reducing, fresh: true },
)
/** The document's link; with `isHtml`, its text with the places to fill in. */
export const previewReducedContract = post<ReductionDraft & { isHtml?: 1; customParamList?: string }, string>(
  '/app2b/renter_contract/preview_reduced_contract',
  { always: reducing, fresh: true },
)
export const saveReductionWithBills = change<ReductionWithTerms & ConfirmedPlan>(
  '/app2b/renter_contract/reduce_lease_and_reset',
  { always: reducing },
)

export interface FrameworkAmendment extends ById {
  beginTime: number
  endTime: number
  feeBearer?: FeeBearer
  contractFeeBearerDetail: FeeBearerDetail
  fileIdList: string[]
}

export const amendFramework = change<FrameworkAmendment>('/app2b/renter_contract/amend_framework')
