import type { Stage, FreeTime, StageTerms } from '@/areas/billPlan/rules/stages'
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import type { Property } from '@/areas/houses/rules/records'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'
import type { EnterpriseMember } from '@/areas/people/api/customers'
import type { ContractFormQuery } from '@/areas/tenantContracts/screens'
import type { AliasTable } from '@/core/navigation'
import type { ContractChange } from './api/changes'
import type { OwnerSigner } from './api/record'
import type { Allocation, SplitConfig } from './api/split'
import type { OwnerFields } from './rules/fields'
import type { OwnerLead } from './rules/form'
import type { OwnerListQuery } from './rules/list'

const preview = { route: 'pages/contract/tenant/billPreview' } as const

export const aliases = {
  'pages/ownerContract/billPreview': preview,
  'pages/ownerContract/resetBillPreview': preview,
  'pages/ownerContract/setPayment': { route: 'pages/contract/tenant/payPatternValue' },
  'pages/ownerContract/gradingTenant': { route: 'pages/contract/tenant/hierarchical', query: { only: 'scattered' } },
  'pages/ownerContract/nameInfo': { route: 'pages/contract/tenant/nameInfo', query: { ownerType: 'owner' } },
} as const satisfies AliasTable

export type OwnerFormQuery = Omit<ContractFormQuery, 'houseReserve' | 'type'> & { type?: 'houseFul' | 'sourceOwner' }

export interface OwnerFormInput {
  house?: BusinessInput['house']
  lead?: OwnerLead
}

/** `type`: a `ContractSide`; an owner's when left out. */
type ChangeQuery = { contractId: string; type?: number }

declare module '@/core/navigation' {
  interface Screens {
    'pages/ownerContract/index': { query: OwnerListQuery }
    'pages/ownerContract/detail': {
      query: { id: string; goType?: string; fromPage?: string; tabSign?: 'bill' | 'owner' | 'property' } & FromMessage
    }
    /** Answers the contract's id. */
    'pages/ownerContract/addOwnerContract': { query: OwnerFormQuery; input?: OwnerFormInput; result: string }
    /** `type`: after a refused approval · `othernessType`: a quit that stands is changed. */
    'pages/ownerContract/cancelRent': {
      query: { id: string; resubmit?: 1; houseScopeType?: number; type?: 'type'; othernessType?: 'true' }
    }
    'pages/ownerContract/projectAddress': {
      input: { chosen: readonly ChosenBuilding[]; buildingInfoId?: string }
      result: ChosenBuilding[]
    }
    'pages/ownerContract/companyInfo': { input?: { name: string }; result: EnterpriseMember | string }
    'pages/ownerContract/property': { input: Property; result: Property }
    'pages/ownerContract/moreInformation': {
      input: { owner: OwnerSigner; fields: OwnerFields; isShared: boolean }
      result: Partial<OwnerSigner>
    }
    /** Answers no stages when the contract is to have none. `isStaged`: it has some so far. `isLocked`: that stays. */
    'pages/ownerContract/hierarchical': {
      input: { terms: StageTerms; stages: readonly Stage[]; free: FreeTime; isStaged: boolean; isLocked: boolean }
      result: Stage[]
    }
    /** With `contractId` it saves the setting of that contract itself. */
    'pages/ownerContract/addCostAllocation': {
      query: { customerType: number; contractId?: string }
      input: { config: SplitConfig; beginTime: string; endTime: string }
      result: SplitConfig
    }
    /** Adds rows, changes the row `num`, or with `contractId` changes and saves them all. */
    'pages/ownerContract/addLedger': {
      query: { num?: number; contractId?: string }
      input: Allocation
      result: Allocation
    }
    'pages/ownerContract/openAllocationList': { query: { ownerContract: string } }
    'pages/ownerContract/signRoom': { query: { ownerContract: string; fullAddress: string } }
    'pages/ownerContract/contractAmendment': { query: ChangeQuery; result: true }
    /** With `isChangeAndReset`, the change is saved together with the bills; `resetType` 1: there are none for the rent yet. */
    'pages/ownerContract/resetBill': {
      query: ChangeQuery & { isChangeAndReset?: 'true'; resetType?: 1 }
      input?: ContractChange
      result: true
    }
  }

  interface Aliases {
    ownerContracts: typeof aliases
  }
}
