// A contract has one rent: the present one and those that were agreed for later change together, and here alone.
import type { RentStage } from '@/areas/billPlan/api'
import { rentsFromNow } from '@/areas/billPlan/rules/stages'
import { monthsHaveThirtyDays } from '@/areas/ownerContracts/rules/decisions'
import { formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { withCheckedWaivers } from '../billPlan/periods'
import type { OwnerContract } from '../ownerContracts/model'
import type { TenantContract } from '../tenantContracts/model'

type Contract = OwnerContract | TenantContract

export const stagesOf = ({ details }: Contract): RentStage[] =>
  'stagedList' in details ? details.stagedList : details.customizeInfoList

export const keepStages = ({ details }: Contract, stages: RentStage[]): void =>
  void Object.assign(details, 'stagedList' in details ? { stagedList: stages } : { customizeInfoList: stages })

export const hasThirtyDayMonths = (store: Store, { details }: Contract): boolean =>
  'stagedList' in details && decided(store, monthsHaveThirtyDays, details.deptId)

/** `rents`: what each stage costs from now on. */
export function changeRent(
  store: Store,
  contract: Contract,
  price: Fen,
  rents = rentsFromNow(stagesOf(contract), contract.price, price, formatDate(store.now())),
): void {
  const stages = stagesOf(contract).map((stage, index) => ({ ...stage, price: rents[index]! }))
  keepStages(contract, withCheckedWaivers(stages, hasThirtyDayMonths(store, contract)))
  contract.price = price
}

/** Rooms join a contract that goes on. `laterRents`: what they add to each stage, where that isn't the same. */
export const addRent = (store: Store, contract: Contract, price: Fen, laterRents: readonly Fen[] = []): void =>
  changeRent(
    store,
    contract,
    contract.price + price,
    stagesOf(contract).map((stage, index) => stage.price + (laterRents[index] ?? price)),
  )

/** Rooms that pay so much of the present rent leave with their share of each later one. Tells what that was. */
export function takeRent(store: Store, contract: Contract, price: Fen): Fen[] {
  const rest = contract.price - price
  const [share, rents] = [rest / (contract.price || 1), stagesOf(contract).map(stage => stage.price)]
  const laterRents = rents.map(rent => Math.round(rent * share))
  changeRent(store, contract, rest, laterRents)
  return rents.map((rent, index) => rent - laterRents[index]!)
}
