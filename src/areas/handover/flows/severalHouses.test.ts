/*
 * Checks that `handoversOf` gives each record its house when the replies name none.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { HandoverScene } from '../codes'
import { handoversOf } from './severalHouses'

it('tells whose handover is whose, also where the records name no house', async () => {
  connectEndpoints(async ({ data }) => {
    const { houseIdList } = data as { houseIdList: string[] }
    // The order is reversed, so matching a joint reply by position would give house 'a' the record
    // of 'b'.
    return { code: 200, data: houseIdList.toReversed().map(houseId => ({ id: `of ${houseId}` })) }
  })
  const { data } = await handoversOf('c', HandoverScene.moveOut, ['a', 'b'])
  expect(data!.map(({ houseId, id }) => [houseId, id])).toEqual([
    ['a', 'of a'],
    ['b', 'of b'],
  ])
})
