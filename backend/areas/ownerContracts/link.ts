/*
 * Ties a house to an owner contract that has none yet, then moves the contract's bills to the
 * homes found.
 */
import { relateHouse } from '@/areas/houses/api/links'
import { requireRight } from '../../checks'
import { answer, fail } from '../../context'
import { moveBills } from '../bills/bills'
import { checkHomesAreFree } from './actions'
import { findOwnerContract } from './state'
import { coveredHomes } from './places'

export const ownerLinkHandlers = [
  answer(relateHouse.ownerContract, ({ id, houseId }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_owner_glfy')
    const contract = findOwnerContract(context, id)
    if (contract.homeIds.length || contract.ended) fail('合同已关联房源或已失效')
    // The requested houseId overrides any in the details. The check that follows precedes both
    // writes, so a refusal leaves contract and bills untouched.
    const homeIds = coveredHomes(context, { ...contract.details, houseId })
    checkHomesAreFree(store, homeIds, contract)
    store.ownerContracts.change(contract, { homeIds })
    moveBills(store, id, homeIds)
  }),
]
