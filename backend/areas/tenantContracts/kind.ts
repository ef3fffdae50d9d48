import type { ContractKind } from '../contracts/model'
import { diffValues } from '../contracts/values'
import { tenantStatus } from './actions'
import type { TenantContract } from './model'

export const tenantKind: ContractKind<TenantContract> = {
  table: store => store.tenantContracts,
  statusOf: tenantStatus,
  detailsOf: contract => contract.details,
  predecessorOf: contract => contract.details.contractPid,
  valuesOf: (store, contract) => diffValues(store, contract, contract.details, contract.signer),
}
