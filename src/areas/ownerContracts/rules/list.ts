import { openingCriteria, type ContractListQuery } from '@/areas/tenantContracts/rules/list'
import type { StateTone } from '@/core/codes'
import type { OwnerCounts, OwnerCriteria } from '../api/list'
import { ListedState, OwnerStatus, ownerStates } from '../codes'

/** In the colours of the states that they gather. */
export const listedStates: { value: number; label: string; count: keyof OwnerCounts; tone: StateTone }[] = [
  { value: ListedState.toSign, label: '待签字', count: 'toBeSignQuantity', tone: ownerStates[OwnerStatus.toSign].tone },
  { value: ListedState.inForce, label: '合约中', count: 'inRentQuantity', tone: ownerStates[OwnerStatus.inForce].tone },
  {
    value: ListedState.endsSoon,
    label: '即将到期',
    count: 'moveOutQuantity',
    tone: ownerStates[OwnerStatus.endsSoon].tone,
  },
  {
    value: ListedState.expired,
    label: '已到期',
    count: 'expiredQuantity',
    tone: ownerStates[OwnerStatus.expired].tone,
  },
  { value: ListedState.ended, label: '已退租', count: 'cancelQuantity', tone: ownerStates[OwnerStatus.quit].tone },
  { value: ListedState.void, label: '已作废', count: 'obsoletedQuantity', tone: ownerStates[OwnerStatus.void].tone },
]

/** As the list of tenant contracts is opened, from the owners' performance card. */
export type OwnerListQuery = Omit<ContractListQuery, 'sourceCode'> & { sourceCode?: 'OWNER_CONTRACT_PERFORMANCE' }

export function openingOwnerCriteria(
  query: Partial<Record<keyof OwnerListQuery, unknown>>,
  today: string,
): OwnerCriteria {
  const sourceCode = query.sourceCode === 'OWNER_CONTRACT_PERFORMANCE' ? 'RENTER_CONTRACT_PERFORMANCE' : undefined
  // Owners don't change rooms, so that the renewal is the third kind of quit here and the fourth there.
  const terminateTypeList = Number(query.terminateTypeList) === 3 ? 4 : query.terminateTypeList
  return openingCriteria({ ...query, sourceCode, terminateTypeList }, today)
}
