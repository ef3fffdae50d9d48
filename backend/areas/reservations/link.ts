import { relateHouse } from '@/areas/houses/api/links'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord } from '../../context'
import { findRoom } from '../houses/rooms'
import { moveReservation } from './actions'

export const reservationLinkHandlers = [
  answer(relateHouse.reservation, ({ id, houseId }, context) => {
    requireRight(context, 'mk_contract_reserve_glfy')
    const reservation = ownRecord(context, context.store.reservations.get(id), '预定不存在')
    if (reservation.roomId) fail('预定已关联房源')
    moveReservation(context.store, reservation, findRoom(context, houseId).id)
  }),
]
