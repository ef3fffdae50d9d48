import type { RentStage } from '@/areas/billPlan/api'
import { onlySet } from '@/areas/billPlan/rules/scattered'
import { stagesAt } from '@/areas/billPlan/rules/stages'
import type { Sent } from '@/core/endpoint'
import { toFen } from '@/core/money'
import type { OwnerRecord, OwnerView } from '../api/record'

// Replies name the other fees otherwise than requests.
const withTerms = (contract: OwnerRecord): OwnerRecord => ({
  ...contract,
  scatteredInfoBefore: onlySet(contract.scatteredInfoBefore),
  scatteredInfoAfter: onlySet(contract.scatteredInfoAfter),
  otherExpenses: contract.otherExpenseDTOList ?? contract.otherExpenses,
  stagedList: stagesAt(contract.price, contract.stagedList),
})

/** A contract's view as the gateway sends it. */
export const readOwnerView = (sent: Sent<OwnerView>): Sent<OwnerView> => ({
  ...sent,
  ownerContractViewDTO: sent.ownerContractViewDTO && withTerms(sent.ownerContractViewDTO),
  ownerContractViewDTOList: sent.ownerContractViewDTOList?.map(withTerms),
})

/** Stages that the gateway proposes; their amounts come in yuan. */
export const readStages = (sent: Sent<RentStage[]>): Sent<RentStage[]> =>
  (sent as RentStage[]).map(stage => ({
    ...stage,
    price: toFen(stage.price),
    exemptMoney: toFen(stage.exemptMoney),
  }))
