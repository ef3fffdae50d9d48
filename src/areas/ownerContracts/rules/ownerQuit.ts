import { parseJsonSafe } from '@/core/text'
import { isFree, type Audited } from '@/areas/approvals/rules/audit'
import { Confirmation, type QuitSync } from '@/areas/tenantContracts/codes'

interface OwnerQuit extends Audited {
  /** JSON text: when the owner may sign. */
  signDecision?: string
  breakIsSyncTenant?: QuitSync
  breakIsSign?: number
}

/** The owner may sign whatever the approval says. */
const DESPITE_APPROVAL = 2

/** The end of the contract isn't signed yet, and could be now. */
export function canSignQuit(contract: OwnerQuit): boolean {
  const { type } = parseJsonSafe<{ type?: number }>(contract.signDecision, {})
  return (type === DESPITE_APPROVAL || isFree(contract)) && !contract.breakIsSign
}

/** The owner was asked to sign the end of the contract and hasn't yet. */
export const awaitsQuitSignature = (contract: OwnerQuit): boolean =>
  contract.breakIsSyncTenant === Confirmation.awaited && canSignQuit(contract)
