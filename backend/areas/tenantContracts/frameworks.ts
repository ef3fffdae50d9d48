import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import type { TenantContract } from './model'

/** The framework contract that a contract stands under. */
export const frameworkOf = (store: Store, contractId: string | undefined): TenantContract | undefined =>
  store.tenantContracts.get(store.tenantContracts.get(contractId)?.details.frameworkId)

/** A contract's bill that the company of its framework contract pays. */
export function isFrameworksBill(store: Store, bill: Bill | undefined): boolean {
  const companyId = frameworkOf(store, bill?.sourceId)?.customerId
  return (
    !!companyId && bill?.customerId === companyId && companyId !== store.tenantContracts.get(bill.sourceId)?.customerId
  )
}
