import { change, post, type ById } from '@/core/endpoint'

/** What the back end does by itself under one contract. */
export interface ContractDecision {
  mark: string
  onOff: number
  /** 1: by settings of this contract's own; 0: by the company's. */
  operationConfig: number
  /** Its settings as JSON text; amounts are fen. */
  value: string
}

export const listContractDecisions = post<ById, ContractDecision[]>('/app2b/renter_contract/list_decisions')
export const saveContractDecision = change<ContractDecision & { contractId: string }>(
  '/app2b/renter_contract/save_decision',
)
