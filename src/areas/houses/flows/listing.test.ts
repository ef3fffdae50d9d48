/*
 * Checks against a faked gateway when `followShortRent` may replace a description.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { followShortRent } from './listing'

it('writes a generated description anew for short lets, also where its words vary, and never a typed one', async () => {
  connectEndpoints(async () => ({ code: 200, data: { promotionDesc: '安静', shortPromotionDesc: '安静，可短租' } }))
  const described = async (promotionDesc: string, descriptionFul: boolean) => {
    const listing = { title: '', titleFul: false, promotionDesc, descriptionFul, isShortRent: 1 }
    await followShortRent(listing, { communityId: 'c1' })
    return listing.promotionDesc
  }
  // "近地铁" equals neither text in the answer, so the flag alone decides: true marks it as
  // generated, false as typed.
  expect(await described('近地铁', true)).toBe('安静，可短租')
  expect(await described('近地铁', false)).toBe('近地铁')
})
