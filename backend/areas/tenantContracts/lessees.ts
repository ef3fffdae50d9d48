// The lessee bears a share of what others cost: a contract's tenant for its occupants, a framework contract's company for
// the contracts under it. It is billed on the stay or contract itself, with the lessee as the bill's customer.
import { bearsDeviceFees } from '@/areas/tenantContracts/rules/framework'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import type { TenantContract } from './model'

/** The framework contract that a contract stands under. */
export const frameworkOf = (store: Store, contractId: string | undefined): TenantContract | undefined =>
  store.tenantContracts.get(store.tenantContracts.get(contractId)?.details.frameworkId)

/** The contract above a stay or a contract. */
export const lesseeOf = (store: Store, id: string): TenantContract | undefined =>
  store.tenantContracts.get(store.checkIns.get(id)?.contractId) ?? frameworkOf(store, id)

/** A bill of a stay or a contract that its lessee pays. */
export function isLesseesBill(store: Store, bill: Bill | undefined): boolean {
  if (!bill) return false
  const own = store.checkIns.get(bill.sourceId) ?? store.tenantContracts.get(bill.sourceId)
  return !!own && bill.customerId !== own.customerId && bill.customerId === lesseeOf(store, bill.sourceId)?.customerId
}

/** The lessee of a stay or a contract, where it is they who pay for the meters. */
export function meterLesseeOf(store: Store, id: string): TenantContract | undefined {
  const lessee = lesseeOf(store, id)
  return lessee && bearsDeviceFees(lessee.details) ? lessee : undefined
}
