// @vitest-environment node
import { expect, it } from 'vitest'
import { RoomStatus } from '@/areas/houses/codes'
import { daysBetween } from '@/core/date'
import { DAY } from '../../../clock'
import { createStore } from '../../../store'
import { startLetting } from '../../tenantContracts/testSetup'
import { isLettable } from '../rooms'
import { statusOf, vacantDays } from '../state'

// Guards the seed against draws that depend on the date: if one did, all later ids or prices could
// shift.
it('has the same rooms on whatever day it starts', () => {
  // Each call builds a new store whose clock runs the given number of days ahead. Dates are left
  // out of the comparison because they are meant to move with the clock.
  const roomsIn = (days: number) =>
    createStore({ now: () => Date.now() + days * DAY })
      .houses.rooms.all()
      .map(({ id, price }) => `${id} ${price}`)
  const today = roomsIn(0)
  // The arrays are compared in order, so a room added at another position fails as well.
  for (const days of [4, 64]) expect(roomsIn(days)).toEqual(today)
})

it('tells no story that contradicts itself', async () => {
  const { store, view } = await startLetting()
  for (const room of store.houses.rooms.all().filter(isLettable)) {
    // Holds in one direction only: a room may be let for short terms without carrying the tag. The
    // room's id is passed along so that a failure names it.
    if (room.tags.includes('可短租')) expect(room.isShortRent, room.id).toBe(true)
    const [owner] = store.ownerContracts.by('home', room.home.id)
    // Rooms whose home has no owner contract have no starting date to measure against.
    if (!owner) continue
    // A room can't have stood empty for longer than the company has held it.
    expect(vacantDays(store, room), room.id).toBeLessThanOrEqual(daysBetween(owner.begin, store.now()))
    // Nor can a tenant's contract begin before the owner's; one on the same day is allowed.
    const earlier = store.tenantContracts.by('room', room.id).filter(({ begin }) => begin < owner.begin)
    expect(earlier, room.id).toEqual([])
  }
  const setByHand = store.houses.rooms.get('h14d')!
  expect(statusOf(store, setByHand)).toBe(RoomStatus.let)
  // The total for the whole flat has to equal the price of this one room, so a further rent
  // counted in would show up here.
  expect((await view('h14')).rentDifferenceInfo.totalRentMoney).toBe(setByHand.price)
})
