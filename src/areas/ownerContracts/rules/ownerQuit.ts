import { parseJsonSafe } from '@/core/text'
import { isFree, type Audited } from '@/areas/approvals/rules/audit'
import { Confirmation, type QuitSync } from '@/areas/tenantContracts/codes'

interface OwnerQuit extends Audited {
  /** JSON text: when the owner may sign. */
  signDecision?: string
  breakIsSyncTenant?: QuitSync
  breakIsSign?: number
}

/** When the owner may sign: once the end of the contract is approved, or whatever the approval says. */
export const QuitSigning = { onceApproved: 1, atOnce: 2 } as const

/** Neither of them where nothing was decided. */
export const quitSigningOf = (signDecision: string | undefined): number =>
  Number(parseJsonSafe<{ type?: unknown }>(signDecision, {}).type)

/** The end of the contract isn't signed yet, and could be now. */
export const canSignQuit = (contract: OwnerQuit): boolean =>
  (quitSigningOf(contract.signDecision) === QuitSigning.atOnce || isFree(contract)) && !contract.breakIsSign

/** The owner was asked to sign the end of the contract and hasn't yet. */
export const awaitsQuitSignature = (contract: OwnerQuit): boolean =>
  contract.breakIsSyncTenant === Confirmation.awaited && canSignQuit(contract)
