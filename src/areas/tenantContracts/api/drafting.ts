import type { FreePosition } from '@/areas/billPlan/codes'
import type { ContractModel, SigningKind } from '../codes'
import type { CheckInPeriod } from '@/areas/checkIns/api'
import type { ConfirmedPlan, PlanGroup, RentFree, RentStage, ScatteredPeriod } from '@/areas/billPlan/api'
import type { DeliveryForm } from '@/areas/handover/api'
import type { InvitationData } from '@/areas/signing/rules/invitations'
import { change, get, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { DateValue } from '@/core/date'
import type { Fen } from '@/core/money'
import type { DiscountScheme } from '../rules/leaseDiscount'
import type { OwnerTimeLimit } from '../rules/term'
import type { StayingOccupant } from './changes'
import type { ContractDetails, ContractTerms, Dated, FrameworkEntry, InvoiceInfo, Signer } from './record'

// What the back end works out while a contract is drawn up

/** The back end may move the end; `prompt` then says why. */
interface ContractDuration {
  endDate: Stamp
  year: number
  mon: number
  day: number
  prompt?: string
}

export const getContractDuration = post<{ beginDate: Day; endDate: Day; deptId?: string }, ContractDuration>(
  '/app2b/renter_contract/cal_between_date',
)

type Span = { beginTime: string; endTime: string }

export const calcTermWithFreePeriod = post<
  Span & RentFree & { freePeriodPosition: FreePosition },
  { beginTime: Stamp; endTime: Stamp }
>('/app2b/renter_contract/calc_term_with_free_period')

/** Without stages it makes some; with them, it lays them out anew by their lengths. */
export const splitRentPeriods = post<
  Span &
    Partial<RentFree & Pick<ContractTerms & ContractDetails, 'deposit' | 'payPattern' | 'zeroRentPeriod'>> & {
      price: Fen
      periodMonth: number
      stagedList: RentStage[]
    },
  RentStage[]
>('/app2b/renter_contract/split_rent_periods', { always: { isCustomize: 1, zeroRentPeriod: 4 } })

export const calcScatteredRent = post<ScatteredPeriod & { price: Fen }, { amount: Fen; ratio: number }>(
  '/app2b/renter_contract/calc_scattered_rent',
  { always: { status: true } },
)

/** Nothing for a house without an owner contract. */
export const getOwnerContractTimeLimit = get<{ housePid: string }, OwnerTimeLimit | undefined>(
  '/app2b/owner_contract/get_owner_base_simple?housePid',
)

export const getContractPreferentialPrice = post<ById, { originalPrice?: Fen; preferentialPrice?: Fen }>(
  '/app2b/renter_contract/get_contract_preferential_price',
)

export interface DynamicPriceQuery {
  houseId: string
  deptId?: string
  beginDate: string
  endDate: string
  signType: SigningKind
  contractPid?: string
  periodMonth: number
}

/** Nothing where no rule applies. */
export const getDynamicPrice = post<DynamicPriceQuery, Fen | undefined>('/app2b/renter_contract/get_dynamic_price')
export const getMultiHouseDynamicPrice = post<
  DynamicPriceQuery[],
  { isHasDynaminxConfig: boolean; dynaminxPrice: Fen }
>('/app2b/renter_contract/get_multi_house_dynamic_price')

/** `contractType` is the contract's model. */
export const listLeaseDiscountOptions = post<
  { storeId: string; contractType: ContractModel },
  DiscountScheme | undefined
>('/app2b/renter_contract/list_lease_discount_options')

/** Whether the tenant has asked to stay on, and for how long. */
export const getExtensionWish = post<ById, { isExtend: number; year?: number; month?: number }>(
  '/app2b/renter_contract/extend/view',
)

/** 1 when the house can be let through Tmall. */
export const checkTmallTrade = post<{ houseId: string }, number>('/app2b/renter_contract/check_tmall_trade', {
  silent: true,
})

/** Those that are in force. */
export const listFrameworkContracts = post<void, FrameworkEntry[]>('/app2b/renter_contract/list_framework_contracts')

export interface SigningPeriods {
  renterContractSignPeriodDTOList: Pick<CheckInPeriod, 'id' | 'fullAddress' | 'beginTime' | 'endTime'>[]
  houseCheckInPeriodDTOList: CheckInPeriod[]
}

/** What somebody with this phone has signed already, and where they are checked in. */
export const listSigningPeriods = post<{ phone: string }, SigningPeriods | undefined>(
  '/app2b/renter_contract/list_sign_period',
  { silent: true },
)

/** The titles that invoices to this phone's holder have had. */
export const listInvoiceTitles = post<{ phone: string }, InvoiceInfo[]>('/app2b/renter_contract/list_invoice_titles')

// Its bills, its document and its save

export interface ContractPayload extends ContractTerms, ContractDetails {
  /** The same as its `customizeInfoList`. */
  stagedList?: RentStage[]
  contractSignerForm: Signer
  /** With `isReset` 1, the contract that is made anew. */
  contractId?: string
  isReset: 0 | 1
  /** A `ResetType`. */
  resetType?: number
  /** The reservation that it takes up. */
  bookIdList: string[]
  /** The lead that it comes from; `bizType` 1 a tenant's lead, 2 an online reservation. */
  bizId?: string
  bizType?: number
  roomExtendApplyId?: string
  /** Of a renewal: those who were checked in apart and stay on. */
  extendHouseCheckInList?: StayingOccupant[]
  propertyDelivery?: DeliveryForm
  followPeriodsNum?: number
  /** `CustomContents` as JSON text. */
  customParamList?: string
}

/** What a tenant gets towards the rent, and why. */
type Subsidy = Pick<
  Signer,
  | 'isSelectTalent'
  | 'talentCategory'
  | 'talentEducationId'
  | 'politicalOutlook'
  | 'isHaveHouse'
  | 'payablePrice'
  | 'subsidyPrice'
>

/** See `rules/planQueries.ts`. */
export interface PlanQuery extends Partial<Omit<ContractPayload, Dated>>, Partial<Record<Dated, DateValue>>, Subsidy {
  id?: string
  phone?: string
  signDate?: string
}

export const previewContractBills = post<PlanQuery, PlanGroup[]>('/app2b/renter_contract/preview_contract_bills', {
  fresh: true,
})

/** The document's link; with `isHtml`, its text with the places to fill in. */
export const previewDraftContract = post<ContractPayload & ConfirmedPlan & { isHtml?: 1 }, string | undefined>(
  '/app2b/renter_contract/preview_draft_contract',
  { fresh: true },
)

/** What was filled into the template of a contract that exists, as JSON text. */
export const getContractCustomParams = post<{ templateId: string; contractId: string }, { customParamStr?: string }>(
  '/app2b/renter_contract/get_contract_custom_params',
)

/** `auditFlag` 1: it waits for approval. */
export type SavedContract = InvitationData & { auditFlag?: 0 | 1 }

export const addTenantContract = change<ContractPayload & ConfirmedPlan, SavedContract>('/app2b/renter_contract/add')
export const resetContract = change<ContractPayload & ConfirmedPlan, SavedContract>('/app2b/renter_contract/reset')
