import type { FreePosition } from '@/areas/billPlan/codes'
import type { ConfirmedPlan, PlanGroup, RentFree, RentStage } from '@/areas/billPlan/api'
import type { DeliveryForm } from '@/areas/handover/api'
import type { PropertyInfo } from '@/areas/houses/api/view'
import type { PersonDetails } from '@/areas/people/api/customers'
import type { SavedContract } from '@/areas/tenantContracts/api/drafting'
import { change, post, type Day, type Stamp } from '@/core/endpoint'
import type { Yuan } from '@/core/money'
import type { HouseScope, ResetModel } from '../codes'
import type { profileFields } from '../rules/owner'
import type { fixedRentFields, plannedFields } from '../rules/planned'
import { readStages } from '../rules/view'
import type { OwnerDetails, OwnerSigner, OwnerTerms } from './record'

type Span = Pick<OwnerTerms, 'beginTime' | 'endTime'>

/** The back end may move the end; `prompt` then says why. */
export const getOwnerContractDuration = post<
  { beginDate: Day; endDate: Day; deptId?: string },
  { endDate?: Stamp; year?: number; mon?: number; day?: number; prompt?: string }
>('/app2b/owner_contract/cal_between_date')

/** The term once the rent-free time has been added to it. */
export const calcFreePeriodTerm = post<
  Span & RentFree & { freePeriodPosition: FreePosition },
  { beginTime: Stamp; endTime: Stamp }
>('/app2b/owner_contract/calc_free_period_term')

/** The usual stages of these terms. The gateway takes and answers yuan here. */
export const makeOwnerStages = post<
  Span & RentFree & { price: Yuan; periodMonth: number; deptId?: string },
  RentStage[]
>('/app2b/owner_contract/owner_customize_staged', {
  always: { stagedList: [] },
  read: readStages,
})

export interface Coverage {
  houseScopeType: HouseScope
  houseId?: string
  buildingFloorRoomList?: OwnerDetails['buildingFloorRoomList']
}

/** 1 when another contract than that of `id` covers one of the houses in that time. */
export const verifyPeriodConflict = post<Span & Coverage & { id?: string }, number>(
  '/app2b/owner_contract/verify_period_conflict',
)

/** Ids travel with their names, and what is known of the owner as a customer stands beside the signer. */
export interface OwnerPayload extends OwnerTerms, OwnerDetails, Pick<PersonDetails, (typeof profileFields)[number]> {
  deptName: string
  maintainerName: string
  signEmpName: string
  airAllocationHandlingFeeBearType?: number
  contractSignerForm: OwnerSigner
  /** Of a contract that is made anew, the same as `contractId`. */
  id?: string
  /** The contract that is made anew; of a preview also the one that is renewed. */
  contractId?: string
  isReset: 0 | 1
  resetModel?: ResetModel
  /** The owner's lead that it comes from; `bizType` is then 1. */
  bizId?: string
  bizType?: number
  housePropertyInfo?: Pick<
    PropertyInfo,
    `property${'Type' | 'No' | 'Address' | 'BuildingNo' | 'Unit' | 'Doorplate' | 'OwnerList' | 'PicList'}`
  > & { rmPropertyPicIdList: string[] }
  propertyDelivery?: DeliveryForm
  /** `CustomContents` as JSON text. */
  customParamList?: string
}

export type OwnerPlanQuery = Pick<OwnerPayload, (typeof plannedFields)[number]>

export const previewOwnerBills = post<OwnerPlanQuery & { phone: string }, PlanGroup[]>(
  '/app2b/owner_contract/cal_view',
  { fresh: true },
)

/** Where the income is shared, what only a fixed rent has is left out. */
export type OwnerSave = Partial<Pick<OwnerPayload, (typeof fixedRentFields)[number]>> &
  Omit<OwnerPayload, (typeof fixedRentFields)[number]> &
  Partial<ConfirmedPlan>

/** The document's link; with `isHtml`, its text with the places to fill in. */
export const previewUnsavedOwnerContract = post<OwnerSave & { isHtml?: 1 }, string | undefined>(
  '/app2b/owner_contract/preview_unsaved',
  { fresh: true },
)

/** With `isVerified` or `isCertified` 0 nothing was saved. The latter says that the signer's identity couldn't be verified. */
export type SavedOwnerContract = SavedContract & { isVerified?: number; isCertified?: number }

const save = (path: string) =>
  change<OwnerSave, SavedOwnerContract>(path, {
    read: sent => ({ ...sent, id: sent.id || sent.contractId }),
  })
export const submitOwnerContract = save('/app2b/owner_contract/add')
export const resetOwnerContract = save('/app2b/owner_contract/reset')
