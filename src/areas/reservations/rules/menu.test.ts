/*
 * Pins down which operations a reservation offers in a range of states, in the menu and in the bar
 * of its detail. A table of bookings goes through `getBookingPermissions`, and the outcome is
 * compared as one string of types, so a missing, extra or misplaced operation fails. The tests
 * after it cover the signature's two labels and the rules by which `reservationOperations` departs
 * from the menu.
 */
import { expect, test } from 'vitest'
import { getBookingPermissions, reservationOperations, type BookingState } from './menu'
import { allMarks, typesOf } from '@/core/menu.fixtures'

/**
 * Signed and tied to a house, so `signature` and `associated` stay out unless a row sets `isSign`
 * to 0 or does without this base.
 */
const booked = { houseId: 'h', isSign: 1 }
test.each<[string, BookingState, ReadonlySet<string>, string]>([
  [
    'unpaid',
    { ...booked, bookStatus: 1, isSign: 0 },
    allMarks,
    'signature tenantCollection collection edit collectionCode invalid billInfo',
  ],
  [
    'only the cashier’s mark',
    { ...booked, bookStatus: 1 },
    new Set(['mk_finance_bill_sk']),
    'collection collectionCode billInfo',
  ],
  [
    'ready',
    { ...booked, bookStatus: 2, auditStatus: 9 },
    allMarks,
    'checkIn signing edit changeHouse retreat invalid billInfo',
  ],
  [
    'under approval',
    { bookStatus: 2, auditStatus: 1, isSign: 0, auditInstanceId: 'a', auditRelationType: 5 },
    allMarks,
    'signature associated passedOk turnDown undo urge billInfo',
  ],
  ['rejected', { ...booked, bookStatus: 2, auditStatus: 5 }, allMarks, 'edit retreat invalid billInfo'],
  [
    'rejected together with its payment',
    { ...booked, bookStatus: 1, auditStatus: 5, auditRelationType: 1 },
    allMarks,
    'resubmit tenantCollection collection edit collectionCode invalid billInfo',
  ],
  ['withdrawn', { ...booked, bookStatus: 2, auditStatus: 6, isSign: 0 }, allMarks, 'edit retreat invalid billInfo'],
  [
    'link sent',
    { ...booked, bookStatus: 2, auditStatus: 0, isSign: 0, isSendEcontract: 1, isCancelSign: 0 },
    allMarks,
    'signature checkIn signing edit changeHouse retreat invalid cancel billInfo',
  ],
  ['quit', { ...booked, bookStatus: 4 }, allMarks, 'edit reduction invalid billInfo'],
  ['invalid', { ...booked, bookStatus: 6 }, allMarks, 'delete billInfo'],
])('%s', (_, booking, marks, expected) => {
  expect(typesOf(getBookingPermissions(booking, marks))).toBe(expected)
})

test('reminds of a signature only where the link is out', () => {
  const sent = { houseId: 'h', isSign: 0, isSendEcontract: 1, isCancelSign: 0 }
  // The signature comes first here: its sort is 1, and with a `houseId` set, `associated`, which
  // shares that sort, isn't offered.
  const name = (booking: BookingState) => getBookingPermissions(booking, allMarks)[0]?.name
  expect([
    name({ ...sent, bookStatus: 1 }),
    name({ ...sent, bookStatus: 3 }),
    name({ ...sent, bookStatus: 1, isCancelSign: 1 }),
  ]).toEqual(['提醒签字', '邀请签字', '邀请签字'])
})

test('lets nothing but the signature and the decision be seen to while a deposit is under approval', () => {
  // There is no `houseId`, yet `associated` must stay out: the bar wants an awaited reservation to
  // be free of approval first.
  const booking = { bookStatus: 2, auditStatus: 1, isSign: 0, auditInstanceId: 'a', auditRelationType: 2 }
  expect(typesOf(reservationOperations(booking, allMarks))).toBe('passedOk turnDown signature')
})

test('leaves a reservation that awaits confirmation to those who approve it', () => {
  const booking = { bookStatus: 7, isSign: 0, auditInstanceId: 'a', auditRelationType: 2 }
  // With audit status 9 no decision is left, and status 7 meets no other condition of the bar,
  // which comes out empty.
  const offered = [1, 9].map(auditStatus => typesOf(reservationOperations({ ...booking, auditStatus }, allMarks)))
  expect(offered).toEqual(['passedOk turnDown', ''])
})
