// Whom the doors of a house are opened for.
import { getHouseCurrentRenter, listOrderHandlers, sakuraPreAdd } from '@/areas/locks/api/authorizations'
import { OccupantType } from '@/areas/locks/codes'
import type { Occupant } from '@/areas/locks/rules/grant'
import { OrderStatus } from '@/areas/workOrders/codes'
import { startOfDay } from '@/core/date'
import { withRight } from '../../checks'
import { lastMinuteOf } from '../../clock'
import { answer } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import { findRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { contactOf, customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import { authsOf, findLock } from './state'

const GRANT = ['mk_smartDevices_doorLoc_sqmm', 'mk_smartDevices_entranceGuard_mjsq'] as const

/** Those who have checked in, and the tenant where they haven't. */
export function occupantsOf(store: Store, roomId: string): Occupant[] {
  const contract = currentContract(store, roomId)
  const checkIns = residents(store, roomId)
  const isCheckedIn = checkIns.some(({ customerId }) => customerId === contract?.customerId)
  return [...checkIns, ...(contract && !isCheckedIn ? [contract] : [])].map(stay => {
    const { name, phone } = contactOf(customerOf(store, stay))
    return {
      type: stay === contract ? OccupantType.contract : OccupantType.checkIn,
      personName: name,
      personPhone: phone,
      startTime: stay.begin,
      endTime: lastMinuteOf(stay.end),
      bizId: stay === contract ? undefined : stay.id,
    }
  })
}

export const openOrdersIn = (store: Store, roomId: string) =>
  store.workOrders.by('room', roomId).filter(({ status }) => status !== OrderStatus.done && status !== OrderStatus.void)

export const peopleHandlers = withRight(GRANT, [
  answer(getHouseCurrentRenter, ({ id }, context) => {
    const [renter] = occupantsOf(context.store, findRoom(context, id).id)
    return (
      renter && {
        houseCheckInName: renter.personName,
        houseCheckInPhone: renter.personPhone,
        houseCheckInId: renter.bizId,
        contractBeginTime: renter.startTime,
        contractEndTime: startOfDay(renter.endTime),
      }
    )
  }),
  answer(sakuraPreAdd, ({ doorLockId, personPhone }, context) => {
    const lock = findLock(context, doorLockId, GRANT)
    const stay = occupantsOf(context.store, lock.roomId).find(one => one.bizId && one.personPhone === personPhone)
    const frozen = authsOf(context.store, lock).filter(auth => auth.isFrozen && auth.personPhone === personPhone)
    return { isCheckIn: flag(stay), frozenAuthNum: frozen.length, startTime: stay?.startTime, endTime: stay?.endTime }
  }),
  ...Object.entries(listOrderHandlers).map(([kind, endpoint]) =>
    answer(endpoint, ({ id }, context) => {
      const orders = openOrdersIn(context.store, findRoom(context, id).id).filter(order => order.kind === kind)
      return [...new Set(orders.flatMap(order => order.dispatch?.handler ?? []))].map(empId => {
        const { name, phone } = staffOf(context.store, empId)
        return { handlerName: name, handlerPhone: phone }
      })
    }),
  ),
])
