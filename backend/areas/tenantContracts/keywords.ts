import type { Store } from '../../store'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { customerOf } from '../people/customers'

interface Contract {
  number: string
  customerId: string
  details: { lableList: string[] }
}

/** Whether a contract, with a tenant or an owner, is found by a keyword: by its houses, customer, number or labels. */
export function isContractMentioned(
  store: Store,
  contract: Contract,
  place: { address: string; rooms: Room[] },
  { fuzzyKeyword = '', fuzzyQueryType = 0 }: { fuzzyKeyword?: string; fuzzyQueryType?: number },
): boolean {
  const keyword = fuzzyKeyword.trim()
  if (!keyword) return true
  const { name, phone, managerName, managerPhone } = customerOf(store, contract)
  const has = (...texts: string[]) => texts.some(text => text.includes(keyword))
  const kinds = [
    has(place.address) || place.rooms.some(room => mentions(store, room, keyword, 0)),
    has(name, phone, managerName, managerPhone),
    has(contract.number),
    has(...contract.details.lableList),
  ]
  return kinds[Number(fuzzyQueryType) - 1] ?? kinds.some(Boolean)
}
