import { relateHouse } from '@/areas/houses/api/links'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord } from '../../context'
import { moveBills } from '../bills/bills'
import { findRoom, isPublicPlace } from '../houses/rooms'

export const ownerLinkHandlers = [
  answer(relateHouse.ownerContract, ({ id, houseId }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_owner_glfy')
    const contract = ownRecord(context, store.ownerContracts.get(id), '合同不存在')
    if (contract.homeId || contract.ended) fail('合同已关联房源或已失效')
    const { home } = findRoom(context, houseId)
    if (isPublicPlace(home)) fail('公区不可关联业主合同')
    const others = store.ownerContracts.by('home', home.id)
    if (others.some(({ ended, begin, end }) => !ended && begin <= contract.end && contract.begin <= end))
      fail('所选房源在该时段已有业主合同')
    store.ownerContracts.change(contract, { homeId: home.id })
    moveBills(store, id, [home.id])
  }),
]
