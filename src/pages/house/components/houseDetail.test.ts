/*
 * Checks that loading a house falls back on the contracts already known when the request for them
 * is refused.
 */
import { expect, it } from 'vitest'
import { HouseType } from '@/areas/houses/codes'
import { connectEndpoints } from '@/core/endpoint'
import { loadHouse } from './houseDetail'

it('keeps the contracts that are known of a house where the service refuses to tell them again', async () => {
  // Only the request for the contracts gets 403. The house itself comes from the stubbed `view`,
  // so loading still goes through.
  connectEndpoints(async ({ url }) => ({ code: url.includes('get_house_biz_info_by_id') ? 403 : 200 }))
  const kind = { view: async () => ({ code: 200, data: { id: 'h', houseType: HouseType.whole } }) }
  const known = { renterContract: { contractId: 'c' } }
  const { data } = await loadHouse(kind as never, 'h', false, known as never)
  expect(data?.business).toEqual(known)
})
