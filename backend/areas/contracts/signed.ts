import type { Store } from '../../store'
import { notify } from '../messages/messages'
import type { OwnerContract } from '../ownerContracts/model'
import { customerOf } from '../people/customers'
import type { TenantContract } from '../tenantContracts/model'

const messages = {
  tenantContract: { subType: 31, name: '租客合同' },
  ownerContract: { subType: 33, name: '业主合同' },
}

/** The other party has signed; whoever made the contract is told. */
export function markSigned(store: Store, kind: keyof typeof messages, contract: TenantContract | OwnerContract): void {
  const { subType, name } = messages[kind]
  contract.isSigned = true
  notify(store, [contract.signEmpId], {
    type: 'contract',
    subType,
    title: '合同已签署',
    content: `${customerOf(store, contract).name}已签署${name}`,
    about: { id: contract.id },
  })
}
