import { parseJsonSafe } from '@/core/text'
import { isFree, type Audited } from '@/areas/approvals/rules/audit'

interface OwnerQuit extends Audited {
  /** JSON text: with type 2 the owner may sign whatever the approval says. */
  signDecision?: string
  breakIsSyncTenant?: number
  breakIsSign?: number
}

/** The end of the contract isn't signed yet, and could be now. */
export function canSignQuit(contract: OwnerQuit): boolean {
  const { type } = parseJsonSafe<{ type?: number }>(contract.signDecision, {})
  return (type === 2 || isFree(contract)) && contract.breakIsSign === 0
}

/** The owner was asked to sign the end of the contract and hasn't yet. */
export const awaitsQuitSignature = (contract: OwnerQuit): boolean =>
  contract.breakIsSyncTenant === 1 && canSignQuit(contract)
