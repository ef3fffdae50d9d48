import type { Sent } from '@/core/endpoint'
import type { OwnerRecord, OwnerView } from '../api/record'

// Replies name the other fees otherwise than requests.
const withFees = (contract: OwnerRecord): OwnerRecord => ({
  ...contract,
  otherExpenses: contract.otherExpenseDTOList ?? contract.otherExpenses,
})

/** A contract's view as the gateway sends it. */
export const readOwnerView = (sent: Sent<OwnerView>): Sent<OwnerView> => ({
  ...sent,
  ownerContractViewDTO: sent.ownerContractViewDTO && withFees(sent.ownerContractViewDTO),
  ownerContractViewDTOList: sent.ownerContractViewDTOList?.map(withFees),
})
