import {
  listCheckedInByHouseId,
  listCheckInPersonsByHouse,
  listCheckIns,
  type CheckInEntry,
} from '@/areas/checkIns/api'
import { checkInStates } from '@/areas/checkIns/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { auditOf } from '../approvals/state'
import { findRoom, scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { checkInStatus, residents } from './actions'
import type { CheckIn } from './model'

export function toCheckIn(context: Context, resident: CheckIn): CheckInEntry {
  const { store, me } = context
  const { id, begin, end, ended, contractId, periodMonth } = resident
  const { name, phone, gender } = customerOf(store, resident)
  const contract = store.tenantContracts.get(contractId)
  const lessee = contract && customerOf(store, contract)
  const status = checkInStatus(resident)
  return {
    ...auditOf(store, me, id),
    ...placeOf(store, resident.roomId),
    id,
    name,
    phone: phoneFor(me, 'checkIn', phone),
    gender,
    status,
    statusName: checkInStates[status].text,
    beginTime: begin,
    endTime: end,
    actualEndTime: ended?.how === 'left' ? ended.time : undefined,
    modelType: contract?.modelType,
    contractId,
    renterContract: contract &&
      lessee && {
        id: contract.id,
        name: lessee.name,
        phone: phoneFor(me, 'tenant', lessee.phone),
        beginTime: contract.begin,
        endTime: contract.end,
      },
    periodMonth,
    deduction: 1,
  }
}

export const checkInListHandlers = [
  ...withRight('mk_house_check_in', [
    answer(listCheckIns, (query, context) => {
      const found = scopeOf(context, query).flatMap(id => context.store.checkIns.by('room', id))
      return page(
        newestFirst(found).map(resident => toCheckIn(context, resident)),
        query,
      )
    }),
  ]),
  answer(listCheckedInByHouseId, ({ id }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => ({
      id: resident.id,
      name: customerOf(context.store, resident).name,
    })),
  ),
  answer(listCheckInPersonsByHouse, ({ id }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => {
      const { name, phone } = toCheckIn(context, resident)
      return { id: resident.id, name, phone }
    }),
  ),
]
