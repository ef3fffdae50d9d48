import type { HolderKind } from '@/areas/handover/screens'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { takesPart } from '../approvals/state'

export const rights: Record<HolderKind, Mark> = {
  checkIn: 'mk_house_check_in',
  tenantContract: 'mk_contract_renter',
  ownerContract: 'mk_contract_owner',
}

/** Who may look at a check-in's handover may not always change it. */
export const changeRights: Record<HolderKind, Mark> = { ...rights, checkIn: 'mk_house_chec_in_blrz' }

/** The check-in or contract that a handover belongs to. */
interface Holder {
  tenantId: string
  customerId: string
  roomIds: string[]
}

function holderOf(store: Store, kind: HolderKind, id: string): Holder | undefined {
  if (kind === 'tenantContract') return store.tenantContracts.get(id)
  if (kind === 'checkIn') {
    const stay = store.checkIns.get(id)
    return stay && { ...stay, roomIds: [stay.roomId] }
  }
  const contract = store.ownerContracts.get(id)
  return contract && { ...contract, roomIds: contract.homeIds }
}

/** Only to look at it, a part in its approval does in place of the right. */
export function findHolder(context: Context, kind: HolderKind, id: string, isView = false): Holder {
  if (!isView || !takesPart(context, id)) requireRight(context, rights[kind])
  return ownRecord(context, holderOf(context.store, kind, id), kind === 'checkIn' ? '入住记录不存在' : '合同不存在')
}
