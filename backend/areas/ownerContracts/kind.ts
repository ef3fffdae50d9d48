import type { ContractKind } from '../contracts/model'
import { diffValues } from '../contracts/values'
import { ownerStatus } from './actions'
import type { OwnerContract } from './model'

export const ownerKind: ContractKind<OwnerContract> = {
  table: store => store.ownerContracts,
  statusOf: ownerStatus,
  detailsOf: () => ({}),
  predecessorOf: () => undefined,
  valuesOf: (store, contract) => diffValues(store, contract, {}, {}),
}
