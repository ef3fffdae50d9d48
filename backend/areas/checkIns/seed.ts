/*
 * Puts a sample lodger without a contract into a room, checked in and billed through the store as
 * of the first day, so that the bills arise as they would have then.
 */
import { dateParts } from '@/core/date'
import { addDays, at, today } from '../../clock'
import type { Stories } from '../houses/seed/stage'
import { checkIn } from './actions'
import { billStay } from './billing'

export const checkInStories = {
  lodger: ({ store, people, room, signEmpId }) => {
    // With its end 59 days after this, the stay has 44 days left.
    const begin = addDays(today(store), -15)
    const then = at(store, begin)
    const stay = checkIn(then, {
      tenantId: room.home.tenantId,
      roomId: room.id,
      customerId: people.person().id,
      begin,
      end: addDays(begin, 59),
      price: room.price,
      settlementDay: dateParts(begin).day,
      settlementMonth: 1,
      prePayDays: 0,
      signEmpId,
    })
    billStay(then, stay, signEmpId)
  },
} satisfies Stories
