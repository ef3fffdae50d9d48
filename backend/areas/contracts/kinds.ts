/*
 * Maps each party to its kind of contract, so that shared code can work on either without telling
 * them apart, and guards access to a single contract.
 */
import type { Party } from '@/areas/contracts/codes'
import { parties } from '@/areas/contracts/rules/parties'
import { requireRight } from '../../checks'
import { ownRecord, type Context } from '../../context'
import { takesPart } from '../approvals/state'
import { ownerKind } from '../ownerContracts/kind'
import { tenantKind } from '../tenantContracts/kind'
import type { AnyContract, ContractKind } from './model'

export const kinds: Record<Party, ContractKind> = { tenant: tenantKind, owner: ownerKind }
export const bothParties = Object.keys(kinds) as Party[]

/**
 * An id that neither table knows yields 'tenant' too, so the lookup that follows has to refuse it.
 */
export const partyOfContract = ({ store }: Context, id: string): Party =>
  kinds.owner.table(store).get(id) ? 'owner' : 'tenant'

/** A contract of the company that the person may look at. */
export function contractToSee(context: Context, party: Party, id: string | undefined): AnyContract {
  const contract = ownRecord(context, kinds[party].table(context.store).get(id), '合同不存在')
  // Whoever takes part in the contract's approval may see it without the right.
  if (!takesPart(context, contract.id)) requireRight(context, parties[party].rights.see)
  return contract
}
