/*
 * Answers the request that links a tenant contract to a room; the right is checked before either
 * of the two is looked up.
 */
import { relateHouse } from '@/areas/houses/api/links'
import { requireRight } from '../../checks'
import { answer } from '../../context'
import { findRoom } from '../houses/rooms'
import { findContract, linkTenantContract } from './actions'

export const tenantLinkHandlers = [
  answer(relateHouse.tenantContract, ({ id, houseId }, context) => {
    requireRight(context, 'mk_contract_tenant_glfy')
    linkTenantContract(context.store, findContract(context, id), findRoom(context, houseId).id)
  }),
]
