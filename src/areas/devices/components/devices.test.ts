/*
 * Loads the lock list of one room in a suite and checks which house each missing lock would be
 * bound to, and under which address.
 */
import { expect, it } from 'vitest'
import type { HouseView } from '@/areas/houses/api/view'
import { HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'
import { connectEndpoints } from '@/core/endpoint'
import { allMarks } from '@/core/menu.fixtures'
import { session } from '@/core/session'
import { deviceKinds } from './devices'

it('binds no lock to another room of a suite than its own', async () => {
  session.marks.value = allMarks
  const doors = ['大门', 'A', 'B', 'C'].map(roomName => ({ roomName, houseStatus: 1 }))
  // The plain true answers the question whether let rooms may be seen, so no door is filtered out.
  connectEndpoints(async ({ url }) => ({ code: 200, data: url.includes('door_lock') ? doors : true }))
  const suite = { housePid: 'suite', houseType: HouseType.centralized, rentalMode: RentalMode.byRoom, roomList: [] }
  const addresses = { pubFullAddress: '3栋101', fullAddress: '3栋101B间' }
  const house = { ...suite, ...addresses, id: 'b', roomName: 'B' } as unknown as HouseView
  const rooms = ['a', 'b'].map(id => ({ id, roomName: id.toUpperCase(), status: RoomStatus.vacant }))
  const { data } = await deviceKinds[6]!.load({ house, rooms, mayEdit: true, lowBattery: 5 })
  // The main door belongs to the suite, A and B to their own rooms. C is not among the known
  // rooms, so it offers no binding rather than falling back on room b.
  expect(data?.map(({ place }) => place?.query.houseId)).toEqual(['suite', 'a', 'b', undefined])
  expect(data?.[0]?.place?.query.fullAddress).toBe('3栋101')
})
