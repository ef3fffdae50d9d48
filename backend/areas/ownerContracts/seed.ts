import { PayPattern } from '@/areas/billPlan/codes'
import { dateParts } from '@/core/date'
import { addDays, addMonths, at, today } from '../../clock'
import { payBills } from '../bills/seed'
import type { Room } from '../houses/model'
import type { Stage } from '../houses/seed/stage'
import { endOwnerContract, signOwnerContract } from './actions'

/** The company takes over the house of these rooms, and may have given it back since. */
export function signOwner(
  { store, chance, people, accountantId, room: { home } }: Stage,
  rooms: Room[],
  owner?: 'ended' | 'none',
  since?: number,
): void {
  if (owner === 'none') return
  // The former tenants of vacant rooms moved in up to 410 days ago.
  const begin = since ?? addDays(today(store), -Math.max(chance.between(380, 880), 412))
  const price = Math.round(rooms.reduce((sum, room) => sum + room.price, 0) * 0.0075) * 100
  const contract = signOwnerContract(at(store, begin), {
    tenantId: home.tenantId,
    homeIds: [home.id],
    customerId: people.person().id,
    begin,
    end: addDays(addMonths(begin, 60), -1),
    price,
    deposit: price,
    depositMonth: 1,
    periodMonth: 3,
    signEmpId: home.maintainerId,
    details: { payPattern: PayPattern.dayOfMonth, payPatternValue: dateParts(begin).day },
  })
  payBills(store, contract.id, accountantId)
  if (owner === 'ended') endOwnerContract(store, contract, 'quit', '业主自住')
}
