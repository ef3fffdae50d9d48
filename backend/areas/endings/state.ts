// How endings stand. Nothing here changes anything.
import type { HolderKind } from '@/areas/handover/screens'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import { stateOf, validFlows } from '../bills/state'
import type { Ending, Leaver } from './model'
import { confirmationPaths } from '@/areas/endings/codes'

export function leaverOf(store: Store, kind: HolderKind, id: string): Leaver {
  if (kind === 'tenantContract') return { ...store.tenantContracts.get(id)!, kind }
  if (kind === 'checkIn') {
    const stay = store.checkIns.get(id)!
    return { ...stay, kind, roomIds: [stay.roomId] }
  }
  const contract = store.ownerContracts.get(id)!
  return { ...contract, kind, roomIds: contract.homeIds }
}

export const billsOfEnding = (store: Store, id: string): Bill[] =>
  store.endings.get(id)?.billIds.flatMap(billId => store.bills.get(billId) ?? []) ?? []

/** Money has come or gone for the settlement, or is on its way: the quit can be neither changed nor taken back. */
export const hasSettledMoney = (store: Store, id: string): boolean =>
  billsOfEnding(store, id).some(bill => validFlows(store, bill).length || stateOf(store, bill).isUnderWay)

/** Undefined while nothing waits to be confirmed. */
export function quitLink(store: Store, ending: Ending | undefined): string | undefined {
  if (!ending?.confirmation || ending.confirmation.confirmedAt) return undefined
  const at = `${confirmationPaths[ending.kind]}?q=${ending.confirmation.key}`
  return `${store.origin}/gateway/isc/outside/site?at=${encodeURIComponent(at)}`
}
