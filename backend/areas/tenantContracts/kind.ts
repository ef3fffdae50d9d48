/*
 * Tells the code that handles contracts of several kinds how to reach a tenant contract's table,
 * status, details, predecessor and compared values.
 */
import type { ContractKind } from '../contracts/model'
import { comparedValues, tenantStatus } from './actions'
import type { TenantContract } from './model'

export const tenantKind: ContractKind<TenantContract> = {
  table: store => store.tenantContracts,
  statusOf: tenantStatus,
  detailsOf: contract => contract.details,
  predecessorOf: contract => contract.details.contractPid,
  valuesOf: comparedValues,
}
