import { onlySet } from '@/areas/billPlan/rules/scattered'
import type { Sent } from '@/core/endpoint'
import type { OwnerRecord, OwnerView } from '../api/record'

// Replies name the other fees otherwise than requests.
const withTerms = (contract: OwnerRecord): OwnerRecord => ({
  ...contract,
  scatteredInfoBefore: onlySet(contract.scatteredInfoBefore),
  scatteredInfoAfter: onlySet(contract.scatteredInfoAfter),
  otherExpenses: contract.otherExpenseDTOList ?? contract.otherExpenses,
})

/** A contract's view as the gateway sends it. */
export const readOwnerView = (sent: Sent<OwnerView>): Sent<OwnerView> => ({
  ...sent,
  ownerContractViewDTO: sent.ownerContractViewDTO && withTerms(sent.ownerContractViewDTO),
  ownerContractViewDTOList: sent.ownerContractViewDTOList?.map(withTerms),
})
