import { parseJsonSafe } from '@/core/text'
import { isFree, type Audited } from './menus/menu'

interface OwnerQuit extends Audited {
  /** JSON text: with type 2 the owner may sign whatever the approval says. */
  signDecision?: string
  breakIsSyncTenant?: number
  breakIsSign?: number
}

/** The owner was asked to sign the end of the contract and hasn't yet. */
export function awaitsQuitSignature(contract: OwnerQuit): boolean {
  const { type } = parseJsonSafe<{ type?: number }>(contract.signDecision, { type: 1 })
  return (type === 2 || isFree(contract)) && contract.breakIsSyncTenant === 1 && contract.breakIsSign === 0
}
