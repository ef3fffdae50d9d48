/*
 * Adapts owner contracts to the generic contract kind, which reaches their table, status, details,
 * predecessor and comparable values through these functions.
 */
import { FreePosition } from '@/areas/billPlan/codes'
import type { ContractKind } from '../contracts/model'
import { diffValues } from '../contracts/values'
import { ownerStatus } from './state'
import type { OwnerContract } from './model'

export const ownerKind: ContractKind<OwnerContract> = {
  table: store => store.ownerContracts,
  statusOf: ownerStatus,
  detailsOf: ({ details }) => details,
  predecessorOf: ({ details }) => details.contractPid,
  valuesOf(store, contract) {
    const { freeYear, freeMonth, freeDays, freePeriodPosition, ...details } = contract.details
    const side = freePeriodPosition === FreePosition.inside ? 'inFreePeriod' : 'outFreePeriod'
    // With freeMonth 1 and position inside, the result is inFreePeriod holding that month; when
    // year, month and days are all zero or absent, there is no rent-free entry.
    const rentFreePeriod = freeYear || freeMonth || freeDays ? { [side]: { freeYear, freeMonth, freeDays } } : undefined
    return { ...diffValues(store, contract, details, contract.signer), rentFreePeriod }
  },
}
