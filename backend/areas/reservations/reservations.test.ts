// @vitest-environment node
import { expect, it } from 'vitest'
import type { BookTerms } from '@/areas/reservations/api'
import { addDays } from '../../clock'
import { collectBill } from '../bills/bills'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'
import { book } from './actions'

// Follows one reservation from unpaid through paid to used, and checks after each signing or
// booking whether the house still shows it.
it('turns a paid reservation into a contract, once', async () => {
  const { store, ask, terms, view } = await startLetting()
  const { customerId, signEmpId, begin } = terms
  const reservation = book(store, { tenantId, roomId: 'h1', customerId, signEmpId, money: 50_000, signDate: begin })
  // Asks the list anew on each call and takes its first row, so h1 must have no other reservation
  // before this one.
  const status = async () =>
    (await ask<{ bookStatus: number }[]>('/app2b/house/house_book_list', { houseId: 'h1', housePid: '' }))[0]!
      .bookStatus
  expect([await status(), (await view('h1')).isHasBook]).toEqual([1, 1])
  // The deposit bill has the reservation's id as its source, which is how it is found here.
  collectBill(store, { billId: store.bills.by('source', reservation.id)[0]!.id, empId })
  expect(await status()).toBe(2)
  signTenantContract(store, { ...terms, roomIds: ['h1'], reservationId: reservation.id })
  expect([await status(), (await view('h1')).isHasBook]).toEqual([3, 0])
  // Another room is used on purpose: h1 is let by now, and the refusal has to come from the used
  // reservation, not from the room.
  expect(() => signTenantContract(store, { ...terms, roomIds: ['h5c'], reservationId: reservation.id })).toThrow(
    '预定已使用或已失效',
  )
})

it('keeps a room that is locked for some days only for other days', async () => {
  const { store, terms, view } = await startLetting()
  const { customerId, signEmpId, begin } = terms
  // Removes each booking that succeeds, so the next attempt meets only the lock. The returned
  // object stays readable afterwards.
  const reserve = (signDate: number, stay: BookTerms) => {
    const reservation = book(store, {
      ...{ tenantId, roomId: 'h1', customerId, signEmpId, money: 0, signDate, terms: stay },
    })
    store.reservations.remove(reservation)
    return reservation
  }
  const refusal = '房源处于锁房状态，不可添加预定'
  const room = store.houses.rooms.get('h1')!
  const lock = { reasonId: '', comment: '', empId }
  // Locked from day 20 to day 30, counted from `begin`.
  room.lock = { ...lock, begin: addDays(begin, 20), end: addDays(begin, 30) }
  expect((await view('h1')).lockedType).toBe(2)
  // A stay without a length has no known end, so it is expected to collide with the later lock;
  // one month from `begin` runs into day 20 as well.
  expect(() => reserve(begin, {})).toThrow(refusal)
  expect(() => reserve(begin, { rentMonth: 1 })).toThrow(refusal)
  // Nineteen days end before the lock begins, and day 31 is the first one after it.
  expect(reserve(begin, { rentDay: 19 }).roomId).toBe('h1')
  expect(reserve(addDays(begin, 31), { rentYear: 1 }).roomId).toBe('h1')
  // Without `begin` and `end` the lock has no limits, so the day that was free above is refused
  // now.
  room.lock = lock
  expect((await view('h1')).lockedType).toBe(1)
  expect(() => reserve(addDays(begin, 31), { rentYear: 1 })).toThrow(refusal)
})
