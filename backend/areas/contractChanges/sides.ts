import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import type { ContractChange } from '@/areas/ownerContracts/api/changes'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { hasMovedOut } from '@/areas/tenantContracts/rules/detail'
import { billResetRefusal } from '@/areas/tenantContracts/rules/operations'
import { applyOwnerLimits, limitsOf } from '@/areas/tenantContracts/rules/term'
import { formatDate } from '@/core/date'
import type { Mark } from '@/core/marks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { addOwnerBills, checkHomesAreFree } from '../ownerContracts/actions'
import { findOwnerContract } from '../ownerContracts/state'
import type { OwnerContract } from '../ownerContracts/model'
import type { PhoneOf } from '../people/phones'
import { addContractBills, checkRoomIsFree, findContract, residentsOf } from '../tenantContracts/actions'
import { ownerTimeLimit } from '../tenantContracts/calculators'
import type { TenantContract } from '../tenantContracts/model'
import { roomsOf } from '../tenantContracts/view'

export type AnyContract = OwnerContract | TenantContract

type NewTerm = Pick<ContractChange, 'newBeginTime' | 'newEndTime' | 'newPredictBeginTime' | 'newPredictEndTime'>

/** What tells contracts with owners from those with tenants, when they are changed. */
export interface Side<Contract extends AnyContract = AnyContract> {
  kind: PhoneOf & ('owner' | 'tenant')
  /** Of rent and deposit. */
  direction: FeeDirection
  rights: Record<'change' | 'reset', Mark>
  find(context: Context, id: string | undefined): Contract
  houseIdOf(contract: Contract): string
  /** Why its bills can't be made anew, whatever has been paid of them. */
  whyNoBillReset(contract: Contract): string
  /** Refuses a term for which the houses aren't to be had, and lets follow what hangs on the term. */
  takeTerm(store: Store, contract: Contract, change: NewTerm): void
  addBills(store: Store, contract: Contract, plan: ConfirmedPlan, empId: string): void
}

const spanOf = ({ newBeginTime, newEndTime }: NewTerm) => ({ begin: newBeginTime, end: newEndTime })

export const ownerSide: Side<OwnerContract> = {
  kind: 'owner',
  direction: FeeDirection.pay,
  rights: { change: 'mk_contract_owner_bg', reset: 'mk_contract_owner_cz' },
  find: findOwnerContract,
  houseIdOf: () => '',
  whyNoBillReset: ({ mode }) => (mode === OwnerMode.sharedRent ? '轻托管合同不支持重置账单' : ''),
  takeTerm(store, contract, change) {
    if (contract.mode === OwnerMode.sharedRent) fail('轻托管合同不支持变更')
    checkHomesAreFree(store, contract.homeIds, spanOf(change), contract.id)
  },
  addBills: addOwnerBills,
}

export const tenantSide: Side<TenantContract> = {
  kind: 'tenant',
  direction: FeeDirection.receive,
  rights: { change: 'mk_contract_tenant_cz', reset: 'mk_contract_tenant_cz' },
  find: findContract,
  houseIdOf: ({ roomIds }) => roomIds[0] ?? '',
  whyNoBillReset: ({ details, modelType }) => billResetRefusal({ frameworkId: details.frameworkId, modelType }),
  takeTerm(store, contract, change) {
    const span = spanOf(change)
    const term = { beginTime: formatDate(span.begin), endTime: formatDate(span.end) }
    // A term that stood before the owner's changed isn't judged anew.
    for (const room of span.begin === contract.begin && span.end === contract.end ? [] : roomsOf(store, contract)) {
      checkRoomIsFree(store, room.id, span, contract.id)
      const { notice } = applyOwnerLimits(term, limitsOf(ownerTimeLimit(store, room.home.id)))
      if (notice) fail(notice)
    }
    for (const resident of residentsOf(store, contract))
      if (resident.customerId === contract.customerId) Object.assign(resident, span)
    // Whoever was to live there as long as the tenant does so by the new term, too.
    for (const person of contract.signer.togetherList ?? [])
      if (!hasMovedOut(person) && person.endTime === formatDate(contract.end)) person.endTime = term.endTime
    contract.details.predictBeginTime = formatDate(change.newPredictBeginTime ?? span.begin)
    contract.details.predictEndTime = formatDate(change.newPredictEndTime ?? span.end)
  },
  addBills: addContractBills,
}
