import { change, post, type ById } from '@/core/endpoint'
import type { RuleSettings } from '../rules/autoRules'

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
/** Here the settings travel as they are. */
export interface DecisionSave extends Omit<ContractDecision, 'value'> {
  uuid: number
  name: string
  tips?: string
  subText?: string
  isEdit: 0 | 1
  value: RuleSettings
}

export const saveContractDecision = change<DecisionSave & { contractId: string }>(
  '/app2b/renter_contract/save_decision',
  { always: { chooseType: 5 } },
)
